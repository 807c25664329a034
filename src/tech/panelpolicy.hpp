#pragma once

#include "app/kx.hpp"

namespace kx {

/// The policies that the player can use on the battlefield. So far it lists none.
class panelpolicy : public Component {
  COMPONENT_CLASS(panelpolicy);

 public:
  /// Tells whether a free policy can be taken.
  static inline auto& OnPolicyAcceptStateChange = PerWorld<Event<bool>>();

  static Ref<panelpolicy> CreatePanelPolicy();
  void ShowPanel();
  /// The role's cards may have changed.
  void InitData(bool isForced) { _isStale |= isForced; }

 private:
  bool _isStale = true;
};

}  // namespace kx
