/*
 * Fills the panel with a policy's card, text, cost and effects, and passes its two buttons on to
 * the callbacks given to InitData. It neither closes itself nor checks for a target; both are left
 * to the owner, which changes the title and the button's look as targets are picked.
 */
#include "tech/casting/PanelSelectToReleasePolicy.hpp"

#include "battlefield/session/PlayerManager.hpp"
#include "tech/policies/PolicyNewInfo.hpp"
#include "tech/policies/policy_looks.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelSelectToReleasePolicy) {
  Bind<&Self::_face, &Self::_label, &Self::_name, &Self::_des, &Self::_costVal, &Self::_freeObj, &Self::_item,
       &Self::_commit, &Self::OnCommit, &Self::OnCancel>(type);
}

void PanelSelectToReleasePolicy::InitData(const std::string& info, const path::Policy& p, Callback<> cancelAction,
                                          Callback<> commitAction) {
  _cancelAction = std::move(cancelAction);
  _commitAction = std::move(commitAction);
  SetTitle(info);
  _face->Show(PictureOfPolicy(p), QualityOfPolicy(p.id), p.level);
  _name->SetText(ColouredNameOfPolicy(p));
  _des->SetText(p.describe);
  _costVal->SetText(std::to_string(p.battleCostPoint));
  ShowEffects(p);
  const auto held = GetNewPolicyById(PlayerManager::Instance()->MainPlayer(), p.id);
  // The mark shows for a policy held as FreeLimit, not for one that is missing or held otherwise.
  _freeObj->SetActive(held && held->GetType() == PolicyType::FreeLimit);
}

/// The first three fields of a policy's content are for its card, the next three for this panel.
void PanelSelectToReleasePolicy::ShowEffects(const path::Policy& policy) {
  constexpr size_t PROP_ITEM_COUNT = 3;
  const auto fields = Split(policy.content.Get(), "|");
  std::vector<std::vector<std::string>> lines;
  // With six fields this reads indexes 3 to 5; with three or fewer it reads none. A field such as
  // "a,5" becomes a line, while "a" is dropped, since the row filler reads pair[1].
  for (size_t i = PROP_ITEM_COUNT; i < std::min(fields.size(), 2 * PROP_ITEM_COUNT); ++i) {
    if (auto pair = Split(fields[i], ","); pair.size() >= 2) lines.push_back(std::move(pair));
  }
  FillRows(_item->Parent(), _item, lines, [](const Ref<Object>& line, const std::vector<std::string>& pair) {
    line->Find("txt")->Get<Label>()->SetText(pair[0]);
    line->Find("val")->Get<Label>()->SetText(pair[1]);
  });
}

}  // namespace kx
