#include "troops/queue/PanelQueueItem.hpp"

namespace kx {

/// Weapons that are being made, marked while their technology is free.
class PanelManufacture_QueueItem : public PanelQueueItem {
  COMPONENT_CLASS(PanelManufacture_QueueItem);

  void SetData(const QueueItemData& data) override {
    PanelQueueItem::SetData(data);
    _freeObj->SetActive(data.isFree);
  }

  Ref<Object> _freeObj;
};

COMPONENT(PanelManufacture_QueueItem) {
  type.Extends<PanelQueueItem>();
  Bind<&Self::_freeObj>(type);
}

}  // namespace kx
