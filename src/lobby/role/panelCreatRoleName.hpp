#pragma once

#include <optional>

#include "app/Callback.hpp"
#include "lobby/role/ArmyChoice.hpp"

namespace kx {

/// Where a new player names himself and his army. It stays, with a clock, until the scene changes to his first battle.
///
///     if (const auto panel = OpenPopup<panelCreatRoleName>()) panel->Init({this, &Self::OnNamed});
class panelCreatRoleName : public Component {
  COMPONENT_CLASS(panelCreatRoleName);

 public:
  /// `callback` gets the name when the lobby has taken it.
  void Init(Callback<const std::string&> callback);
  /// Takes a random name from the lobby, when nobody is there to choose one.
  void TakeAnyName();
  /// Only the clock is left. The callback gets the name, an empty one when none was saved.
  void OnClose();

 private:
  void Frame() override;
  void OnRandomCliced() { DrawName({}); }
  void DrawName(Callback<> then);
  bool IsDrawing() const;
  void OnConfirm();
  void AskAgain(const std::string& error);
  void ShowMsg(const std::string& text);
  Task Count();

  Ref<Object> _root, _tip;  ///< the form, and what takes its place
  Ref<TextureWidget> _head;
  Ref<TextInput> _input;
  Ref<ArmyChoice> _army;
  Ref<Button> _confirm;
  Ref<Label> _time;

  Callback<const std::string&> _callBackFunc;
  std::string _finalName;
  int _draws = 0;
  std::optional<std::string> _drawnOver;  ///< the name that the latest throw of the dice is about to replace
};

}  // namespace kx
