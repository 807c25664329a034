/*
 * Weighs the troops picked for an attack against what stands around an enemy's building, and warns
 * when the odds are poor. AutoOpenUI leads through it: OwnStrength and GarrisonStrength feed
 * Judge, and without a verdict the go-ahead callback runs at once. Otherwise OpenUI stores both
 * callbacks in a popup, and each button runs its own and closes it.
 */
#include "mission/battle/panelCannotWin.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/text.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "mission/battle/CannotWinItem.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

float StrengthOf(int32_t weaponType, int32_t count) {
  // A weapon without a row counts as 0 and so can't distort the sum. With an armyStrength of 3, 40
  // men make 120.
  const auto* row = ResourceLoader::ConfigSets().GetConfig<path::TCombatWeaponInfo>().Get(weaponType);
  return row ? static_cast<float>(row->armyStrength) * static_cast<float>(count) : 0;
}

float OwnStrength(const Picks& pis) {
  float strength = 0;
  for (const PickInfo& pick : pis) {
    // Health serves as the number of men. Picked buildings and the troops of others add nothing.
    if (pick.IsMy() && Actor::IsTroopTp(pick._armyType)) strength += StrengthOf(pick._weaponType, pick._hp);
  }
  return strength;
}

/// Of all that the computer has around an enemy's building. Ruins don't fight.
float GarrisonStrength(const Ref<Actor>& target) {
  // A strength of 0 makes Judge give no verdict, so a missing target or one that isn't an enemy's
  // leads to no warning.
  if (!target || target->GetDiplomacyType() != DiplomacyType::Enemy) return 0;
  const float radius = ActorManager::GetRemoveProtectCircleRadio();
  float strength = 0;
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    const Vec3 way = actor->TransformPosLogic() - target->TransformPosLogic();
    // Height is left out of the distance, and the edge of the circle is already outside. The
    // target lies at distance 0 and so counts itself, unless it is a player's or in ruins.
    if (actor->IsPlayer() || actor->HasState(MapObjState::RUIN) || Vec2{way.x, way.z}.Length() >= radius) continue;
    // A troop counts by its health, anything else as a single weapon.
    strength += StrengthOf(actor->WeaponType(), actor->IsTroop() ? actor->Hp() : 1);
  }
  return strength;
}

}  // namespace

COMPONENT(panelCannotWin) {
  Bind<&Self::_target, &Self::_hopeless, &Self::_costly, &Self::_leftItem, &Self::_rightItem, &Self::OnSureClicked,
       &Self::OnCancerClicked>(type);
}

std::optional<panelCannotWin::UIType> panelCannotWin::Judge(float own, float enemy) {
  if (own <= 0 || enemy <= 0 || !GameLobbyManager::IsNewBieCannotWinShow()) return {};
  const auto [low, high] = GameLobbyManager::GetNewBieCannotWinShowPercent();
  // The lower limit goes first, since what is below it is below the upper one, too. With limits of
  // 0.5 and 1 against 200, a strength of 100 can't win, 150 can't win easily, and 201 brings no
  // warning.
  if (own <= enemy * low) return UIType::CannotWin;
  if (own <= enemy * high) return UIType::CannotEasyWin;
  return {};
}

Ref<panelCannotWin> panelCannotWin::AutoOpenUI(const Picks& pis, const Ref<Actor>& actor,
                                               const path::RecommendTroops& info, Callback<> closeFunc,
                                               Callback<> sureFunc) {
  const auto verdict = Judge(OwnStrength(pis), GarrisonStrength(actor));
  if (!verdict) {
    // The callback runs before this returns, and the caller gets an empty reference instead of a
    // panel.
    sureFunc();
    return {};
  }
  const auto panel = OpenUI(*verdict, info, std::move(closeFunc), std::move(sureFunc));
  // A verdict needs a garrison above 0, which GarrisonStrength gives only for an existing target,
  // so the actor can't be null here.
  panel->_target->SetText(actor->InstName());
  return panel;
}

Ref<panelCannotWin> panelCannotWin::OpenUI(UIType uitype, const path::RecommendTroops& info, Callback<> closeFunc,
                                           Callback<> sureFunc) {
  const auto panel = OpenPopup<panelCannotWin>({.isDimming = false});
  panel->_cancerFunc = std::move(closeFunc);
  panel->_sureFunc = std::move(sureFunc);
  panel->Fresh(uitype, info);
  return panel;
}

void panelCannotWin::Fresh(UIType uitype, const path::RecommendTroops& info) {
  _hopeless->SetActive(uitype == UIType::CannotWin);
  _costly->SetActive(uitype == UIType::CannotEasyWin);
  const auto advice = ParseRows<int32_t>(info.recommendtroops.Stored(), "#", "|", 0);
  const auto show = [&](CannotWinItem& item, size_t index) {
    // A row that is missing or doesn't have exactly two numbers shows as zeros. The single row 12,
    // 300 gives the left item 12 and 300, and the right one 0 and 0.
    const bool isThere = index < advice.size() && advice[index].size() == 2;
    item.Init(isThere ? advice[index][0] : 0, isThere ? advice[index][1] : 0, 1);
  };
  show(*_leftItem, 0);
  show(*_rightItem, 1);
}

void panelCannotWin::OnSureClicked() {
  // The callback runs while the panel that holds it is still open; closing comes last.
  _sureFunc();
  ClosePopup(this);
}

void panelCannotWin::OnCancerClicked() {
  _cancerFunc();
  ClosePopup(this);
}

}  // namespace kx
