/*
 * Builds one BattleResultData from either of two messages, the battle server's notice of the close
 * or the lobby's history of it. ReadResult is a template over both: it copies the fields they
 * share and looks up battle, goods and close cause in the tables. Each overload of Of then adds
 * what differs. The army and leader figures come from the live player in the first case and from
 * the message in the second, which also sets the two flags for the lobby.
 */
#include "battlefield/result/BattleResultData.hpp"

#include "base/format.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/battlefield.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

// The two servers have records of their own with the same fields.

BattleResultData::ClientVPointDetail ReadAlliance(const auto& detail) {
  return {detail.gangName.Verbatim(), detail.gangFlag, detail.rank, detail.gangScore};
}

BattleResultData::ClientPrivateIncomeBean ReadOwnIncome(const auto& bean) {
  // The values are matched by position, and the fields are all int32_t, so a swapped pair would
  // still compile. The order here has to follow the declaration of the struct.
  return {bean.rankIncome,       bean.scoreIncome, bean.totalIncome,    bean.vipAddition,
          bean.gangRankAddition, bean.vipPercent,  bean.gangRankPercent};
}

BattleResultData::ClientGangIncomeBean ReadAllianceIncome(const auto& bean) {
  // Matched by position as well, in an order that differs from that of the private income.
  return {bean.rankIncome,      bean.totalIncome,    bean.gangRankAddition, bean.gangRankPercent,
          bean.cityNumAddition, bean.cityNumPercent, bean.cityNum};
}

BattleResultData ReadResult(const auto& told) {
  BattleResultData data{
      ._id = told.id,
      ._battlefieldId = told.originalType,
      ._battle = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(told.originalType),
      ._result = static_cast<BattleResult>(told.result),
      ._duration = told.duration,
      ._progress = told.progress,
      ._closeCause = BattleResultData::GetCloseCause(told.closeCauseId, told.parames),
      ._personalPoints = told.privateScore,
      ._personalEvaluate = told.reward.grade,
      ._personalRank = told.personalRank,
      ._privateGoldIncome = ReadOwnIncome(told.privateIncome.money),
      ._privateExpIncome = ReadOwnIncome(told.privateIncome.exp),
      ._privateScoreIncome = ReadOwnIncome(told.privateIncome.battleScore),
      .selfVPointDetail = ReadAlliance(told.selfGangVPointDetail),
      .otherVPointDetail = ReadAlliance(told.otherGangVPointDetail),
      ._gangRank = told.gangRank,
      ._gangRankSize = told.gangRankSize,
      ._copperCup = told.copperCup,
      ._silverCup = told.silverCup,
      ._goldCup = told.goldCup,
      ._gangGoldIncome = ReadAllianceIncome(told.gangIncome.money),
      ._gangExpIncome = ReadAllianceIncome(told.gangIncome.exp),
      ._gangScoreIncome = ReadAllianceIncome(told.gangIncome.battleScore),
      ._level = told.level,
      ._killCount = told.kill,
      ._lostCount = told.lost,
      ._produceCount = told.produce,
      ._kingArmyCount = told.aceForces,
  };
  for (const auto& [id, count] : told.reward.goods) {
    // Goods that the tables don't know are left out, so the list can be shorter than the reward,
    // but no entry in it has a null pointer.
    if (const path::Goods* goods = GoodsManager::GetGoods(id)) data._goods.push_back({goods, count});
  }
  // Each of the listed kinds gets an entry, with zeros if the server didn't mention it, and other
  // kinds are dropped. The resources below are taken over just as they are told.
  for (const int32_t kind : BattleResultData::BUILD_KINDS) {
    const auto* held = told.builds.Find(kind);
    data._builds.Set(kind, {held ? held->total : 0, held ? held->curr : 0});
  }
  for (const auto& [goods, held] : told.resources) data._resources.Set(goods, {held.total, held.curr});
  return data;
}

}  // namespace

BattleResultData BattleResultData::Of(const ls::protocol::battlefield::NotifyBattlefieldClose::Data& notice) {
  BattleResultData data = ReadResult(notice);
  // Without a player manager these four figures keep their default of 0.
  if (const auto players = PlayerManager::Instance()) {
    const PlayerInfo& player = players->MainPlayer();
    data._armyCount = player._curArmyNum;
    data._maxArmyCount = player._maxArmyNum;
    data._leaderPoint = player._curLeaderPower;
    data._maxLeaderPoint = player._maxLeaderPower;
  }
  return data;
}

BattleResultData BattleResultData::Of(const lobby::protocol::battle::LobbyBattlefieldHistoryDetailRes::Data& detail) {
  BattleResultData data = ReadResult(detail);
  data._isInLobby = true;
  data._hasReceived = detail.reward.state;
  data._armyCount = detail.armyNum;
  data._maxArmyCount = detail.armyNumLimit;
  data._leaderPoint = detail.leaderShip;
  data._maxLeaderPoint = detail.leaderShipLimit;
  return data;
}

std::string BattleResultData::GetCloseCause(const std::string& reasonId, const List<Text>& param) {
  // The id is a key of the table of descriptions, and the parameters fill the description's
  // placeholders in their order. For example, "{0} has fallen" with the single parameter "North"
  // gives "North has fallen".
  const auto* reason = ResourceLoader::ConfigSets()._configBattleEndDescription.Get(Text(reasonId));
  if (!reason) return "??";
  std::vector<FormatValue> values;
  for (const Text& each : param) values.emplace_back(each.Verbatim());
  return Format(reason->description.Get(), std::span<const FormatValue>(values));
}

BattleMemberType BattleResultData::BattleType() const {
  // A battle that the tables don't know counts as one of single commanders, so callers needn't
  // check _battle first.
  return _battle ? static_cast<BattleMemberType>(_battle->memberType) : BattleMemberType::ROLE;
}

}  // namespace kx
