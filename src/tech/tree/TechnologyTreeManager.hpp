#pragma once

#include "app/kx.hpp"
#include "base/delegate.hpp"

namespace kx {

/// Tells that the lobby has sent the role's technologies.
class TechnologyTreeManager : public SceneSingleton<TechnologyTreeManager> {
  COMPONENT_CLASS(TechnologyTreeManager);

 public:
  Event<bool> onTechPointState;  ///< whether new technology points wait; with the tree seen, none do

 private:
  void Start() override;
  template <class Reply>
  void OnGangTechTreeRep(const Reply&) {
    onTechPointState(false);
  }
};

}  // namespace kx
