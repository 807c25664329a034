#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "officer/PanelPart_Officer.hpp"
#include "protocol/ls/army/supplyArmy.hpp"

namespace kx {

using ls::protocol::army::supplyArmy::SupplyBean;

/// The player's means, and the highest level to which the base trains.
struct TrainingMeans {
  int32_t money = 0, people = 0;
  int32_t maxLevel = 1;
};

/// A troop that can be filled up, with the price. If it can't be, the row is disabled and says why.
class PanelTroopsQueue_StockItem : public Component {
  COMPONENT_CLASS(PanelTroopsQueue_StockItem);

 public:
  virtual void SetData(const SupplyBean& data, const TrainingMeans& means);

 protected:
  /// The key of the reason why it can't enter the queue; empty when it can.
  virtual std::string_view Validate(const SupplyBean& data, const TrainingMeans& means) const;

 private:
  Ref<Label> _nameLabel, _numLb, _timeLabel, _moneyLabel, _peopleLabel, _equipLabel, _warnLabel, _unitsValueLabel;
  Ref<SpriteWidget> _levelSprite;
  Ref<TextureWidget> _troopIcon;
  Ref<PanelPart_Officer> _officerPart;
};

}  // namespace kx
