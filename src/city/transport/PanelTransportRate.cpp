/*
 * Lets the player choose between a single transport and a repeating one with an interval in hours.
 * Init sets the starting choice, the toggles and step buttons change it, and OnConfirm hands the
 * result to PanelTransportAdd. Both ways out go through OnClose, which brings that window back.
 */
#include "city/transport/PanelTransportRate.hpp"

#include "app/Preference.hpp"
#include "city/transport/PanelTransportAdd.hpp"
#include "city/transport/transport_rules.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

constexpr int32_t MOST_HOURS = 72;
const Preference<int32_t> LastHours{"Transport_Hour", 1};

}  // namespace

COMPONENT(PanelTransportRate) {
  Bind<&Self::_toggleSingle, &Self::_toggleMulti, &Self::_objMultiPanel, &Self::_lbValue, &Self::_plus, &Self::_minus,
       &Self::OnSingleToggle, &Self::OnMultiToggle, &Self::OnConfirm, &Self::OnClose>(type);
}

void PanelTransportRate::Wake() {
  _plus->onStep.Add(this, &Self::OnAdd);
  _minus->onStep.Add(this, &Self::OnSub);
}

void PanelTransportRate::Init(const Ref<PanelTransportAdd>& panelTransportAdd, int32_t val) {
  _panelTransportAdd = panelTransportAdd;
  // Only the sign of the choice comes from val: with 5 passed in and 12 stored, the panel opens on
  // 12.
  SetValue(LastHours);
  (val < 1 ? _toggleSingle : _toggleMulti)->Set(true);
  SetBelong(val < 1 ? TransRateType::Single : TransRateType::Multi);
}

void PanelTransportRate::SetValue(int32_t hours) {
  // Each step is stored at once, confirmed or not. A stored 100 would come back as 72.
  LastHours = _value = std::clamp(hours, 1, MOST_HOURS);
  _lbValue->SetText(std::to_string(_value));
  _plus->Allow(_value < MOST_HOURS);
  _minus->Allow(_value > 1);
}

void PanelTransportRate::SetBelong(TransRateType rateType) {
  _rateType = rateType;
  _objMultiPanel->SetActive(rateType == TransRateType::Multi);
}

void PanelTransportRate::OnSingleToggle() {
  // The toggle that goes off is ignored, so only the one now on sets the type.
  if (_toggleSingle->IsOn()) SetBelong(TransRateType::Single);
}

void PanelTransportRate::OnMultiToggle() {
  if (_toggleMulti->IsOn()) SetBelong(TransRateType::Multi);
}

void PanelTransportRate::OnConfirm() {
  if (_panelTransportAdd)
    _panelTransportAdd->OnSelectRateCallBack(_rateType == TransRateType::Multi ? _value : SINGLE_TRANSPORT);
  OnClose();
}

void PanelTransportRate::OnClose() {
  if (_panelTransportAdd) UIManager::RestorePopupPanel(&_panelTransportAdd->GetObject());
  ClosePopup(this);
}

}  // namespace kx
