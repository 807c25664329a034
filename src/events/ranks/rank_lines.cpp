/*
 * Writes ranked roles and alliances into lines of the rank lists. Both Show methods set every part
 * on each call, because a line may have held another entry before. The role line also turns two
 * level numbers into icons and names by way of config tables, where a missing row leaves the icon
 * and the name empty.
 */
#include "events/ranks/rank_lines.hpp"

#include "alliance/PanelLobbyManageGang.hpp"
#include "alliance/UIGangFlag.hpp"
#include "base/format.hpp"
#include "config/role.hpp"
#include "lobby/role/army_title.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/widgets/PanelPart_Rank.hpp"

namespace kx {
namespace {

using lobby::protocol::ranklist::GangRankListBean;
using lobby::protocol::ranklist::RoleRankListBean;

/// Levels above the table's count as its highest. Null for others that it lacks.
const path::LobbyRoleBattlescoreLevel* HonourRow(int32_t level) {
  const auto& table = ResourceLoader::ConfigSets().GetConfig<path::TLobbyRoleBattlescoreLevel>();
  if (const auto* row = table.Get(level)) return row;
  // If the table ends at 30, level 35 gets the row of 30, while 0 or a gap below 30 gets null. For
  // an empty table max_element yields end, which is therefore tested before it is read.
  const auto* highest = std::ranges::max_element(table, {}, &path::LobbyRoleBattlescoreLevel::level);
  return highest != table.end() && level >= 1 && level > highest->level ? highest : nullptr;
}

/// Lines are used again, so what a row doesn't have is cleared.
template <class Row>
void ShowLevel(const Row* row, const Ref<SpriteWidget>& icon, const Ref<Label>& name) {
  // An empty sprite name and text replace those of the entry shown before.
  icon->SetSprite(row ? row->icon.Stored() : "");
  name->SetText(row ? row->name.Get() : "");
}

}  // namespace

COMPONENT(RoleRankLine) {
  Bind<&Self::_place, &Self::_head, &Self::_rankIcon, &Self::_scoreIcon, &Self::_name, &Self::_gang, &Self::_rank,
       &Self::_exp, &Self::_honour, &Self::_score, &Self::_army, &Self::_highlight>(type);
}

void RoleRankLine::Show(const RoleRankListBean& role, int32_t place, bool isMyRank) {
  _place->Show(place, role.fluctuate);
  _head->SetTexture(IconBundleManager::Get(IconBundleType::icon_hero, role.head.Stored()));
  _name->SetText(role.roleName.Verbatim());
  _gang->SetText(role.gangName.Verbatim());
  _army->SetText(ArmyTitle(role.tNumber, role.armyType, role.armyGrade));
  _exp->SetText(std::to_string(role.exp));
  _score->SetText(std::to_string(role.battlescore));
  // The honour comes from battlescoreLevel, where a level beyond the table still finds a row. The
  // rank below comes from level and needs an exact match.
  ShowLevel(HonourRow(role.battlescoreLevel), _scoreIcon, _honour);
  const auto* level = ResourceLoader::ConfigSets().GetConfig<path::TLobbyRoleLevel>().Get(role.level);
  // The error is logged but the line is still completed: ShowLevel takes the null and clears icon
  // and name.
  if (!level) Log::Error("Error Level data");
  ShowLevel(level, _rankIcon, _rank);
  // Set for false too, or a line used again would stay highlighted.
  _highlight->SetActive(isMyRank);
}

COMPONENT(GangRankLine) {
  Bind<&Self::_place, &Self::_badge, &Self::_name, &Self::_number, &Self::_leader, &Self::_members, &Self::_level,
       &Self::_exp, &Self::_awardLevel, &Self::_score, &Self::_stars, &Self::_highlight>(type);
}

void GangRankLine::Show(const GangRankListBean& gang, int32_t place, bool isMyRank) {
  _place->Show(place, gang.fluctuate);
  _badge->UpdateView(gang.gangFlagBean, false);
  _name->SetText(gang.gangName.Verbatim());
  _number->SetText(std::to_string(gang.seqId));
  _leader->SetText(gang.leaderName.Verbatim());
  // Current members before the maximum: 12 of 50 reads "12/50".
  _members->SetText(fmt::format("{}/{}", gang.curMemberCnt, gang.maxMemberCnt));
  _level->SetText(std::to_string(gang.gangLevel));
  _exp->SetText(std::to_string(gang.gangExp));
  _awardLevel->SetText(std::to_string(gang.gangAwardLevel));
  _score->SetText(std::to_string(gang.battlescore));
  // The stars follow the scoreLevel inside the flag's bean, not gangLevel or gangAwardLevel, which
  // have labels of their own.
  PanelLobbyManageGang::UpdateScoreLevelView(_stars, gang.gangFlagBean.scoreLevel, "start_");
  _highlight->SetActive(isMyRank);
}

}  // namespace kx
