/*
 * Answers what can be studied in the technology tree and shows the facts of one technology. The
 * free functions work on the tree as the lobby sent it and on the technology's table row. Show
 * uses the same thresholds as CanStudy for points, gold and the centre's level, so a red figure is
 * one that keeps CanStudy false.
 */
#include "alliance/tech/GangTechFacts.hpp"

#include "alliance/GangSceneManager.hpp"
#include "app/Utility.hpp"
#include "config/combat.hpp"
#include "config/goods.hpp"
#include "config/tech.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {
namespace {

// A weapon's sprite is found in steps: effectId gives the goods, their armyType the kind, and its
// serviceType the index. Each step may find nothing, and the index is checked against both ends,
// so a serviceType of 4 does not read past the four entries.
const char* SpriteOfTechKind(const GangTech& tech) {
  constexpr const char* SERVICES[] = {"", "unit-armour", "unit-destroyer", "unit-fighter"};
  if (!tech.IsWeapon()) return "policy";
  const path::Goods* weapon = GoodsManager::GetGoods(tech.effectId);
  const auto* kind = weapon ? ResourceLoader::ConfigSets()._configArmy.armyTypeMap.Find(weapon->armyType) : nullptr;
  return kind && kind->serviceType >= 0 && kind->serviceType < std::ssize(SERVICES) ? SERVICES[kind->serviceType] : "";
}

void ShowTechNeed(const Ref<Label>& label, const std::string& text, bool isMet) {
  label->SetText(text);
  label->SetColor(isMet ? UIManager::ColorWhite() : UIManager::ColorRed());
}

}  // namespace

bool IsUnderStudy(const GangTechTree& tree, const GangTech& tech) {
  // The id counts only while studyingTech is valid, so it is tested second.
  return tree.studyingTech.valid && tree.studyingTech.id == tech.id;
}

bool HasPrerequisites(const GangTechTree& tree, const GangTech& tech) {
  // A technology without prerequisites passes, since all_of is true for an empty range.
  return std::ranges::all_of(tech.Prerequisites(), [&](int32_t id) { return tree.studiedTechs.Contains(id); });
}

bool CanStudy(const GangTechTree& tree, const GangTech& tech, int32_t centreLevel) {
  // Having exactly the price is enough. The gold of the alliance is a float, so the whole-number
  // cost is converted for the comparison.
  return !IsUnderStudy(tree, tech) && !tree.studiedTechs.Contains(tech.id) && HasPrerequisites(tree, tech) &&
         tree.gangGold >= static_cast<float>(tech.costGold) && tree.techPoints >= tech.costTechPoints &&
         centreLevel >= tech.needBuildingLevel;
}

const path::Policy* PolicyOfEffect(int32_t policyId) {
  return ResourceLoader::ConfigSets().GetConfig<path::TPolicy>().Get(policyId, 1);
}

TexturePtr PictureOf(const GangTech& tech) {
  if (tech.IsWeapon()) return GoodsManager::GetGoodsTexture(tech.effectId);
  const path::Policy* policy = PolicyOfEffect(tech.effectId);
  // A policy missing from the table gives a null texture.
  return policy ? IconBundleManager::Get(IconBundleType::icon_policy, policy->icon.Stored()) : nullptr;
}

// Trailing zeros are dropped: 1250.5 gives "1250.5" and 1234567 stays whole. From ten million on
// the text takes an exponent.
std::string GangGoldText(float gold) { return fmt::format("{:.7g}", gold); }

COMPONENT(GangTechFacts) {
  Bind<&Self::_icon, &Self::_type, &Self::_super, &Self::_lbName, &Self::_lbTime, &Self::_lbLv, &Self::_lbPoints,
       &Self::_lbGold>(type);
}

void GangTechFacts::Show(const GangTechTree& tree, const GangTech& tech) {
  // The centre's level does not come with the tree but is read from the scene on each call.
  const int32_t centreLevel = GangSceneManager::GetBuildingLevel(LobbyGangBuild::TechCenter);
  _icon->SetTexture(PictureOf(tech));
  _type->SetSprite(SpriteOfTechKind(tech));
  _super->SetActive(tech.isSuper != 0);
  _lbName->SetText(tech.name.Get());
  _lbTime->SetText(Utility::SecondsToTimeLeftString(tech.costTime));
  ShowTechNeed(_lbLv, fmt::format("Lv.{}", tech.needBuildingLevel), centreLevel >= tech.needBuildingLevel);
  ShowTechNeed(_lbPoints, std::to_string(tech.costTechPoints), tree.techPoints >= tech.costTechPoints);
  ShowTechNeed(_lbGold, std::to_string(tech.costGold), tree.gangGold >= static_cast<float>(tech.costGold));
}

}  // namespace kx
