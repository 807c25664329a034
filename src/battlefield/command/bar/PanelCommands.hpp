#pragma once

#include <string>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "battlefield/command/CommandSet.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The command bar: a button for each command, named by its id, and the strip that takes their place while one waits
/// for its target. `CommandManager` makes and fills it.
class PanelCommands : public Component {
  COMPONENT_CLASS(PanelCommands);

 public:
  /// Makes a `CommandButton` that of a command, and names it by its id.
  static void FillButton(const Ref<Object>& button, const CommandType* row);

  /// One button for each, in this order.
  void Reset(const std::vector<const CommandType*>& cmds);
  void ShowCancel(const std::string& info, const std::string& detail, Callback<> onCancel);
  void HideCancel();

  void OnCmd(Ref<Object> btn);
  void OnCancel() { Callback<>{_cancelMothed}(); }

 private:
  void Start() override;
  void Frame() override;
  void HandleOnChangeExeQueueState(bool isSettingQueue);
  void ShowOverlays();
  void ShowQueue();
  void FitWindow();

  Ref<Object> _btnPrototype;
  Ref<ScrollArea> _dragPaneBtn;
  Ref<Object> _panelBtns, _panelCancel;
  Ref<Grid> _grid;
  Ref<Label> _lbl_tip, _lbl_detail;
  Ref<Object> _objExecuteQueue;
  Ref<Widget> _queueBack;
  float _roomAtLeft = 0;   ///< of the screen's width, for the bar that tells of the selection
  float _count = 0;        ///< of its buttons
  float _screenWidth = 0;  ///< that it has been fitted to
  Callback<> _cancelMothed;
};

}  // namespace kx
