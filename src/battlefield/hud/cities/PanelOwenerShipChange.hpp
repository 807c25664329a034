#pragma once

#include <optional>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/army.hpp"

namespace kx {

/// One of the cities that a village can belong to.
class PanelOwnerShipItem : public Component {
  COMPONENT_CLASS(PanelOwnerShipItem);

 public:
  void SetData(const ls::protocol::army::OwnerCityInfo& city);
  void SetData(const std::string& cityName, const MapObjId& id);
  /// Its highlight.
  void SetState(bool isOn) { _spBackground->SetActive(isOn); }
  const MapObjId& Id() const { return _id; }

  // For a list in which each line is switched by itself.
  bool Selected() const { return _bSelected; }
  void SetSelectedState(bool flag) { SetState(_bSelected = flag); }
  void OnItemSelected() { SetSelectedState(!_bSelected); }

 private:
  Ref<Label> _lbName, _lbLevel, _lbDistence, _lbArea;
  Ref<Object> _spBackground;
  MapObjId _id;
  bool _bSelected = false;
};

/// Attaches a village to another of the player's cities.
///
///     OpenPopup<PanelOwenerShipChange>({.panel = "panelOwnership"})->Init(village);
class PanelOwenerShipChange : public Component {
  COMPONENT_CLASS(PanelOwenerShipChange);

 public:
  void Init(const MapObjId& id);

 private:
  using VillageOwnerInfoRes = ls::protocol::army::VillageOwnerInfoRes;

  void Wake() override;
  void SetData(const VillageOwnerInfoRes::Data& village);
  void OnItemSelected(Ref<Object> line);
  bool IsChange() const { return _lastSelection && _lastSelection->Id() != _myCityId; }
  void OnSubmit();
  void OnClose();

  Ref<Grid> _grid;
  Ref<Object> _protoItem;
  Ref<Button> _commitButton;
  Ref<Label> _lbCurrOwner;

  Ref<PanelOwnerShipItem> _lastSelection;
  MapObjId _myId;                     ///< the village
  std::optional<MapObjId> _myCityId;  ///< its owner, if that is among the listed cities
};

}  // namespace kx
