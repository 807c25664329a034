#pragma once

#include "city/affairs/PanelPart_Outputs.hpp"
#include "net/protocol.hpp"

namespace kx {

class PanelActorDetail_Tooltips;

/// The page of home affairs with the country as a whole: what it holds and may hold, and where its money comes from.
class PanelInternalAffarisCountry : public Component {
  COMPONENT_CLASS(PanelInternalAffarisCountry);

 public:
  /// `onCloseAction` closes the window.
  void SendNationalInfoReq(Callback<> onCloseAction);

 private:
  using NationalInfoRes = ls::protocol::globallist::NationalInfoRes;

  void Wake() override;
  void OnNationalInfoRes(const NationalInfoRes::Data& reply);
  void OnSynCityList(const SharedRecord&);
  void ShowPlayer();
  void ShowFormations();
  void OnIconPress(bool isDown);
  void OnFAQClick();
  void OnBtnTroopLimit();
  void OnBtnBuildingLimit();

  Ref<Label> _lbCityNum, _lbDistrictNum, _lbLeaderNum, _lbGangCityNum, _lbTroopsNum, _lbCurFormation, _lbNextFormation,
      _lbCurMoney, _lbAllProduction;
  Ref<PanelPart_Outputs> _outputs;
  Ref<Object> _moneyIcon;
  Ref<PanelActorDetail_Tooltips> _tip;
  Callback<> _onCloseAction;
};

}  // namespace kx
