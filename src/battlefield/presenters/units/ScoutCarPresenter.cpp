/*
 * Adds cover, scanning and being found out to an animated presenter. Cover is a highlight that
 * gives way to selection, while the scan circle and the mark are child objects switched on and
 * off; a template may lack either.
 */
#include "battlefield/presenters/units/ScoutCarPresenter.hpp"

#include "engine/space/material.hpp"

namespace kx {

COMPONENT(ScoutCarPresenter) {
  type.Extends<AnimatedPresenter>();
  BindOptional<&Self::_scanCircle, &Self::_beScanedEffect>(type);
}

void ScoutCarPresenter::Wake() {
  constexpr int32_t SCAN_REGION = 350;
  AnimatedPresenter::Wake();
  SetScanRegion(SCAN_REGION);
  HideScanMarks();
}

void ScoutCarPresenter::Reset() {
  // Ends the cover while `_isSelected` still tells whether its highlight may be touched.
  LeaveCovert();
  HideScanMarks();
  AnimatedPresenter::Reset();
}

void ScoutCarPresenter::HideScanMarks() {
  EndScanning();
  if (_beScanedEffect) _beScanedEffect->SetActive(false);
}

void ScoutCarPresenter::DrawSelected(bool bSelected) {
  _isSelected = bSelected;
  AnimatedPresenter::DrawSelected(bSelected);
}

void ScoutCarPresenter::EnterCovert() {
  // Remembered even while the car is selected, when the blue highlight isn't applied.
  _isCovertState = true;
  if (!_isSelected) _colorHelper.ReplaceHightLight(Shader::TroopCovert, {0, 0.5f, 1, 1});
}

void ScoutCarPresenter::LeaveCovert() {
  // Only a car that was under cover gets its usual shader back, so a repeated call changes
  // nothing.
  if (std::exchange(_isCovertState, false) && !_isSelected) _colorHelper.ReplaceHightLight(Shader::Troop, {});
}

void ScoutCarPresenter::PlayScan() {
  // A repeated order during a scan doesn't enter the state again.
  if (CurrentState() == MapObjState::Executing2) return;
  SetCurrentState(MapObjState::Executing2);
  if (_scanCircle) _scanCircle->SetActive(true);
}

void ScoutCarPresenter::EndScanning() {
  if (_scanCircle) _scanCircle->SetActive(false);
}

void ScoutCarPresenter::SetScanRegion(int32_t size) {
  if (_scanCircle) _scanCircle->SetScale(Vec3{1, 1, 1} * static_cast<float>(size));
}

void ScoutCarPresenter::PlayBeScaned() {
  LeaveCovert();
  // Another report while the mark shows restarts the task, and with it the three seconds.
  if (_beScanedEffect) Restart(_beScaned, ProcessBeScaned());
}

Task ScoutCarPresenter::ProcessBeScaned() {
  constexpr float MARKED_SECONDS = 3;
  _beScanedEffect->SetActive(true);
  co_await Seconds(MARKED_SECONDS);
  _beScanedEffect->SetActive(false);
}

}  // namespace kx
