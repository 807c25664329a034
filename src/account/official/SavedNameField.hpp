#pragma once

#include "account/official/SavedSignIns.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The field for a phone number or a mail address, with a list of those that have signed in on this device. It stands
/// on the piece `SavedNameField`.
class SavedNameField : public Component {
  COMPONENT_CLASS(SavedNameField);

 public:
  /// Fills in the most recent one. `onChosen` hears of each that is filled in, and of an empty one when it is deleted.
  void Init(OfficialLoginType type, Callback<const SavedSignIns::Entry&> onChosen = {});
  const Ref<TextInput>& Input() const { return _input; }

 private:
  void Choose(const SavedSignIns::Entry& entry);
  void FreshDetailDatas();
  void OnDetailClicked();
  void OnCloseDetail() { _detailObj->SetActive(false); }
  void OnItemSelect(Ref<Object> line);
  void OnItemDelete(Ref<Object> button);

  Ref<TextInput> _input;
  Ref<Button> _arrow;
  Ref<Object> _detailObj, _detailGrid, _detailItem;
  OfficialLoginType _type = OfficialLoginType::Phone;
  Callback<const SavedSignIns::Entry&> _onChosen;
  std::vector<SavedSignIns::Entry> _saved;
};

}  // namespace kx
