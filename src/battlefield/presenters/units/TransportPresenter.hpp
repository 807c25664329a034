#pragma once

#include "battlefield/presenters/units/PlanePresenter.hpp"

namespace kx {

/// Draws an aircraft that drops supplies.
class TransportPresenter : public PlanePresenter {
  COMPONENT_CLASS(TransportPresenter);

 public:
  struct SupplyParams {
    Ref<Object> _supplyObj;  ///< a template
    float _timeRate = 2;     ///< seconds between drops
  };

  /// Until it enters another state.
  void StartSupply();

 private:
  void Frame() override;

  SupplyParams _supplying;
  double _lastDropTime = 0;
};

}  // namespace kx
