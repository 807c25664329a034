/*
 * Fills the page of the whole country from two sources. The server's reply brings the production,
 * the districts and the number of alliance cities, while money, troops, leaders, own cities and
 * level are read from the main player. A new city list sends the request again, whereas a change
 * of the player just redraws his part. The formations are worked out from the level through two
 * configuration tables.
 */
#include "city/affairs/country/PanelInternalAffarisCountry.hpp"

#include "analytics/HelpManager.hpp"
#include "analytics/Monitor.hpp"
#include "battlefield/detail/PanelActorDetail_Tooltips.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/affairs/country/PanelTroopLimit.hpp"
#include "city/affairs/leadership/PanelLeaderImprovement.hpp"
#include "config/battlefield.hpp"
#include "config/kinds.hpp"
#include "config/production.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using ls::protocol::globallist::NationalInfoReq;

/// The first row of the running battle's battlefield that passes a test; null for none.
template <class Table, class Test>
static auto FindRowOfBattle(Test test) {
  const auto& table = ResourceLoader::ConfigSets().GetConfig<Table>();
  const auto found = std::find_if(table.begin(), table.end(), [&](const auto& row) {
    // Rows of other battlefields share the table, so a level or rank alone would not be a unique
    // key.
    return row.battlefieldId == GameLobbyManager::CurrentBattlefield() && test(row);
  });
  return found == table.end() ? nullptr : &*found;
}

COMPONENT(PanelInternalAffarisCountry) {
  Bind<&Self::_lbCityNum, &Self::_lbDistrictNum, &Self::_lbLeaderNum, &Self::_lbGangCityNum, &Self::_lbTroopsNum,
       &Self::_lbCurFormation, &Self::_lbNextFormation, &Self::_lbCurMoney, &Self::_lbAllProduction, &Self::_outputs,
       &Self::_moneyIcon, &Self::_tip, &Self::OnIconPress, &Self::OnFAQClick, &Self::OnBtnTroopLimit,
       &Self::OnBtnBuildingLimit>(type);
}

void PanelInternalAffarisCountry::Wake() {
  SocketWorker::AddProtListener<NationalInfoRes>(this, &Self::OnNationalInfoRes);
  SocketWorker::AddProtListener<client::protocol::SynCityList>(this, &Self::OnSynCityList);
  // The subscription is skipped while there is no player manager; ShowPlayer, in contrast,
  // requires one.
  if (const auto players = PlayerManager::Instance()) players->OnSynMainPlayer.Add(this, &Self::ShowPlayer);
}

void PanelInternalAffarisCountry::SendNationalInfoReq(Callback<> onCloseAction) {
  // Stored before the request goes out, because the handler of the reply hands it on to the list
  // of outputs.
  _onCloseAction = std::move(onCloseAction);
  Request<NationalInfoReq, NationalInfoRes>(this, {}, {.isRepeated = true});
}

void PanelInternalAffarisCountry::OnSynCityList(const SharedRecord&) {
  // A page that is not running skips the refresh. This request turns off isMasked, which the one
  // made on opening leaves at its default.
  if (IsRunning()) Request<NationalInfoReq, NationalInfoRes>(this, {}, {.isMasked = false, .isRepeated = true});
}

void PanelInternalAffarisCountry::OnNationalInfoRes(const NationalInfoRes::Data& reply) {
  constexpr int32_t MAXGANGNUM = 5;
  auto sources = PanelPart_Outputs::SourcesOf(reply.outputBuildingList);
  // Moves the HIGH_FARM sources to the front. Being stable, it keeps the order within both groups.
  std::ranges::stable_partition(sources,
                                [](const auto& source) { return source.pick->_weaponType == Kind::HIGH_FARM; });
  // The total has to be taken before the next line moves the sources away.
  _lbAllProduction->SetText(PanelPart_Outputs::RateText(PanelPart_Outputs::IncomeOf(sources)));
  _outputs->Show(std::move(sources), _onCloseAction);
  _lbDistrictNum->SetText(ToText(reply.areaNum));
  // The maximum is a constant of the client and not part of the reply: three cities show as "3/5".
  _lbGangCityNum->SetText(Format("{0}/{1}", reply.gangCityNum, MAXGANGNUM));
  ShowPlayer();
}

// Runs after each reply and whenever the main player is synchronised, so it must not depend on
// anything from the reply.
void PanelInternalAffarisCountry::ShowPlayer() {
  const PlayerInfo& player = PlayerManager::Instance()->MainPlayer();
  _lbCurMoney->SetText(UIManager::ChangeNumToFormatText(player._money));
  _lbTroopsNum->SetText(Format("{0}/{1}", player._curArmyNum, player._maxArmyNum));
  _lbLeaderNum->SetText(Format("{0}/{1}", player._curLeaderPower, player._maxLeaderPower));
  _lbCityNum->SetText(std::to_string(player._citiesMine.Size()));
  ShowFormations();
}

void PanelInternalAffarisCountry::ShowFormations() {
  using path::TArmyOrganization, path::TRoleLevel;
  const int32_t level = PlayerManager::Instance()->MainPlayer()._level;
  // The level leads to a rank row, and its establishment is the armyLevel of the current
  // formation. Without such a row 0 is used, so that the next formation can still be found.
  const auto* rank = FindRowOfBattle<TRoleLevel>([&](const auto& row) { return row.level == level; });
  const int32_t reached = rank ? rank->establishment : 0;
  const auto* current = FindRowOfBattle<TArmyOrganization>([&](const auto& row) { return row.armyLevel == reached; });
  // Both searches take the first higher row, which is the nearest one only if the tables are in
  // ascending order. Say establishment 2 is reached: if the first higher rank row has level 12 and
  // establishment 3, and the next formation has armyLevel 3, the text names level 12 and that
  // formation.
  const auto* next = FindRowOfBattle<TArmyOrganization>([&](const auto& row) { return row.armyLevel > reached; });
  const auto* nextRank = FindRowOfBattle<TRoleLevel>([&](const auto& row) { return row.establishment > reached; });
  _lbCurFormation->SetText(current ? current->armyWeave.Get() : "");
  // Needs both the formation and the level that brings it; if either is missing, the text without
  // numbers is shown.
  _lbNextFormation->SetText(
      next && nextRank ? Format(Localization::Get("WholeCountry_Desc10"), nextRank->level, next->armyWeave.Get())
                       : Localization::Get("WholeCountry_Desc11"));
}

void PanelInternalAffarisCountry::OnIconPress(bool isDown) {
  // The tip stays up only while the icon is held down.
  if (!isDown) return _tip->Hide();
  _tip->Show(_moneyIcon, Localization::Get("WholeCountry_JunfeiTipsDesc"));
}

void PanelInternalAffarisCountry::OnFAQClick() {
  constexpr int32_t ARTICLE = 537;
  HelpManager::ShowSingleFAQ(ARTICLE);
  Monitor::ClickFAQ();
}

// Passes the close action on, so that a jump to the map from that panel can close this window as
// well.
void PanelInternalAffarisCountry::OnBtnTroopLimit() { OpenPopup<PanelTroopLimit>()->Init(_onCloseAction); }

void PanelInternalAffarisCountry::OnBtnBuildingLimit() { OpenPopup<PanelLeaderImprovement>(); }

}  // namespace kx
