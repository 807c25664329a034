#pragma once

#include "battlefield/presenters/Presenter.hpp"

namespace kx {

/// Draws an alliance's centre, with its badge on the wall.
class GangCenterPresenter : public Presenter {
  COMPONENT_CLASS(GangCenterPresenter);

 public:
  void SetTintColor(DiplomacyType type) override;
};

}  // namespace kx
