#pragma once

#include <string>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

/// An entry of a building's queue.
struct QueueItemData {
  int32_t id = 0;  ///< of the weapon or the goods
  std::string name;
  std::string iconName;
  int32_t num = 0;
  float costTime = 0;  ///< seconds; only that of the first entry counts
  int32_t index = 0;   ///< its place; set by `PanelQueue::SetData`

  int32_t armyLevel = 0, officerId = 0;  ///< of a troop that is filled up or trained
  bool isFree = false;                   ///< a weapon whose technology is free for a time
  IconBundleType iconKind = IconBundleType::icon_weapon;
};

/// A row of a `PanelQueue`: the piece `QueueRow`.
class PanelQueueItem : public Component {
  COMPONENT_CLASS(PanelQueueItem);

 public:
  /// Shows an entry that hasn't begun yet; `RefreshProgress` follows for the first one.
  virtual void SetData(const QueueItemData& data);
  void RefreshProgress(float leftTime, float progress);

 private:
  void OnClick();
  void OnCacheBtnClick();

  Ref<Label> _nameLabel, _leftTimeLabel, _produceNum;
  Ref<TextureWidget> _icon;
  Ref<Slider> _progressBar;
  int32_t _index = 0;
};

}  // namespace kx
