#pragma once

#include "battlefield/presenters/PlanePresenter.hpp"

namespace kx {

/// Draws an aircraft that drops supplies.
class TransportPresenter : public PlanePresenter {
  COMPONENT_CLASS(TransportPresenter);

 public:
  void StartSupply() { _currentState = MapObjState::Supplying; }
};

}  // namespace kx
