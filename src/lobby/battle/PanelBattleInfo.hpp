#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

namespace path {
struct BuildingCost;
struct Goods;
}  // namespace path

/// What a battle is about: the map, how it is won, and the weapons that can be made in it.
class PanelBattleInfo : public Component {
  COMPONENT_CLASS(PanelBattleInfo);

 public:
  void Init(int32_t battleId);

  /// The level from which on the battle's arsenal, or else its alliance arsenal, makes a weapon; null when none does.
  static const path::BuildingCost* GetTechLevel(int32_t battleId, int32_t weapon);

  /// Shows what the battle may bring: the entries of these reward pools, "pool|pool", that players may know of.
  /// Whoever knows the pools calls it; without them there is no such list.
  void UpdateAwardList(const std::string& drop);
  void UpdateAwardListById(const std::vector<const path::Goods*>& goods, const std::vector<int32_t>& counts);

 private:
  static constexpr int32_t MAX_ARSENAL_LEVEL = 20;
  static constexpr int32_t MAX_GANG_ARSENAL_LEVEL = 5;

  void OnCloseClick();

  Ref<Label> _lbTitle, _lbCondition, _lbPlayerNum, _lbDes;
  Ref<TextureWidget> _spBattleIcon;
  Ref<Object> _item;
  Ref<Object> _awards, _gridAward, _itemAward;
};

}  // namespace kx
