#include "lobby/battle/PanelBattleInfo.hpp"

#include "base/format.hpp"
#include "base/text.hpp"
#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "config/production.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelBattleInfo) {
  Bind<&Self::_lbTitle, &Self::_lbCondition, &Self::_lbPlayerNum, &Self::_lbDes, &Self::_spBattleIcon, &Self::_item,
       &Self::OnCloseClick>(type);
}

void PanelBattleInfo::Init(int32_t battleId) {
  const auto* battlefield = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(battleId);
  if (!battlefield) return;
  _lbTitle->SetText(battlefield->name);
  _lbPlayerNum->SetText(Format(Localization::Get("BATTLE_INFO_PLAYER_NUM"), battlefield->playerLimit));
  _lbCondition->SetText(battlefield->winDescription);
  _lbDes->SetText(battlefield->description);
  _spBattleIcon->SetTexture(IconBundleManager::Get(IconBundleType::icon_campaign, battlefield->icon.Stored()));

  std::vector<const resouce::tech::WeaponInfoBean*> weapons;
  for (const auto* list :
       {&battlefield->armyProduceList, &battlefield->airProduceList, &battlefield->navyProduceList}) {
    for (const int32_t id : *list) {
      if (const auto* weapon = ResourceLoader::ConfigSets()._configGameUnit.weapons.Find(id)) weapons.push_back(weapon);
    }
  }
  FillRows(_item->Parent(), _item, weapons, [&](const Ref<Object>& row, const auto* weapon) {
    row->FindDeep("icon")->Get<TextureWidget>()->SetTexture(
        IconBundleManager::Get(IconBundleType::icon_weapon, weapon->artPrefix.Stored() + "_b"));
    row->FindDeep("name")->Get<Label>()->SetText(weapon->name);
    row->FindDeep("tech")->Get<Label>()->SetText(GetTechLevel(battleId, weapon->id));
    row->FindDeep("flag")->SetActive(weapon->flag == 1);
  });
}

std::string PanelBattleInfo::GetTechLevel(int32_t battleId, int32_t weapon) {
  struct Arsenal {
    int32_t building;
    const char* text;
  };
  for (const auto& [building, text] : {Arsenal{2007, "BATTLE_INFO_ARSENAL"}, {2024, "BATTLE_INFO_GANG_ARSENAL"}}) {
    const auto& levels = ResourceLoader::ConfigSets()._configBuildingCost;
    for (int32_t level = 1; const auto* row = levels.Get(battleId, building, level); ++level) {
      const auto unlocked = ParseNumbers(row->unLock.Stored(), ",");
      if (std::ranges::find(unlocked, weapon) != unlocked.end()) return Format(Localization::Get(text), level);
    }
  }
  return "";
}

void PanelBattleInfo::OnCloseClick() { ClosePopup(this); }

}  // namespace kx
