/*
 * Fills a name field from the accounts remembered on the device and lets the player pick or delete
 * one. Choose is the one way an entry gets into the field, so the owner's callback hears of each.
 * The rows are built from _saved in its order, and a clicked row's index leads back to its entry,
 * so both have to be refreshed together.
 */
#include "account/official/SavedNameField.hpp"

#include "base/text.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(SavedNameField) {
  Bind<&Self::_input, &Self::_arrow, &Self::_detailObj, &Self::_detailGrid, &Self::_detailItem, &Self::OnDetailClicked,
       &Self::OnCloseDetail, &Self::OnItemSelect, &Self::OnItemDelete>(type);
}

void SavedNameField::Init(OfficialLoginType type, Callback<const SavedSignIns::Entry&> onChosen) {
  _type = type;
  _onChosen = std::move(onChosen);
  FreshDetailDatas();
  // With nothing saved, the field is left alone and onChosen isn't called.
  if (!_saved.empty()) Choose(_saved.front());
}

void SavedNameField::Choose(const SavedSignIns::Entry& entry) {
  _input->SetText(entry.name);
  _onChosen(entry);
}

void SavedNameField::FreshDetailDatas() {
  _saved = SavedSignIns::Get(_type);
  FillRows(_detailGrid, _detailItem, _saved, [](const Ref<Object>& line, const SavedSignIns::Entry& entry) {
    StandFor(*line, entry.name);
    line->Find("name")->Get<Label>()->SetText(Verbatim(entry.name));
  });
  _arrow->SetEnabled(!_saved.empty());
  // Closes the list when its last entry has been deleted.
  if (_saved.empty()) OnCloseDetail();
}

void SavedNameField::OnDetailClicked() {
  ActOnce(_arrow->GetObject());
  _detailObj->SetActive(!_saved.empty() && !_detailObj->IsActiveSelf());
}

void SavedNameField::OnItemSelect(Ref<Object> line) {
  Choose(_saved.at(RowOf(line).value()));
  OnCloseDetail();
}

void SavedNameField::OnItemDelete(Ref<Object> button) {
  // Copied, because FreshDetailDatas replaces _saved.
  const std::string name = _saved.at(RowOf(button).value()).name;
  // Empties the field only if it shows the deleted name; other typed text stays. The owner gets an
  // empty entry and can clear the password too.
  if (_input->Text() == name) Choose({});
  SavedSignIns::Forget(_type, name);
  FreshDetailDatas();
}

}  // namespace kx
