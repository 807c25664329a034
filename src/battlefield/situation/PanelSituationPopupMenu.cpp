/*
 * Fills a grid with copies of template lines, one for each item and perhaps one for the vote.
 * `InitData` replaces whatever the grid held, so it can be called again for another territory.
 * Each line's name is its number in the grid, and `OnButtonClick` reads it back from there for the
 * callback.
 */
#include "battlefield/situation/PanelSituationPopupMenu.hpp"

#include "base/format.hpp"
#include "resources/Localization.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

COMPONENT(PanelSituationPopupMenu) {
  Bind<&Self::_grid, &Self::_protoItem, &Self::_protoItem_1, &Self::OnButtonClick>(type);
}

void PanelSituationPopupMenu::InitData(const Items& items, int32_t votenum, float votel, int32_t bAgree, bool bxianshi,
                                       Callback<int32_t> onSelCallback) {
  _onSelCallback = std::move(onSelCallback);
  // The old lines must be gone at once, because `AddLine` numbers the new ones by the grid's child
  // count.
  for (const auto& line : _grid->GetObject().Children()) line->DestroyNow();
  for (size_t i = 0; i < items.size(); ++i) {
    AddLine(_protoItem, items[i].first)->Find("LabelVal")->Get<Label>()->SetText(items[i].second);
    if (bxianshi && i + 2 == items.size()) AddVoteLine(Format("{0}({1}%)", votenum, votel), bAgree);
  }
  _grid->Changed();
}

Ref<Object> PanelSituationPopupMenu::AddLine(const Ref<Object>& proto, const std::string& caption) {
  const auto line = UtilityTools::AddChild(&_grid->GetObject(), proto);
  line->name = std::to_string(_grid->GetObject().ChildCount());
  line->SetActive(true);
  line->Find("Label")->Get<Label>()->SetText(Localization::Get(caption));
  return line;
}

void PanelSituationPopupMenu::AddVoteLine(const std::string& weight, int32_t bAgree) {
  const auto line = AddLine(_protoItem_1, "PANELSITUATION_XUANPIAO");
  const auto vote = line->Find("LabelVal")->Get<Label>(), voices = line->Find("LabelVal_1")->Get<Label>();
  const auto hand = line->Find("shou");
  voices->SetText(weight);
  // Without a vote cast just the weight is shown, in the template's own colour.
  hand->SetActive(bAgree == Approve || bAgree == Oppose);
  if (!hand->IsActiveSelf()) return;
  vote->SetKey(bAgree == Approve ? "PanelSituationPopupMenu_zancheng" : "PanelSituationPopupMenu_fandui");
  // One picture serves both votes, upside down for a refusal. Lines are fresh copies, so an
  // approval needs no turning back.
  if (bAgree == Oppose) hand->SetEulerAngles({0, 0, 180});
  for (const auto& widget : {Ref<Widget>(vote), Ref<Widget>(voices), hand->Get<Widget>()}) {
    widget->SetColor(Rgb(bAgree == Approve ? 0x63CF00 : 0xFF0000));
  }
}

// A name that is no number is reported as 0, which no line made here has.
void PanelSituationPopupMenu::OnButtonClick(Ref<Object> line) { _onSelCallback(ParseOr<int32_t>(line->name, 0)); }

}  // namespace kx
