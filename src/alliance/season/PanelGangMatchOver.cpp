/*
 * Requests the season's result on start, shows it, and leads from the collected reward to the
 * ranking of the finals. `Show` keeps the result, as the later steps need its season and
 * battlefield. The flag is compared with the one kept in the device's preferences, which are then
 * overwritten, so the order within `ShowFlag` matters.
 */
#include "alliance/season/PanelGangMatchOver.hpp"

#include "alliance/PanelLobbyManageGang.hpp"
#include "alliance/season/PanelTournamentFinalsRank.hpp"
#include "alliance/widgets/PanelGangFlag.hpp"
#include "app/Preference.hpp"
#include "base/format.hpp"
#include "config/battlefield.hpp"
#include "config/role.hpp"
#include "lobby/battle/PanelGameLobbyReturnBtn.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

using namespace lobby::protocol::battle;

COMPONENT(PanelGangMatchOver) {
  Bind<&Self::_content, &Self::_none, &Self::_stars, &Self::_oldFlagObj, &Self::_medalObj, &Self::_titleLabel,
       &Self::_gangNameLabel, &Self::_rankLabel, &Self::_diamondLabel, &Self::_lbl_gold, &Self::_medalLabel,
       &Self::_newFlagSprite, &Self::_oldFlagSprite, &Self::_badgeIcon, &Self::_medalSprite,
       &Self::OnGetRewardBtnClicked, &Self::OnClose>(type);
}

void PanelGangMatchOver::Start() {
  // Both outcomes are handled in one place: a result of 0 fills the window, any other shows
  // `_none` and leaves the content as it was.
  Request<LobbyAnimationMatchOverReq, LobbyAnimationMatchOverRep>(this, {}, {.isMasked = false, .isRepeated = true})
      .Always([this](const Result& result) { result.ret == 0 ? Show(result) : _none->SetActive(true); });
}

void PanelGangMatchOver::Show(const Result& result) {
  _data = result;
  _content->SetActive(true);
  _titleLabel->SetText(Format(Localization::Get("MATCH_OVER_TITLE"), result.season));
  _gangNameLabel->SetText(result.gangName.Verbatim());
  const auto* cup = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(result.battleId);
  // A battlefield that the configuration doesn't know leaves its name empty; the rank is still
  // shown.
  _rankLabel->SetText(Format(Localization::Get("MATCH_OVER_RANK"), result.rank, cup ? cup->name.Get() : ""));
  _diamondLabel->SetText(Format("x{0}", result.diamond));
  _lbl_gold->SetText(Format("x{0}", result.gold));
  _badgeIcon->SetTexture(PanelGangFlag::BadgePicture(result.falg.gangIcon.Stored()));
  PanelLobbyManageGang::UpdateScoreLevelView(_stars, result.falg.scoreLevel, "Star");
  ShowMedal(result.medal);
  ShowFlag(result.falg.flagLevel);
}

void PanelGangMatchOver::ShowMedal(int32_t medalId) {
  const auto* medal = ResourceLoader::ConfigSets().GetConfig<path::TLobbyAchievementMetal>().Get(medalId);
  // An id without a configured medal, such as that of a season that brought none, hides the whole
  // medal part.
  _medalObj->SetActive(medal != nullptr);
  if (!medal) return;
  _medalLabel->SetText(medal->name);
  _medalSprite->SetTexture(IconBundleManager::Get(IconBundleType::icon_medal, medal->icon.Stored()));
}

/// Beside the new cloth stands the one that this device showed last, unless it is the same alliance's same one.
void PanelGangMatchOver::ShowFlag(int32_t flagLevel) {
  const Preference<std::string> lastFlag{"LastGangFlagLevel"}, lastName{"LastGangName"};
  bool isShining = false;
  const std::string flag = PanelGangFlag::GetFlagNameById(flagLevel, isShining);
  const std::string name = GameLobbyManager::EnterBattleData.gangName.Stored();
  // Both are read out before the preferences are written below, or the new flag would be compared
  // with itself.
  const std::string formerFlag = lastFlag, formerName = lastName;
  // An empty former name means that nothing has been stored yet, which doesn't count as the same
  // alliance.
  const bool isSameGang = !formerName.empty() && formerName == name;
  _newFlagSprite->SetSprite(flag);
  _oldFlagSprite->SetSprite(isSameGang && !formerFlag.empty() ? formerFlag : "bg_gang_red");
  // For the same alliance, going from flag A to B shows both, and A to A the new one alone.
  // Another alliance, or a first showing, gets `bg_gang_red` as the old flag.
  _oldFlagObj->SetActive(!isSameGang || formerFlag != flag);
  // Stored on showing, not on collecting: opening the window again at the same level shows just
  // the new flag.
  lastFlag = flag;
  lastName = name;
}

void PanelGangMatchOver::OnGetRewardBtnClicked() {
  Request<LobbyGainLeagueMatchRewardReq, LobbyGainLeagueMatchRewardRep>(this, {.season = _data.season})
      .Then([this](const LobbyGainLeagueMatchRewardRep::Data&) { OnCollected(); })
      .Else([](int32_t) { GameLobbyManager::RequestDoingBattleCopy(); });  // it tells whether the reward still waits
}

void PanelGangMatchOver::OnCollected() {
  // Copied before closing, since the popup's fields shouldn't be relied on afterwards.
  const int32_t season = _data.season, battleId = _data.battleId;
  OnClose();
  OpenPopup<PanelTournamentFinalsRank>()->Init(season, battleId);
  if (const auto cards = PanelGameLobbyReturnBtn::Instance()) cards->SetHasReward(false);  // also asks for the money
}

void PanelGangMatchOver::OnClose() { ClosePopup(this); }

}  // namespace kx
