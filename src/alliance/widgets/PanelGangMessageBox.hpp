#pragma once

#include <string>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Asks for an alliance's notice or for an amount. It stays open until its opener closes it.
class PanelGangMessageBox : public Component {
  COMPONENT_CLASS(PanelGangMessageBox);

 public:
  static constexpr int LONGEST_NOTICE = 150;  ///< as wide as so many letters

  /// Opens one for the notice, with the present one in it.
  static Ref<PanelGangMessageBox> AskForNotice(const std::string& notice, Callback<> callback);
  /// Opens one for the materials that a member gives, with all that he holds in it. It goes with his membership.
  static Ref<PanelGangMessageBox> AskForMaterials(int32_t held, Callback<int32_t> give);

  void ShowMessageBox(const std::string& title, const std::string& msg1, const std::string& msg2, bool isAffiche,
                      Callback<> callback);
  Ref<TextInput> InputMoney() const { return _inputMoney; }
  Ref<TextInput> InputAffiche() const { return _inputAffiche; }
  void OnClose();

 private:
  void Wake() override;
  void Frame() override;
  void OnConfirm();

  Ref<Label> _title, _msg1, _msg2, _numText;
  Ref<Object> _view, _affiche;
  Ref<TextInput> _inputMoney, _inputAffiche;
  Callback<> _callback;
  int _charNum = -1;
};

}  // namespace kx
