// The steps of the operation guide that lead through panels.

#include "base/text.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "city/construction/PanelConstruct.hpp"
#include "config/ConfigSets.hpp"
#include "config/kinds.hpp"
#include "config/mission.hpp"
#include "mission/guide/PanelGuide.hpp"
#include "mission/guide/guide_map.hpp"
#include "mission/guide/guide_paths.hpp"
#include "officer/PanelDistributOfficer.hpp"
#include "resources/ResourceLoader.hpp"
#include "troops/base/PanelTroopsInHouseItem.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using namespace guide_paths;

bool HasShownRow(const GuidePath& list) {
  const auto grid = list.Find();
  return grid && std::ranges::any_of(grid->Children(), [](const auto& row) { return row->IsActiveSelf(); });
}

bool isHaveContruct(const Vec3& place) {
  return bool(FirstActorWhere([&](const Actor& actor) {
    return actor.IsMy() && actor.IsBuilding() &&
           Flat(actor.TransformPosLogic() - place).Length() < PanelGuide::DISTANCE;
  }));
}

}  // namespace

/// Waits until the button has gone together with its window.
Task PanelGuide::LeadToPress(GuidePath button) {
  PointAt(button);
  co_await Until([&] { return !button.Find(); });
}

/// Waits until the crystals are paid, or the queue has run out by itself.
Task PanelGuide::FinishQueue(GuidePath queue, GuidePath finishButton) {
  PointAt(finishButton);
  co_await Until([&] { return !HasShownRow(queue) || PAY_CRYSTALS.Find(); });
  co_await LeadToPress(PAY_CRYSTALS);
}

/// Order a weapon, finish it at once, and leave the arsenal.
Task PanelGuide::executePlayType8(const Step& stp) {
  PointAtFirst({ORDER_WEAPONS.Full(), WEAPON_CARDS.Full(stp.param2.Get())});
  co_await Until([] { return HasShownRow(ARSENAL_QUEUE); });
  RecordProgress(stp);
  co_await FinishQueue(ARSENAL_QUEUE, ARSENAL_FINISH);
  co_await Until([] { return !UIManager::IsWaiting(); });  // the arsenal has to receive the answer that ends it
  if (const auto arsenal = ARSENAL.Find()) UIManager::RemovePopupPanel(arsenal);
}

/// Form a troop, finish it at once, and leave the base, unless the next step sends the troop out.
Task PanelGuide::executePlayType9(const Step& stp) {
  PointAt(FORM_TROOP);
  co_await Until([] { return bool(FORMING.Find()); });
  co_await Until([] { return !FORMING.Find(); });
  RecordProgress(stp);
  SetAllNotClick();
  co_await Until([] { return HasShownRow(BASE_QUEUE) || !BASE.Find(); });
  co_await FinishQueue(BASE_QUEUE, BASE_FINISH);
  const Step* next = ResourceLoader::ConfigSets()._configInputGuide.Get(stp.id, stp.setp + 1);
  if (!next || next->type.Get() != "10") co_await LeadToPress(BASE_CLOSE);
}

/// Send the first troop of the base out.
Task PanelGuide::executePlayType10(const Step& stp) {
  PointBy([] {
    const auto troop = FIRST_TROOP.Get<PanelTroopsInHouseItem>();
    return Target{(troop && troop->Selected() ? LAUNCH : FIRST_TROOP).Find()};
  });
  co_await Until([] { return bool(BASE.Find()); });
  co_await Until([] { return !BASE.Find(); });
  RecordProgress(stp);
}

/// Build on the first of two plots that is free, and select what stands there then.
Task PanelGuide::executePlayType11(const Step& stp) {
  constexpr int32_t TOWER_GUIDE = 5;
  const std::vector<std::string> plots = Split(stp.param1.Get(), "#");
  const auto first = plots.empty() ? std::nullopt : ParseGuidePlace(plots.front());
  const auto second = plots.empty() ? std::nullopt : ParseGuidePlace(plots.back());
  if (!first || !second) co_return;

  PointBy([card = stp.param2.Get()] {
    const auto menu = CONSTRUCTION.Get<PanelConstruct>();
    const bool hasChosen = menu && menu->SelectedBuildingId() != PanelConstruct::NONE;
    return Target{hasChosen ? CONSTRUCTION_COMMIT.Find() : BUILDING_CARDS.Find(card)};
  });
  if (!CONSTRUCTION.Find()) co_await Until([] { return bool(CONSTRUCTION.Find()); });
  co_await Until([] { return !CONSTRUCTION.Find(); });

  PointBy([plot = isHaveContruct(*first) ? second : first] {
    return CommandManager::Instance()->isShowCancel ? Target{.place = plot} : Target{};
  });
  const int32_t kind = m_Level == TOWER_GUIDE ? Kind::GUN_TOWER : Kind::BARRACKS;
  Ref<Actor> building;
  co_await Until([&] {
    building = FirstActorWhere([&](const Actor& actor) { return actor.IsMy() && actor.WeaponType() == kind; });
    return building && !CommandManager::Instance()->isShowCancel;
  });
  RecordProgress(stp);
  SelectForPlayer(*building);
  _allowsPick = false;
  co_await Until([] { return bool(COMMAND_BAR.Find()); });
}

/// Pay the crystals that are asked for.
Task PanelGuide::executePlayType12(const Step& stp) {
  co_await Until([] { return bool(PAY_CRYSTALS.Find()); });
  co_await LeadToPress(PAY_CRYSTALS);
  RecordProgress(stp);
}

/// Have the officers assigned, if their window is open.
Task PanelGuide::executePlayType13(const Step& stp) {
  if (!OFFICERS_AUTO.Find()) co_return;
  PointBy([] {
    const auto window = OFFICERS.Get<PanelDistributOfficer>();
    return Target{(window && window->_bAutoDistribute ? OFFICERS_COMMIT : OFFICERS_AUTO).Find()};
  });
  co_await Until([] { return !OFFICERS.Find(); });
  RecordProgress(stp);
}

/// Upgrade the building whose window is open.
Task PanelGuide::executePlayType14(const Step&) {
  if (UPGRADE_COMMIT.Find()) co_await LeadToPress(UPGRADE_COMMIT);
}

}  // namespace kx
