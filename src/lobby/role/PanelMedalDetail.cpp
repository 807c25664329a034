/*
 * Shows a medal from the tables and, for one of the player's own, how far he has got and whether
 * he wears it. `SetData` draws the fixed part at once and then requests the standing, whose
 * arrival in `_data` draws the rest. Putting the medal on or off records the outcome in `_state`,
 * which goes to the opener when the panel closes. `_medal` must be set before anything is drawn,
 * and `_data` before the wear button is used.
 */
#include "lobby/role/PanelMedalDetail.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "chat/ChatManager.hpp"
#include "chat/window/PanelNewChat.hpp"
#include "config/role.hpp"
#include "engine/ui/meaning.hpp"
#include "lobby/achievements/achievement_rules.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

COMPONENT(PanelMedalDetail) {
  Bind<&Self::_nameLabel, &Self::_descLabel, &Self::_effectLabel, &Self::_conditionLabel, &Self::_isOwnLabel,
       &Self::_tipsLabel, &Self::_icon, &Self::_ifOwnObj, &Self::_wearObj, &Self::_wearBtn, &Self::OnWearBtnClick,
       &Self::OnShareBtnClick, &Self::OnClose>(type);
}

void PanelMedalDetail::SetData(int32_t medalId, bool isOwn, Callback<int> onClose) {
  _medal = ResourceLoader::ConfigSets().GetConfig<path::TLobbyAchievementMetal>().Get(medalId);
  // `_onClose` isn't stored yet, so an unknown medal closes the panel without a report to the
  // opener.
  if (!_medal) return ClosePopup(this);
  _onClose = std::move(onClose);
  Refresh();
  if (isOwn) RequestInfo();
}

void PanelMedalDetail::RequestInfo() {
  using namespace lobby::protocol::role;
  Request<LobbyAchievementMetalInfoReq, LobbyAchievementMetalInfoRep>(this, {.metalId = _medal->id},
                                                                      {.isRepeated = true})
      .Then(&Self::OnInfoRep);
}

void PanelMedalDetail::OnInfoRep(const Standing& data) {
  _data = data;
  Refresh();
}

void PanelMedalDetail::Refresh() {
  _nameLabel->SetText(_medal->name);
  _descLabel->SetText(_medal->description);
  _icon->SetTexture(IconBundleManager::Get(IconBundleType::icon_medal, _medal->icon.Stored()));
  _effectLabel->SetText(DesignationText(*_medal, "MEDAL_DETAIL_EFFECT"));
  _conditionLabel->SetText(Conditions());
  // For another role's medal no standing is requested, so drawing ends here, with the table's
  // texts alone.
  if (!_data) return;
  _isOwnLabel->GetObject().SetActive(true);
  _isOwnLabel->SetText(Localization::Get(IsEarned() ? "MEDAL_DETAIL_OWN" : "MEDAL_DETAIL_NOT_OWN"));
  _ifOwnObj->SetActive(IsEarned());
  if (IsEarned()) RefreshWearState();
}

/// A line for each step of the achievement that awards it.
std::string PanelMedalDetail::Conditions() const {
  const auto& achievements = ResourceLoader::ConfigSets().GetConfig<path::TLobbyAchievement>();
  // The search takes the first achievement that awards this medal and ignores further ones.
  const auto found = std::ranges::find(achievements, _medal->id, &path::LobbyAchievement::awardMetalId);
  if (found == achievements.end()) return Localization::Get("MEDAL_DETAIL_NO_CONDITION");
  std::string text;
  for (int32_t step = 1; step <= found->maxSteps; ++step) {
    const auto* row = AchievementStep(found->id, step);
    if (!row) continue;
    const bool isDone = !_data || IsEarned() || step < _data->achievementState.step;
    if (!text.empty()) text += "\n";
    text += (isDone ? "[ffffcc]" : "[ff0000]") + row->description.Get();
    if (_data)
      text += " " + Localization::Get(isDone ? "MEDAL_DETAIL_CONDITION_DONE" : "MEDAL_DETAIL_CONDITION_NOT_DONE");
    text += "[-]";
  }
  return text;
}

void PanelMedalDetail::RefreshWearState() {
  StandFor(_wearBtn->GetObject(), _data->isWearing);
  _wearObj->SetActive(_data->isWearing);
  GameUtils::SetLabelTextById(_wearBtn->GetObject().Below<Label>(true),
                              _data->isWearing ? "MEDAL_DETAIL_TAKE_DOWN" : "MEDAL_DETAIL_WEAR");
  // Medals can't be changed in battle, so the button is disabled there and the tip shown instead.
  _wearBtn->SetEnabled(!GameUtils::IsInBattle());
  GameUtils::SetActive(_tipsLabel, GameUtils::IsInBattle());
}

void PanelMedalDetail::OnWearBtnClick() {
  using namespace lobby::protocol::role;
  Monitor::WearMedal(_medal->id);
  // The request asks for the opposite of the present state. After a failure it is unclear what the
  // lobby holds, so the standing is fetched again rather than assumed.
  Request<LobbyAchievementMetalWearReq, LobbyAchievementMetalWearRep>(
      this, {.wearMetalId = _medal->id, .isWear = !_data->isWearing})
      .Then(&Self::OnWearRep)
      .Else([this](int32_t) { RequestInfo(); });
}

void PanelMedalDetail::OnWearRep(const lobby::protocol::role::LobbyAchievementMetalWearRep::Data& data) {
  // The reply names the medal now worn. For medal 12, a reply of 12 means it was put on, and any
  // other value that it is off.
  _data->isWearing = data.wearMetalId == _medal->id;
  _state = _data->isWearing ? WORN : TAKEN_DOWN;
  RefreshWearState();
}

void PanelMedalDetail::OnShareBtnClick() {
  // The id is copied first, because `OnClose` may take the panel away before the chat opens.
  const int32_t id = _medal->id;
  OnClose();
  if (const auto chat = ChatManager::Instance()->PopChatPanel()) chat->InitForMedal(id);
}

void PanelMedalDetail::OnClose() {
  // The callback is moved out before it is called, so `Gone` finds an empty one and the opener
  // isn't told twice.
  if (IsEarned()) std::exchange(_onClose, {})(_state);
  ClosePopup(this);
}

/// The back key closes it, too.
void PanelMedalDetail::Gone() {
  // When the panel goes without `OnClose`, just a real change is reported; `UNCHANGED` comes from
  // `OnClose` alone.
  if (_state != UNCHANGED) _onClose(_state);
}

}  // namespace kx
