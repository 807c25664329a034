/*
 * Shows what one property of an officer gives at his current level, at the next one and at the
 * highest. InitData reads the three table rows of the same id, runs through BONUS_KINDS to pick
 * out the figures, and keeps a BonusLine for each kind that matters. FillRows then draws every
 * kept line through ShowBonusLine. A new kind of bonus needs only another entry in BONUS_KINDS.
 */
#include "officer/staff/PanelOfficerDetail.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

using Property = path::OfficerPropertyNew;

// Wraps a member pointer in a plain function that returns a float, so that fields of different
// numeric types fit into one table of function pointers.
template <auto field>
float BonusIn(const Property& row) {
  return static_cast<float>(row.*field);
}

struct BonusKind {
  const char *key, *icon;
  float (*valueIn)(const Property&);
};

// The order here is the order of the lines in the window. A limit and a factor for the same supply
// share an icon and differ only in their text, as with maxFood and foodFactor.
constexpr BonusKind BONUS_KINDS[] = {
    {"ACTOR_DETAIL_INFANTRY_ATTACK", "tech_to_hum", BonusIn<&Property::infantryFactor>},
    {"ACTOR_DETAIL_VEHICLE_ATTACK", "tech_to_vehicle", BonusIn<&Property::vehicleFactor>},
    {"ACTOR_DETAIL_ARMOR_ATTACK", "tech_to_tank", BonusIn<&Property::armorFactor>},
    {"ACTOR_DETAIL_BUILDING_ATTACK", "tech_to_building", BonusIn<&Property::buildFactor>},
    {"ACTOR_DETAIL_AIR_ATTACK", "tech_to_air", BonusIn<&Property::airFactor>},
    {"ACTOR_DETAIL_SHIP_ATTACK", "tech_to_ship", BonusIn<&Property::shipFactor>},
    {"OFFICER_DISTRIBUTE_ARMY_HP", "tech_to_hp", BonusIn<&Property::hpFactor>},
    {"ACTOR_DETAIL_MOVE_SPEED", "tech_move", BonusIn<&Property::moveSpeed>},
    {"ACTOR_DETAIL_VIEW", "tech_view", BonusIn<&Property::viewRadius>},
    {"ACTOR_DETAIL_MAX_CARRY_FOOD", "tech_food", BonusIn<&Property::maxFood>},
    {"ACTOR_DETAIL_MAX_CARRY_BULLET", "tech_bullet", BonusIn<&Property::maxBullet>},
    {"ACTOR_DETAIL_MAX_CARRY_OIL", "tech_fuel", BonusIn<&Property::maxFuel>},
    {"ACTOR_DETAIL_CARRY_FOOD", "tech_food", BonusIn<&Property::foodFactor>},
    {"ACTOR_DETAIL_CARRY_BULLET", "tech_bullet", BonusIn<&Property::bulletFactor>},
    {"ACTOR_DETAIL_CARRY_OIL", "tech_fuel", BonusIn<&Property::fuelFactor>},
    {"OFFIER_DETAIL_DEFENCE", "tech_to_defence", BonusIn<&Property::defenceVal>},
    {"TRANSPORT_LABEL_WEIGHT", "tech_load", BonusIn<&Property::loadFactor>},
    {"Officer_Detail_Attact_Range", "tech_attack", BonusIn<&Property::attackRange>},
    {"Officer_Detail_Max_Load", "tech_max_load", BonusIn<&Property::transportMaxLoad>},
    {"Officer_Detail_Rebuild_Time", "tech_rebuild_time", BonusIn<&Property::rebuildTime>},
    {"Officer_Detail_Rebuild_HP", "tech_rebuild_hp", BonusIn<&Property::rebuildHpFactor>},
    {"Officer_Detail_RepairHp", "tech_repair_hp", BonusIn<&Property::repairHp>},
    {"Officer_Detail_Money", "tech_money", BonusIn<&Property::money>},
    {"Officer_Detail_Oil", "tech_oil", BonusIn<&Property::oil>},
    {"Officer_Detail_Steel", "tech_steel", BonusIn<&Property::steel>},
    {"Officer_Detail_Rubber", "tech_rubber", BonusIn<&Property::rubber>},
    {"Officer_Detail_People", "tech_people", BonusIn<&Property::people>},
    {"Officer_Detail_MoraleFactor", "tech_moraleFactor", BonusIn<&Property::moraleFactor>},
};

struct BonusLine {
  const BonusKind* kind;
  // The same figure at the current, the compared and the highest level.
  float now, next, most;
};

void ShowBonusLine(Object& row, const BonusLine& line, const Property& property) {
  constexpr int32_t IN_PERCENT = 2;
  const char* form = property.attrType == IN_PERCENT ? "+{0}%" : "+{0}";
  const bool isOfMorale = static_cast<int32_t>(property.morale) == 1;
  // Both bars are measured against the highest level: 5 now, 6 next and 20 at most give 0.25 and
  // 0.3. The cap at 1 covers a figure that is larger than the one at the highest level, and a
  // highest figure of 0 gives a full bar instead of a division by zero.
  const auto share = [&](float value) { return line.most > 0 ? std::min(value / line.most, 1.0f) : 1; };
  row.Find("icon")->Get<SpriteWidget>()->SetSprite(line.kind->icon);
  row.Find("name")->Get<Label>()->SetText(Localization::Get(line.kind->key) +
                                          (isOfMorale ? Localization::Get("PanelOfficerDetailItem_Morale") : ""));
  row.Find("num")->Get<Label>()->SetText(Format(form, line.now));
  // Shows only a gain: 5 now and 8 next add 3 in brackets, while an equal or lower figure leaves
  // the label empty.
  row.Find("add")->Get<Label>()->SetText(line.next > line.now ? "(" + Format(form, line.next - line.now) + ")" : "");
  row.FindDeep("Progress Bar")->Get<Slider>()->SetValue(share(line.now));
  row.FindDeep("NextProcess")->Get<Slider>()->SetValue(share(line.next));
}

}  // namespace

COMPONENT(PanelOfficerDetailItem) { Bind<&Self::_title, &Self::_grid, &Self::_item>(type); }

void PanelOfficerDetailItem::InitData(const std::string& name, int32_t id, int32_t level, int32_t nextLevel,
                                      int32_t maxLevel) {
  _title->SetText(name);
  const auto& table = ResourceLoader::ConfigSets().GetConfig<path::TOfficerPropertyNew>();
  const Property* now = table.Get(id, level);
  if (!now) return Log::Error("can't find OfficerPropertyNew data");
  // A missing row falls back to the level before it: next to now, and most to next. So a gap in
  // the table shows no gain rather than stopping the display; only the current level's row is
  // indispensable.
  const Property* next = table.Get(id, nextLevel) ? table.Get(id, nextLevel) : now;
  const Property* most = table.Get(id, maxLevel) ? table.Get(id, maxLevel) : next;

  std::vector<BonusLine> lines;
  for (const BonusKind& kind : BONUS_KINDS) {
    const BonusLine line{&kind, kind.valueIn(*now), kind.valueIn(*next), kind.valueIn(*most)};
    // One positive figure of the three is enough. A bonus that is 0 now and next but 4 at the
    // highest level still gets a line, with empty bars, so the player sees that it will come.
    if (line.now > 0 || line.next > 0 || line.most > 0) lines.push_back(line);
  }
  FillRows(_grid, _item, lines,
           [&](const Ref<Object>& row, const BonusLine& line) { ShowBonusLine(*row, line, *now); });
}

}  // namespace kx
