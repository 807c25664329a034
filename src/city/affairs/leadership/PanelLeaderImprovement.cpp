/*
 * Runs the window in which money and a city's resources are studied into leadership. The server's
 * first answer builds the study, resets the amount controls and fills the strip of cities;
 * choosing a card there sets the current city. Each amount control reports to Choose, which lets
 * the study cap the amount and redraws the preview. The improve button sends the choices, and the
 * reply is written into the same study state before the figures and controls are drawn anew.
 */
#include "city/affairs/leadership/PanelLeaderImprovement.hpp"

#include "battlefield/session/PlayerManager.hpp"
#include "city/affairs/leadership/PanelLeaderImprovement_City.hpp"
#include "city/construction/building_texts.hpp"
#include "config/client.hpp"
#include "config/kinds.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/vip/VipBonus.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {

/// The level in the battle from which on the player can study.
static int32_t StudyOpenLevel() {
  const auto& limits = ResourceLoader::ConfigSets().GetConfig<path::TFunctionOpenLimit>();
  return limits.LevelFor(limits.STUDYING_LEADERSHIP, 1);
}

COMPONENT(PanelLeaderImprovement) {
  Bind<&Self::_notOpenObj, &Self::_switchObj, &Self::_noCityObj, &Self::_previewArrowSprite, &Self::_previewMaxLabel,
       &Self::_previewAlreadyMaxLabel, &Self::_cityLeftArrow, &Self::_cityRightArrow, &Self::_notOpenLabel,
       &Self::_previewCurLevelLabel, &Self::_previewNextLevelLabel, &Self::_previewExpLabel, &Self::_totalLeaderLabel,
       &Self::_battleLevelLabel, &Self::_battleLevelLeaderLabel, &Self::_studyLeaderLabel, &Self::_lbl_vip_Label,
       &Self::_lbl_vip_improve, &Self::_previewCurExpSlider, &Self::_previewImproveExpSlider, &Self::_improveBtn,
       &Self::_cityPanel, &Self::_resSlider, &Self::OnCityClick, &Self::OnLeftArrowClick, &Self::OnRightArrowClick,
       &Self::OnImproveBtnClick, &Self::OnClose>(type);
}

void PanelLeaderImprovement::Start() {
  const bool isOpen = PlayerManager::Instance()->MainPlayer()._level >= StudyOpenLevel();
  _notOpenObj->SetActive(!isOpen);
  _switchObj->SetActive(isOpen);
  // Below the opening level nothing is requested or listened to, so the study stays empty and
  // Study() gives null.
  if (!isOpen) return _notOpenLabel->SetText(Format(Localization::Get("LEADER_IMPROVE_NOT_OPEN"), StudyOpenLevel()));
  _improveBtn->SetEnabled(false);
  _cityPanel->onChosen.Add(this, &Self::SetCurCity);
  SocketWorker::AddProtListener<LeaderMaxLimitRep>(this, &Self::OnLeaderImprovementInfoRep);
  SocketWorker::AddProtListener<StudyLeaderRep>(this, &Self::OnStudyLeaderRep);
  RequestInfo();
}

void PanelLeaderImprovement::RequestInfo() {
  Request<ls::protocol::login::LeaderMaxLimitReq, LeaderMaxLimitRep>(this, {}, {.isRepeated = true});
}

void PanelLeaderImprovement::OnLeaderImprovementInfoRep(const LeaderMaxLimitRep::Data& reply) {
  // A new study begins with no choices. It keeps a reference to the config table, but owns its
  // copy of the reply.
  _study.emplace(ResourceLoader::ConfigSets().GetConfig<path::TLeaderShipPointLevel>(), reply);
  // Without this, SetCurCity would take the same index in the new list for no change, and skip the
  // arrows and the resources.
  _curCityIdx = -1;
  RefreshLeaderInfo();
  // No city is current yet, so just the money gets its real stock here; the other controls follow
  // when a card is chosen.
  for (const auto& control : _resSlider) ResetResource(*control);

  const auto& cities = reply.studyCityList;
  // The remembered id outlives the window, so the player comes back to the same city. If it is
  // unset or no longer listed, the index passed on equals the size of the list.
  const auto last = std::ranges::find_if(cities, [](const StudyCityInfo& city) { return city.id == _curCityId; });
  _noCityObj->SetActive(cities.IsEmpty());
  _cityPanel->Show<PanelLeaderImprovement_City>(cities, static_cast<int>(last - cities.begin()),
                                                [](auto& card, const StudyCityInfo& city) { card.SetData(city); });
}

void PanelLeaderImprovement::OnStudyLeaderRep(const StudyLeaderRep::Data& reply) {
  // This listener is active from Start on, so a reply could come before there is a study to
  // update.
  if (!_study) return;
  LeaderStudy::State& state = _study->state;
  state.fortune = reply.fortune;
  state.battleLevel = reply.battleLevel;
  state.battleLeader = reply.battleLeader;
  state.totalLeader = reply.totalLeader;
  state.exp = reply.exp;
  state.studyLeader = reply.studyLeader;
  auto& cities = state.studyCityList;
  // The reply carries one city, which is looked up by id and patched in place. Its card is redrawn
  // alone, so the strip keeps its position and the current index stays valid.
  if (const auto city = std::ranges::find(cities, reply.studyCity.id, &StudyCityInfo::id); city != cities.end()) {
    city->currentResource = reply.studyCity.currentResource;
    city->totalResource = reply.studyCity.totalResource;
    city->steel = reply.studyCity.steel;
    city->rubber = reply.studyCity.rubber;
    city->oil = reply.studyCity.oil;
    _cityPanel->CardAt(static_cast<int>(city - cities.begin()))->Get<PanelLeaderImprovement_City>()->SetData(*city);
  }
  RefreshLeaderInfo();
  // Resetting a control sets its amount to 0, which also erases the choice in the study. What was
  // just spent can't be sent twice, and the preview starts from the new level.
  for (const auto& control : _resSlider) ResetResource(*control);
}

// The city and the amounts.

const PanelLeaderImprovement::StudyCityInfo* PanelLeaderImprovement::CurCity() const {
  // Tests the index before it touches the study, so it gives null even while there is no study.
  // The pointer leads into the study's own list and ends with that study.
  return _curCityIdx >= 0 ? &_study->state.studyCityList[static_cast<size_t>(_curCityIdx)] : nullptr;
}

/// The money is the player's, and stays chosen from city to city.
void PanelLeaderImprovement::SetCurCity(int index) {
  // Stores the new index in any case, and stops when it was current already, so that choosing the
  // same card again keeps the amounts.
  if (std::exchange(_curCityIdx, index) == index) return;
  _curCityId = CurCity()->id;
  _cityLeftArrow->SetActive(index > 0);
  _cityRightArrow->SetActive(index + 1 < std::ssize(_study->state.studyCityList));
  for (const auto& control : _resSlider) {
    // Amounts chosen from the previous city's stock mean nothing in this one, so they start again
    // at 0.
    if (control->_resId != Good::MONEY) ResetResource(*control);
  }
}

void PanelLeaderImprovement::ResetResource(PanelLeaderImprovement_Res& control) {
  if (control._resId == Good::MONEY) return control.SetData(ToInt(_study->state.fortune));
  // Before a city is chosen, a default-made one stands in for it.
  const StudyCityInfo city = CurCity() ? *CurCity() : StudyCityInfo();
  control.SetData(ToInt(control._resId == Good::STEEL    ? city.steel
                        : control._resId == Good::RUBBER ? city.rubber
                                                         : city.oil));
}

void PanelLeaderImprovement::OnCityClick(Ref<Object> card) { _cityPanel->Choose(static_cast<int>(*RowOf(card))); }

// The amount controls call this and show what it returns, which can be less than they asked for.
// Before the server's answer it is 0.
int32_t PanelLeaderImprovement::Choose(int32_t resId, int32_t num) {
  if (!_study) return 0;
  _study->Choose(resId, num);
  RefreshPreview();
  // The request names a city, so even money alone can't be sent without one.
  _improveBtn->SetEnabled(CurCity() && _study->HasChoice());
  return _study->Chosen(resId);
}

void PanelLeaderImprovement::OnImproveBtnClick() {
  // CurCity comes first: it is null as long as there is no study, and keeps the second test from
  // reading an empty one.
  if (!CurCity() || !_study->HasChoice()) return;
  // A resource that isn't chosen is sent as 0.
  const auto chosen = [this](int32_t resId) { return static_cast<float>(_study->Chosen(resId)); };
  Request<ls::protocol::login::StudyLeaderReq, StudyLeaderRep>(
      this, {CurCity()->id, chosen(Good::MONEY), chosen(Good::STEEL), chosen(Good::RUBBER), chosen(Good::OIL)})
      .Else([this](int32_t) { RequestInfo(); });  // the stocks have changed, or it was done all the same
}

// Figures.

void PanelLeaderImprovement::RefreshLeaderInfo() {
  const LeaderStudy::State& state = _study->state;
  const int32_t bonus = VipPrivileges().leadershipPlusNum;
  // The VIP bonus isn't part of the server's total as used here: it is added for display, and
  // shown by itself further down.
  _totalLeaderLabel->SetText(ToText(state.totalLeader + bonus));
  _battleLevelLabel->SetText(Format(Localization::Get("LEADER_IMPROVE_BATTLE_LEVEL"), state.battleLevel));
  _battleLevelLeaderLabel->SetText(ToText(state.battleLeader));
  _studyLeaderLabel->SetText(Format("+{0}", _study->GetConfig(state.studyLeader).lSP));
  _lbl_vip_Label->SetText(
      Format("{0} ({1})", Localization::Get("LEADER_IMPROVE_VIP"), GameLobbyManager::RoleData.vipLevel));
  _lbl_vip_improve->SetText(Format("+{0}", bonus));
  // Switches the label's parent, so the caption goes along with whatever else lies under that
  // object.
  _lbl_vip_Label->GetObject().Parent()->SetActive(!GameLobbyManager::IsHideVip());
}

void PanelLeaderImprovement::RefreshPreview() {
  const bool isComplete = _study->IsComplete();
  const auto [level, exp] = _study->Outcome();
  const path::LeaderShipPointLevel reached = _study->GetConfig(level);
  _previewAlreadyMaxLabel->SetActive(isComplete);
  _previewArrowSprite->SetActive(!isComplete);
  _previewNextLevelLabel->GetObject().SetActive(!isComplete);
  // The preview stops one level below the highest. With a highest level of 10 this shows at level
  // 9; at level 10 the study is complete and the other label takes over.
  _previewMaxLabel->SetActive(level + 1 == _study->MaxImproveLevel());
  _previewCurLevelLabel->SetText(Format("+{0}", reached.lSP));
  _previewNextLevelLabel->SetText(Format("+{0}", _study->GetConfig(level + 1).lSP));
  // With 40 of 100 held at level 3, choosing 30 more draws the bars at 40 and 70. Choosing 80
  // reaches level 4 with 20, where nothing was held before, so the first bar is empty.
  const int32_t held = level == _study->state.studyLeader ? _study->state.exp : 0;
  _previewCurExpSlider->SetValue(isComplete ? 1 : ShareOf(held, reached.exp));
  _previewImproveExpSlider->SetValue(ShareOf(exp, reached.exp));
  _previewExpLabel->SetText(isComplete ? "--/--" : Format("{0}/{1}", exp, reached.exp));
}

void PanelLeaderImprovement::OnClose() { ClosePopup(this); }

}  // namespace kx
