/*
 * Turns prices, stocks and unlock conditions into the texts and rows of the building windows.
 * StocksOf joins money, people and goods into one Stocks, CanPay and CostLines hold a price
 * against what is there, and FillCosts puts the lines on the screen. The three functions for
 * conditions all build on JoinedCondition and differ in which conditions they take.
 */
#include "city/construction/building_texts.hpp"

#include "app/Utility.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "config/combat.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "config/tech.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "troops/production.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {
namespace {

const std::string STR_ERROR_COLOR = "[FF0000]", STR_MET_COLOR = "[FFCC33]";

/// Empty where the tables don't know what it names.
std::string NameCondition(const UnLockCondition& condition) {
  if (condition.type.value == ls::protocol::army::UnLockType::build) {
    const WeaponInfoBean* building = ActorKinds::FindWeapon(condition.id);
    return building ? Format(Localization::Get("UNITINFO_NEED_BUILD"), building->name.Get(), condition.level) : "";
  }
  // Every type other than `build` is looked up as a technology.
  const auto* tech = ResourceLoader::ConfigSets()._configTech.secondTechTypes.Find(condition.id);
  return tech ? Format(Localization::Get("UNITINFO_NEED_TECH"), tech->name.Get(), condition.level) : "";
}

/// How it reads at its place in the list.
std::string JoinedCondition(const UnLockCondition& condition, size_t place) {
  const std::string name = NameCondition(condition);
  // Returned before the colour and the lead are added, so a condition without a name leaves no
  // trace in a joined text.
  if (name.empty()) return {};
  // Past the first place the lead is the word for "or", met or not. At the first place an unmet
  // condition gets the word for "need" and a met one gets none.
  const std::string lead = place > 0         ? Localization::Get("UNITINFO_OR")
                           : condition.state ? ""
                                             : Localization::Get("UNITINFO_NEED");
  return (condition.state ? STR_MET_COLOR : STR_ERROR_COLOR) + lead + name;
}

}  // namespace

Stocks StocksOf(int32_t money, int32_t people, const Stocks& others) {
  Stocks stocks;
  // A zero isn't entered, so it makes no cost line later.
  if (money != 0) stocks.Set(Good::MONEY, money);
  if (people != 0) stocks.Set(Good::PEOPLE, people);
  for (const auto& [goods, amount] : others) stocks.Set(goods, amount);
  return stocks;
}

bool CanPay(const Stocks& price, const Stocks& held) {
  // Having just enough will do: 100 held pays a price of 100. An empty price can always be paid.
  return std::ranges::all_of(price, [&](const auto& cost) { return AmountOf(held, cost.first) >= cost.second; });
}

CostLine TimeLine(double seconds) { return {"gTime_s", Utility::SecondsToTimeLeftString(seconds)}; }

std::vector<CostLine> CostLines(const Stocks& price, const Stocks& held) {
  std::vector<CostLine> lines;
  for (const auto& [goods, amount] : price) {
    const path::Goods* row = GoodsManager::GetGoods(goods);
    // With 200 held, a price of 300 is marked as short and one of 200 isn't.
    const bool isShort = AmountOf(held, goods) < amount;
    // Goods missing from the table still get their line with the amount, only without a picture
    // name.
    lines.push_back({row ? row->icon.Get() + "_s" : "", (isShort ? CostLine::SHORT : "") + ToText(amount)});
  }
  return lines;
}

void FillCosts(const Ref<Object>& container, const Ref<Object>& costItem, const std::vector<CostLine>& lines) {
  FillRows(container, costItem, lines, [](const Ref<Object>& item, const CostLine& line) {
    item->Find("Sprite")->Get<SpriteWidget>()->SetSprite(line._spriteName);
    item->Find("lb")->Get<Label>()->SetText(line._costStr);
  });
  container->Get<Widget>()->Changed();  // its window makes room for all lines
}

std::string BuiltCount(const ls::protocol::army::CreateUnitInfo& kind) {
  // The colour marks a kind that is built to its maximum: 3/3 has it, 2/3 doesn't.
  return Format(kind.currnum < kind.maxnum ? "{0}/{1}" : "[99CC66]{0}/{1}", kind.currnum, kind.maxnum);
}

std::string BuildingTime(const ls::protocol::army::CreateUnitInfo& kind) {
  // The half rounds to the nearest second when the conversion cuts off the fraction: 89.6 becomes
  // 90.1 and then 90.
  return UtilityTools::SetTimeText(ToInt(kind.time + 0.5f));
}

std::string UnmetConditions(const List<UnLockCondition>& conditions) {
  std::string text;
  for (size_t i = 0; i < conditions.Size(); ++i) {
    if (!conditions[i].state) text += JoinedCondition(conditions[i], i);
  }
  return text;
}

std::string FirstUnmetCondition(const List<UnLockCondition>& conditions) {
  for (const UnLockCondition& condition : conditions) {
    // Place 0 is passed whatever the real place is, so that the text stands alone and doesn't
    // begin with "or". An unmet condition without a name is passed over for the next one.
    if (std::string text = JoinedCondition(condition, 0); !condition.state && !text.empty()) return text;
  }
  return {};
}

std::string AllConditions(const List<UnLockCondition>& conditions) {
  std::string text;
  // Met conditions are listed too and differ from the unmet ones by their colour.
  for (size_t i = 0; i < conditions.Size(); ++i) text += JoinedCondition(conditions[i], i);
  return text;
}

}  // namespace kx
