#include "tech/TechAndPolicyManager.hpp"
#include "troops/queue/PanelQueueItem.hpp"

namespace kx {

/// A troop that is being formed, with the technology of its weapon.
class PanelFormTroops_QueueItem : public PanelQueueItem {
  COMPONENT_CLASS(PanelFormTroops_QueueItem);

  void SetData(const QueueItemData& data) override {
    PanelQueueItem::SetData(data);
    TechAndPolicyManager::SetTechUI(data.id, _lbTechLevel, _spTechQuality);
  }

  Ref<Label> _lbTechLevel;
  Ref<SpriteWidget> _spTechQuality;
};

COMPONENT(PanelFormTroops_QueueItem) {
  type.Extends<PanelQueueItem>();
  Bind<&Self::_lbTechLevel, &Self::_spTechQuality>(type);
}

}  // namespace kx
