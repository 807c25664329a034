#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Stands in for a store's own program, and says so: signs in under any name, and pays without money. The player
/// confirms, cancels, or lets it fail.
class PanelPracticeStore : public Component {
  COMPONENT_CLASS(PanelPracticeStore);

 public:
  /// Over the waiting mask.
  static Ref<PanelPracticeStore> Open();
  void AskForAccount();
  void AskForPayment(const std::string& orderId);

 private:
  void OnConfirm();
  void OnCancel();
  void OnFail();
  Task TellPayCentre();
  void Answer(std::string_view entryPoint, const std::string& reason = {});
  bool IsPaying() const { return !_orderId.empty(); }

  Ref<Label> _question;
  Ref<TextInput> _name;
  std::string _orderId;
  bool _isBusy = false;
};

}  // namespace kx
