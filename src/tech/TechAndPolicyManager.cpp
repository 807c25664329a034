#include "tech/TechAndPolicyManager.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "config/goods.hpp"
#include "config/tech.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

void TechAndPolicyManager::SetTechUI(int32_t techLevel, int32_t quality, const Ref<Label>& level,
                                     const Ref<SpriteWidget>& spQuality) {
  if (!level || !spQuality) return;
  const bool isShown = techLevel >= 1 && quality >= 1 && !GameLobbyManager::IsTeachBattle;
  level->GetObject().SetActive(isShown);
  spQuality->GetObject().SetActive(isShown);
  if (!isShown) return;
  level->SetText(std::to_string(techLevel));
  spQuality->SetSprite(Format("flag_quality_{0}", quality));
}

void TechAndPolicyManager::SetTechUI(int32_t weaponId, const Ref<Label>& level, const Ref<SpriteWidget>& spQuality) {
  const ConfigSets& tables = ResourceLoader::ConfigSets();
  const auto* tech = tables._configLobbyTechInfo.Get(weaponId);
  const auto* card = tech ? tables.GetConfig<path::TGoods>().Get(tech->itemId) : nullptr;
  const int32_t* owned = techLevels.Find(weaponId);
  SetTechUI(owned ? std::max(1, *owned) : 0, card ? card->quality : 0, level, spQuality);
}

}  // namespace kx
