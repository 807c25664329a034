#pragma once

#include "engine/ui.hpp"
#include "events/activities/DeadlineActiveInfo.hpp"

namespace kx {

/// A task on an activity's page: its progress, its rewards and the button that claims them.
class DeadlineMissionItem : public Component {
  COMPONENT_CLASS(DeadlineMissionItem);

 public:
  void SetData(const DeadlineMissionInfo& info, const DeadlineActiveInfo& activeInfo);

 private:
  void ShowRewards();
  void OnGetClicked();

  Ref<Label> _progress, _getBtnLabel;
  Ref<Object> _itemParent, _item;     ///< the rewards, and their sample
  Ref<Object> _getObj, _yilingquObj;  ///< the button, and the mark that takes its place
  DeadlineMissionInfo _info;
};

}  // namespace kx
