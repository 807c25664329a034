#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/globallist.hpp"

namespace kx {

/// A place in a centre's waiting queue.
class AffarisBuildWaitItem : public Component {
  COMPONENT_CLASS(AffarisBuildWaitItem);

 public:
  enum class UIType {
    Free,
    Common,   ///< it holds an order
    OverTime  ///< it is empty, and the time that was paid for has run out
  };

  /// `order` is read only for `Common`.
  void SetData(UIType uitype, const protocol::common::MapObjId& centre, int32_t index,
               const ls::protocol::globallist::WaitQueueBean& order);

 private:
  void OnDeletClicked();

  Ref<Object> _deleteObj, _overTime, _lockObj;
  Ref<Label> _nameLabel, _stateLabel;
  Ref<TextureWidget> _iconTex;
  ls::protocol::globallist::BuildDelQueueReq::Data _deletion;
};

}  // namespace kx
