/*
 * Fills a popup with one battlefield's texts, picture and weapons, all read from the config
 * tables. Init does this in one pass: it joins the three produce lists into rows and asks
 * GetTechLevel for each row which arsenal level unlocks the weapon. The awards are a separate path
 * that Init doesn't take: UpdateAwardList turns a text of pools into goods and counts, and
 * UpdateAwardListById draws them.
 */
#include "lobby/battle/PanelBattleInfo.hpp"

#include "base/format.hpp"
#include "base/text.hpp"
#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "config/production.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/goods/PanelPart_Good.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelBattleInfo) {
  Bind<&Self::_lbTitle, &Self::_lbCondition, &Self::_lbPlayerNum, &Self::_lbDes, &Self::_spBattleIcon, &Self::_item,
       &Self::_awards, &Self::_gridAward, &Self::_itemAward, &Self::OnCloseClick>(type);
}

void PanelBattleInfo::Init(int32_t battleId) {
  const auto* battlefield = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(battleId);
  // An unknown battle id leaves the popup's widgets as they were.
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
      // Ids without a weapon in the config are skipped, and the rest keep the order army, air,
      // navy.
      if (const auto* weapon = ResourceLoader::ConfigSets()._configGameUnit.weapons.Find(id)) weapons.push_back(weapon);
    }
  }
  FillRows(_item->Parent(), _item, weapons, [&](const Ref<Object>& row, const auto* weapon) {
    row->FindDeep("icon")->Get<TextureWidget>()->SetTexture(
        IconBundleManager::Get(IconBundleType::icon_weapon, weapon->artPrefix.Stored() + "_b"));
    row->FindDeep("name")->Get<Label>()->SetText(weapon->name);
    const auto* level = GetTechLevel(battleId, weapon->id);
    row->FindDeep("tech")->Get<Label>()->SetText(level ? level->description.Get() : "");
    row->FindDeep("flag")->SetActive(weapon->flag == 1);
  });
}

const path::BuildingCost* PanelBattleInfo::GetTechLevel(int32_t battleId, int32_t weapon) {
  const ConfigSets& tables = ResourceLoader::ConfigSets();
  // The costs of buildings name a weapon by its goods, whose id is 1000 or 1001 higher.
  const std::string key = std::to_string(weapon + (tables.GetConfig<path::TGoods>().Get(weapon + 1000) ? 1000 : 1001));
  // Levels are tried upward from 1, so the first row whose unlock text holds the key is the lowest
  // one. Weapon 5 is searched as "1005" if goods 1005 exist, else as "1006". Levels without a row
  // are passed over.
  for (const auto& [building, levels] :
       {std::pair{Kind::ARSENAL, MAX_ARSENAL_LEVEL}, {Kind::ALLIANCE_ARSENAL, MAX_GANG_ARSENAL_LEVEL}}) {
    for (int32_t level = 1; level <= levels; ++level) {
      const auto* row = tables._configBuildingCost.Get(battleId, building, level);
      if (row && row->unLock.Stored().find(key) != std::string::npos) return row;
    }
  }
  return nullptr;
}

void PanelBattleInfo::UpdateAwardList(const std::string& drop) {
  constexpr int32_t SHOWN = 1;
  std::vector<const path::Goods*> goods;
  std::vector<int32_t> counts;
  for (const std::string& pool : SplitFilled(drop, "|")) {
    // Only the number before the first comma picks the pool: "12,3|15" reads pools 12 and 15.
    const auto id = TryParse<int32_t>(Split(pool, ",").front());
    // The key holds more than the pool's id, so the whole map is walked, and one pool may add
    // several awards.
    for (const auto& [key, entry] : ResourceLoader::ConfigSets()._configLobbyRandom.randomMap) {
      if (key.id != id || entry.display != SHOWN) continue;
      const auto reward = ParseNumbers(entry.reward.Get(), ",");
      // A reward is a goods id and a count: "1005,3" gives goods 1005 with count 3. Other lengths
      // and unknown goods are left out.
      const path::Goods* found = reward.size() == 2 ? GoodsManager::GetGoods(reward[0]) : nullptr;
      if (!found) continue;
      // Both lists grow together, since UpdateAwardListById pairs them by position.
      goods.push_back(found);
      counts.push_back(reward[1]);
    }
  }
  UpdateAwardListById(goods, counts);
}

void PanelBattleInfo::UpdateAwardListById(const std::vector<const path::Goods*>& goods,
                                          const std::vector<int32_t>& counts) {
  _awards->SetActive(!goods.empty());
  // Steps on once per row, so the counts must be in the order of the goods and at least as many.
  auto count = counts.begin();
  FillRows<PanelPart_Good>(_gridAward, _itemAward, goods, [&](PanelPart_Good& slot, const path::Goods* award) {
    slot.SetData(*award, *count++, true);
  });
}

void PanelBattleInfo::OnCloseClick() { ClosePopup(this); }

}  // namespace kx
