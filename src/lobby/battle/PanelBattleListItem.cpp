/*
 * Draws one battle as a card from its config row, the lobby's offer and the role's copy.
 * UpdateInfo stores these and redraws everything: first the common part, then the personal or the
 * season block, then the lock and the times. DrawTimes also runs by itself on each OnTimePassed,
 * so it works from the stored data and from the lock's visibility, which DrawLock must have set
 * before.
 */
#include "lobby/battle/PanelBattleListItem.hpp"

#include "alliance/season/PanelTournamentGangScoreRankInfo.hpp"
#include "app/Utility.hpp"
#include "app/session/BattlefieldQueries.hpp"
#include "base/format.hpp"
#include "base/text.hpp"
#include "config/role.hpp"
#include "engine/draw/style.hpp"
#include "lobby/battle/LockReason.hpp"
#include "lobby/battle/PanelGameLobbyReturnBtn.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {
namespace {

using lobby::protocol::battle::LobbyBattlecopyBean;

constexpr int32_t GANG_BATTLE = PanelGameLobbyReturnBtn::GangBattle;

std::string TimeText(int64_t seconds) { return Utility::SecondsToTimeLeftString(static_cast<double>(seconds)); }

/// "8" for "8,8", "4-8" for "4,8".
std::string RangeText(const std::string& pair) {
  // Text that isn't a pair of equal numbers only has its commas replaced, so a single "8" stays
  // "8".
  const auto numbers = Split(pair, ",");
  return numbers.size() == 2 && numbers[0] == numbers[1] ? numbers[0] : Replace(pair, ",", "-");
}

}  // namespace

COMPONENT(PanelBattleListItem) {
  Bind<&Self::_tex, &Self::_camp, &Self::_passStar, &Self::_finish, &Self::_nameLabel, &Self::_detail,
       &Self::_detailLabel, &Self::_starts, &Self::_personal, &Self::_levelLabel, &Self::_levelLabelTip,
       &Self::_levelIcon, &Self::_roleDurationLabel, &Self::_gangDurationLabel, &Self::_season, &Self::_seasonCup,
       &Self::_seasonLeader, &Self::_seasonCondition, &Self::_seasonLevel, &Self::_seasonNum, &Self::_lock,
       &Self::_lockCup, &Self::_lockCondition, &Self::_lockValue, &Self::_stateInfo, &Self::_stateIcon,
       &Self::_stateLabel, &Self::_myTimeLabel, &Self::OnOpenRank>(type);
}

void PanelBattleListItem::UpdateInfo(const Any& data) {
  // The card keeps the data, because DrawTimes reads it again between updates.
  _data = data.As<PanelBattleListItemData>();
  Draw();
}

void PanelBattleListItem::Wake() {
  // Remembers the label's own colour before DrawTimes can turn it red, so that it can be put back.
  _colorPre = _myTimeLabel->GetColor();
  PanelGameLobbyReturnBtn::OnTimePassed.Add(this, &Self::DrawTimes);
}

void PanelBattleListItem::Draw() {
  const auto& [bf, offer, copy] = _data;
  _tex->SetTexture(IconBundleManager::Get(IconBundleType::icon_campaign, bf.icon.Stored()));
  _tex->shader = offer.canEnter ? "Unlit/Transparent Colored" : "QRB/Gray";
  // The number of stars is fixed by the widgets: with five of them and a hard level of 3, the
  // first three are red and the others gray.
  for (size_t i = 0; i < _starts.size(); ++i) {
    _starts[i]->SetSprite(static_cast<int32_t>(i) < bf.hardLevel ? "start_red" : "start_gray");
  }
  _camp->SetSprite(BattlefieldQueries::GetOfficerCountry(std::to_string(bf.camp)));
  _nameLabel->SetText(bf.name.Get() + offer.extLeague.Get());
  _detailLabel->SetText(offer.extLeagueDes.Get());
  _detail->SetActive(!offer.extLeagueDes.IsEmpty());
  _passStar->GetObject().SetActive(offer.passStar > 0);
  // With 0 stars this names a sprite too, but the widget has just been hidden.
  _passStar->SetSprite(Format("PassStarLevel_{0}", offer.passStar));
  _finish->SetActive(offer.passStar > 0);

  _personal->SetActive(bf.memberType != GANG_BATTLE);
  _season->SetActive(bf.memberType == GANG_BATTLE);
  bf.memberType == GANG_BATTLE ? DrawSeason() : DrawPersonal();
  DrawLock();
  DrawTimes();
}

void PanelBattleListItem::DrawPersonal() {
  const path::BattlefieldLegacy& bf = _data.bf;
  // The first number is the level needed: "3,9" asks for 3. Unreadable text counts as 0, and if
  // the table has no such level, the labels and the icon stay as they were and an error is logged.
  const int32_t needed = ParseOr(Split(bf.level.Stored(), ",").front(), 0);
  if (const auto* level = ResourceLoader::ConfigSets().GetConfig<path::TLobbyRoleBattlescoreLevel>().Get(needed)) {
    const bool isReached = GameLobbyManager::RoleData.battleScoreLevel >= needed;
    _levelLabel->SetText(level->name);
    for (const auto& label : {_levelLabel, _levelLabelTip})
      label->SetColor(isReached ? UIManager::ColorWhite() : Style::GetColor("danger"));
    _levelIcon->SetSprite(level->icon.Stored());
  } else {
    Log::Error("can't find data by id:{} in TLobbyRoleBattlescoreLevel", needed);
  }
  // The limit is in minutes and TimeText takes seconds: 90 becomes 5400. It is widened before
  // multiplying, so the product can't overflow 32 bits.
  _roleDurationLabel->SetText(TimeText(int64_t(bf.timeLimit) * 60));
  // Despite its name, this label shows no time but the last number of the player field: "4,8"
  // gives 8.
  _gangDurationLabel->SetText(Split(bf.player.Stored(), ",").back());
}

void PanelBattleListItem::DrawSeason() {
  const auto& [bf, offer, copy] = _data;
  const std::string leader = offer.curFirstRankGangName.Verbatim();
  // An empty name and "--" both mean that nobody leads yet. The cup is then hidden, and a general
  // hint takes the place of the name.
  const bool hasLeader = !leader.empty() && leader != "--" && offer.cupType >= 1;
  _seasonCup->GetObject().SetActive(hasLeader);
  _seasonLeader->SetText(hasLeader ? leader : Localization::Get("PanelSeason_Tip"));

  const auto* cup = ResourceLoader::ConfigSets().GetConfig<path::TBattlefieldCup>().Get(bf.id);
  // Without a cup row the need is set to the offer's own cup type, so the condition counts as met.
  const int32_t needed = cup ? cup->needGangMatchLevel : offer.cupType;
  // The levels must be equal, and a higher one fails as well. If 3 is needed and the offer has 2,
  // the card shows the cup of level 3 with a caption in the danger colour; if both are 3, it shows
  // the number of players.
  const bool isOfLevel = needed == offer.cupType;
  _seasonCondition->SetText(Localization::Get(isOfLevel ? "BATTLE_LIST_PER_GANG_NUM" : "PanelSeason_Level"));
  _seasonCondition->SetColor(isOfLevel ? UIManager::ColorWhite() : Style::GetColor("danger"));
  _seasonNum->GetObject().SetActive(isOfLevel);
  _seasonNum->SetText(RangeText(bf.player.Stored()));
  _seasonLevel->GetObject().SetActive(!isOfLevel);
  _seasonLevel->SetSprite(PanelTournamentGangScoreRankInfo::CupOfLevel(needed));
}

void PanelBattleListItem::DrawLock() {
  const auto& [bf, offer, copy] = _data;
  // A reason alone is enough to show the lock, even if the battle can be entered.
  const bool isLocked = !offer.canEnter || !offer.whyCantEnter.IsEmpty();
  _lock->SetActive(isLocked);
  // The value and the sprite may be empty, and their widgets are then hidden.
  const auto [condition, sprite, value] = LockReason::Of(offer);
  _lockCondition->SetText(condition);
  _lockValue->SetText(value);
  _lockValue->GetObject().SetActive(!value.empty());
  _lockCup->SetSprite(sprite);
  _lockCup->GetObject().SetActive(!sprite.empty());
}

void PanelBattleListItem::DrawTimes() {
  // The time event can come before the first UpdateInfo, when there is no battle to draw.
  if (_data.bf.id == 0) return;
  const auto& copy = _data.battleBean;
  const auto& season = PanelGameLobbyReturnBtn::Instance()->GetBattleData();
  // A running season takes precedence on alliance cards: it rules out the two queue states below,
  // so at most one of the three is true.
  const bool isSeason = _data.bf.memberType == GANG_BATTLE && season.IsSeasonRunning();
  const bool isMatched = !isSeason && copy && copy->state == LobbyBattlecopyBean::Matched;
  const bool isWaiting = !isSeason && copy && copy->state == LobbyBattlecopyBean::InQueue;
  // The lock covers the queue states but not the season's time, which is shown on locked cards
  // too.
  _stateInfo->GetObject().SetActive(isSeason || (!_lock->IsActiveSelf() && (isMatched || isWaiting)));
  bool isBeforeRound = false;
  if (isSeason) {
    const auto [seconds, caption] = season.GetSeasonTime();
    // The caption's key also tells the phase: before a round starts, the icon is shown and the
    // text turns yellow.
    isBeforeRound = caption == std::string_view("PanelSeason_After_Start");
    _stateLabel->SetText(Localization::Get(caption));
    _myTimeLabel->SetText(TimeText(seconds));
  } else if (isMatched) {
    _stateLabel->SetText(Localization::Get("BATTLE_LIST_ENTER_BATTLE"));
    _myTimeLabel->SetText(copy->averageQueueTime > 0 ? TimeText(copy->averageQueueTime) : "");
  } else if (isWaiting) {
    _stateLabel->SetText(Localization::Get("BATTLE_LIST_IN_QUEUE"));
    _myTimeLabel->SetText(TimeText(copy->inQueueTime));
  }
  _stateIcon->SetActive(isBeforeRound);
  const Color color = isMatched                    ? UIManager::ColorGreen()
                      : isBeforeRound || isWaiting ? UIManager::ColorYellow()
                                                   : UIManager::ColorWhite();
  _stateInfo->SetColor(color);
  _stateLabel->SetColor(color);
  // Set on every pass, so the red of a found battle goes away when the state changes.
  _myTimeLabel->SetColor(isMatched ? UIManager::ColorRed() : _colorPre);
}

void PanelBattleListItem::OnOpenRank() { OpenPopup<PanelTournamentGangScoreRankInfo>()->Init(_data.bf.id); }

}  // namespace kx
