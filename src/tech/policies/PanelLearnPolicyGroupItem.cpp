/*
 * Shows a group of policies as cards and opens the detail popup for the card that is tapped.
 * `InitData` stores the rows and forgets the learnt flags, `ResetData` brings new flags, and both
 * redraw through `ShowCards`. An empty flag array means "not known yet" and keeps the icons grey.
 */
#include "tech/policies/PanelLearnPolicyGroupItem.hpp"

#include "config/role.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/policies/PanelPolicyDetail.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelLearnPolicyGroupItem) {
  Bind<&Self::_lbLevel, &Self::_militaryRank, &Self::_objLock, &Self::_policyProto, &Self::OnShowPolicyDetail>(type);
}

void PanelLearnPolicyGroupItem::InitData(int32_t level, PolicyRows ps) {
  _level = level;
  _policies = std::move(ps);
  _isCheckArray.clear();
  // The first policy speaks for the group: its level picks the rank and decides the lock. An empty
  // group makes `at` throw.
  const int32_t needed = _policies.at(0)->level;
  if (const auto* rank = ResourceLoader::ConfigSets().GetConfig<path::TLobbyRoleLevel>().Get(needed)) {
    _lbLevel->SetText(rank->name);
    _militaryRank->SetSprite(rank->icon.Stored());
  }
  _objLock->SetActive(level < needed);
  ShowCards();
}

void PanelLearnPolicyGroupItem::ResetData(std::vector<bool> isCheckArray) {
  _isCheckArray = std::move(isCheckArray);
  // Pads a short array with false, so that each card has a flag. An empty argument thus means
  // "none learnt".
  _isCheckArray.resize(_policies.size());
  ShowCards();
}

void PanelLearnPolicyGroupItem::ShowCards() {
  FillRows(_policyProto->Parent(), _policyProto, _policies, [this](const Ref<Object>& card, const path::Policy* p) {
    const bool isKnown = !_isCheckArray.empty(), isOpen = _level >= p->level;
    const bool isLearnt = isKnown && isOpen && _isCheckArray[RowOf(card).value()];
    const auto icon = card->FindDeep("icon")->Get<TextureWidget>();
    icon->SetTexture(PictureOfPolicy(*p));
    // Once one is learnt, the others go grey: flags {false, true, false} on three open cards leave
    // colour only on the second.
    icon->shader = isLearnt || (isKnown && isOpen && !IsAnyLearnt()) ? "Unlit/Transparent Colored" : "QRB/Gray";
    const auto name = card->FindDeep("name_label")->Get<Label>();
    name->SetText(p->name);
    name->SetColor(isLearnt ? UIManager::ColorGreen() : UIManager::ColorWhite());
    card->FindDeep("locked")->SetActive(!isOpen);
    card->FindDeep("used")->SetActive(isLearnt);
    card->FindDeep("ppoint")->SetActive(isOpen);
    card->FindDeep("ppoint_label")->Get<Label>()->SetText(std::to_string(p->battleCostPoint));
  });
}

void PanelLearnPolicyGroupItem::OnShowPolicyDetail(Ref<Object> card) {
  const path::Policy* policy = ResourceLoader::ConfigSets()._configPolicy.Get(_policies[RowOf(card).value()]->id, 1);
  if (!policy) return;
  const bool showLock = _level < policy->level;
  OpenPopup<PanelPolicyDetail>()->InitData(*policy, !IsAnyLearnt() && !showLock, _onLearnAction, showLock);
}

}  // namespace kx
