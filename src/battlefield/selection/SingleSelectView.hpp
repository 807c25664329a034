#pragma once

#include "app/kx.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "battlefield/command/PickInfo.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/view.hpp"

namespace kx {

class TroopSizeBar;

/// What the info bar shows of one troop or building. Its name, owner and supplies are the server's short info; its
/// strength is read from its actor again and again. What goes out of view keeps what it was last seen with; "--" stands
/// for what hasn't been seen.
class SingleSelectView : public Component {
  COMPONENT_CLASS(SingleSelectView);

 public:
  using ShortInfo = ls::protocol::view::ShortcutInfoRes::Data;

  void UpdateSingleUI(const PickInfo& pick, const ShortInfo& data);
  void RefreshFromActor();
  /// Whether the player's own troop has run out of something.
  bool LacksSupplies() const { return _lacksSupplies; }

  /// How long a supply lasts, from its hours as the server writes them.
  static std::string SupplyTimeText(std::string_view hours);
  /// "Capital", "Alliance city", or nothing.
  static std::string GetCityTypeString(int32_t armyType, const MapObjId& id);

 private:
  bool IsBuilding() const;
  void ShowTroop();
  void ShowMorale(const ls::protocol::view::PostBoy& morale);
  void ShowSupply(const Ref<Slider>& bar, const ls::protocol::view::PostBoy& supply, float WeaponInfoBean::*use);
  void ShowBuilding();
  void ShowCity();
  void ShowOwner(bool withAlliance);
  void RefreshTroop(const Actor* actor);
  void ShowMoveTime();
  void RefreshBuilding(const Actor* actor);
  void ShowStrength(int32_t now, int32_t most);

  Ref<TextureWidget> _head;
  Ref<SpriteWidget> _officerHead, _spTechQuality, _moraleFace, _moraleArrow;
  Ref<Label> _name, _lbTechLevel, _strengthText, _morale, _kills, _moveTime, _level, _leadershipCost, _owner, _city;
  Ref<Slider> _strength, _food, _ammunition, _fuel;
  Ref<TroopSizeBar> _progress;
  Ref<Object> _btnInfo, _protected, _troopInfo, _buildingInfo, _moving, _leadership, _troopResInfo, _buildingResInfo,
      _ownerInfo, _surrender;

  PickInfo _pick;
  std::optional<MapObjId> _lastSeen;  ///< whose figures stand here
  ShortInfo _data;
  bool _lacksSupplies = false;
};

}  // namespace kx
