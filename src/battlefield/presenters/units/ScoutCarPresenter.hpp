#pragma once

#include "battlefield/presenters/AnimatedPresenter.hpp"

namespace kx {

/// Draws a scout car, which turns nothing to fire, and can hide, scan and be found out.
class ScoutCarPresenter : public AnimatedPresenter {
  COMPONENT_CLASS(ScoutCarPresenter);

 public:
  void Reset() override;
  void DrawSelected(bool bSelected) override;

  /// It is getting under cover.
  void PlayCovert() { SetCurrentState(MapObjState::Executing); }
  /// A blue ghost, unless it is selected.
  void EnterCovert();
  void LeaveCovert();

  /// The circle shows until `EndScanning`, whatever the car does meanwhile.
  void PlayScan();
  void EndScanning();
  void SetScanRegion(int32_t size);
  /// It loses its cover, and is marked for a moment.
  void PlayBeScaned();

 private:
  void Wake() override;
  void HideScanMarks();
  Task ProcessBeScaned();

  Ref<Object> _scanCircle, _beScanedEffect;  ///< either may be none

  bool _isCovertState = false, _isSelected = false;
  Task _beScaned;
};

}  // namespace kx
