#include "troops/queue/PanelQueueItem.hpp"

namespace kx {

/// An order of weapons, marked while their technology is free.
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
