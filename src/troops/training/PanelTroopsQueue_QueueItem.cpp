#include "officer/PanelPart_Officer.hpp"
#include "troops/TroopRow.hpp"
#include "troops/queue/PanelQueueItem.hpp"

namespace kx {

/// A troop that is being filled up or trained, with its level and its officer.
class PanelTroopsQueue_QueueItem : public PanelQueueItem {
  COMPONENT_CLASS(PanelTroopsQueue_QueueItem);

  void SetData(const QueueItemData& data) override {
    PanelQueueItem::SetData(data);
    ShowTroopLevel(*_levelSprite, data.armyLevel);
    _officerPart->GetObject().SetActive(data.officerId > 0);
    _officerPart->SetData(data.officerId);
  }

  Ref<SpriteWidget> _levelSprite;
  Ref<PanelPart_Officer> _officerPart;
};

COMPONENT(PanelTroopsQueue_QueueItem) {
  type.Extends<PanelQueueItem>();
  Bind<&Self::_levelSprite, &Self::_officerPart>(type);
}

}  // namespace kx
