/*
 * Writes what goods are and do into labels, and hides the labels that have nothing to say. The
 * labelId decides whether the equipment table or the component table is asked, so at most one of
 * them yields a row. StatsOf turns that row into coloured texts by way of StatList, and Show lists
 * them below the facts. StatsOf touches no widget, so it also works without an open window.
 */
#include "store/goods/GoodsFacts.hpp"

#include "config/combat.hpp"
#include "config/goods.hpp"
#include "config/officer.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

constexpr int32_t EQUIPMENT_LABEL = 1, COMPONENT_LABEL = 2;

// Null for goods of another label as well as for equipment without a row. Show uses the pointer
// itself as the test for equipment.
const path::OfficerEquiment* EquipmentOf(const path::Goods& goods) {
  const auto& table = ResourceLoader::ConfigSets()._configOfficerEquiment;
  return goods.labelId == EQUIPMENT_LABEL ? table.officerEquimentMap.Find(goods.id) : nullptr;
}

const path::ComponentEnhance* EnhancementOf(const path::Goods& goods) {
  return goods.labelId == COMPONENT_LABEL ? ResourceLoader::ConfigSets()._configComponents.Get(goods.id) : nullptr;
}

// Gathers stats in the order in which they are added. More is for values whose rise helps, Less
// for those whose rise harms, and a value of zero leaves no line in either.
struct StatList {
  void More(const char* key, float value) { Add(key, value, value > 0); }
  void Less(const char* key, float value) { Add(key, value, value < 0); }
  void Add(const char* key, float value, bool isGood) {
    if (value == 0) return;
    // Only the plus has to be written, as a negative number brings its own sign. Less with -5
    // gives a green "-5", and with 5 a red "+5".
    stats.push_back({key, Format("{0}{1}{2}", isGood ? "[18d80e]" : "[c92121]", value > 0 ? "+" : "", value)});
  }

  std::vector<GoodsFacts::Stat> stats;
};

// Times and consumption go through Less, the rest through More. A column added with the wrong one
// would be shown in the wrong colour.
void AddStats(StatList& list, const path::ComponentEnhance& row) {
  list.More("OFFIER_DETAIL_HP", row.hpFactor);
  list.More("ACTOR_DETAIL_MOVE_SPEED", row.moveSpeed);
  list.More("ACTOR_DETAIL_VIEW", row.viewRadius);
  list.More("ACTOR_DETAIL_RANGE", row.attackRange);
  list.Less("ACTOR_DETAIL_BUILD_TIME", row.costTime);
  list.Less("ACTOR_DETAIL_REPAIR_TIME", row.serviceTime);
  list.More("ACTOR_DETAIL_CARRY_FOOD", row.maxFood);
  list.More("ACTOR_DETAIL_CARRY_BULLET", row.maxBullet);
  list.More("ACTOR_DETAIL_CARRY_OIL", row.maxFuel);
  list.Less("ACTOR_DETAIL_COST_FOOD", row.foodFactor);
  list.Less("ACTOR_DETAIL_COST_BULLET", row.bulletFactor);
  list.Less("ACTOR_DETAIL_COST_OIL", row.fuelFactor);
  list.More("ACTOR_DETAIL_INFANTRY_ATTACK", row.infantryFactor);
  list.More("ACTOR_DETAIL_VEHICLE_ATTACK", row.vehicleFactor);
  list.More("ACTOR_DETAIL_ARMOR_ATTACK", row.armorFactor);
  list.More("ACTOR_DETAIL_BUILDING_ATTACK", row.buildFactor);
  list.More("ACTOR_DETAIL_AIR_ATTACK", row.airFactor);
  list.More("ACTOR_DETAIL_SHIP_ATTACK", row.shipFactor);
  list.More("ACTOR_DETAIL_DEFENSE_VALUE", row.defenceVal);
}

void AddStats(StatList& list, const path::OfficerEquiment& row) {
  const std::pair<const char*, float> values[] = {
      {"OFFICER_DISTRIBUTE_ARMY_HP", row.hpVal},         {"OFFIER_DETAIL_DEFENCE", row.defenceVal},
      {"ACTOR_DETAIL_INFANTRY_ATTACK", row.infantryVal}, {"ACTOR_DETAIL_VEHICLE_ATTACK", row.vehicleVal},
      {"ACTOR_DETAIL_ARMOR_ATTACK", row.armorVal},       {"ACTOR_DETAIL_BUILDING_ATTACK", row.buildVal},
      {"ACTOR_DETAIL_AIR_ATTACK", row.airVal},           {"ACTOR_DETAIL_SHIP_ATTACK", row.shipVal}};
  // Negative values become 0, which Add drops, so equipment never shows a red line: 20 gives "+20"
  // and -20 gives nothing.
  for (const auto& [key, value] : values) list.More(key, std::max(value, 0.0f));
}

/// "0" is what tables have for no text.
void WriteFact(const Ref<Label>& label, const std::string& text) {
  label->SetText(text);
  label->GetObject().SetActive(!text.empty() && text != "0");
}

}  // namespace

COMPONENT(GoodsFacts) {
  Bind<&Self::_lbDescription, &Self::_lbCase, &Self::_lbInfo, &Self::_lbRankLv, &Self::_lbCondition, &Self::_objEquCase,
       &Self::_equInfo, &Self::_stat>(type);
}

std::vector<GoodsFacts::Stat> GoodsFacts::StatsOf(const path::Goods& goods) {
  StatList list;
  if (const auto* component = EnhancementOf(goods)) AddStats(list, *component);
  if (const auto* equipment = EquipmentOf(goods)) AddStats(list, *equipment);
  return list.stats;
}

void GoodsFacts::Show(const path::Goods& goods) {
  const auto* equipment = EquipmentOf(goods);
  const std::string use = goods.functionDeclaration, explain = goods.explain;
  WriteFact(_lbDescription, goods.description);
  // Equipment tells its rank and type conditions further down in place of its use.
  WriteFact(_lbCase, equipment ? "" : use);
  // Left out when it equals the use, or the same words would stand there twice. Components and
  // equipment have their stats instead.
  WriteFact(_lbInfo, equipment || EnhancementOf(goods) || explain == use ? "" : explain);
  _objEquCase->SetActive(equipment != nullptr);
  if (equipment) {
    WriteFact(_lbRankLv, equipment->rankCondition);
    WriteFact(_lbCondition, equipment->typeCondition);
  }
  // Runs for all goods, also with an empty list, so that the rows are filled anew for the goods
  // now shown.
  FillRows(_equInfo, _stat, StatsOf(goods), [](const Ref<Object>& line, const Stat& stat) {
    line->Find("Name")->Get<Label>()->SetText(Localization::Get(stat.key));
    line->Find("Value")->Get<Label>()->SetText(stat.value);
  });
}

}  // namespace kx
