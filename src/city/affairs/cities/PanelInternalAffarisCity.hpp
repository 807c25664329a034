#pragma once

#include <optional>
#include <vector>

#include "city/affairs/PanelInternalAffaris.hpp"
#include "city/affairs/PanelRoleDetailItem.hpp"
#include "city/affairs/cities/gang_log.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// The page of home affairs with the cities of the player and of his alliance: their stocks, and what can be done with
/// a city as a whole (city_actions.cpp).
class PanelInternalAffarisCity : public Component {
  COMPONENT_CLASS(PanelInternalAffarisCity);

 public:
  /// `info` may name the city to begin with; `onCloseAction` closes the window.
  void Show(const PanelInternalAffaris::AutoSaveInfo* info, Callback<> onCloseAction);
  PanelInternalAffaris::AutoSaveInfo GetAutoSaveInfo() const;

 private:
  using CityAndResRep = ls::protocol::globallist::CityAndResRep;
  using CityBean = ls::protocol::globallist::CityBean;

  void Wake() override;
  void Frame() override { ShowCapitalMove(); }
  void SendCityAndResReq();
  void OnCitiesChanged(const SharedRecord&);
  void OnCityAndResRep(const CityAndResRep::Data& reply);
  void OnFillData(const Ref<Object>& item, const CityBean& city) const;
  void OnCityClick(Ref<Object> item);
  void OnJumpToTargetPos(Ref<Object> button);

  void Select(const CityBean& city);
  void ShowOwnStocks(const CityBean& city);
  void ShowGangStocks(const CityBean& city);
  void ShowCapitalMove();

  void SetCapital();
  void BuyProtect();
  void CityChangeName();
  void TransportResource();
  void DonateResource();
  void ConvertResource();
  void AllotResource();
  /// Calls `open` once the server has agreed that this trade office can be used. `missing` is the key of a text.
  void SendCityAndResCheckReq(const MapObjId& office, const char* missing, Callback<> open);

  Ref<PanelScrollView> _go_scrollview, _gangLogList;
  Ref<Object> _left, _right, _black, _myCity, _gangCity, _gangLog, _noGangLog, _setCapitalCost;
  Ref<Label> _lbCityName, _lbCityCoordinate, _lbCrystalNum, _lbSetCapital, _lbSetCapitalTime;
  Ref<TextureWidget> _cityPicture;
  Ref<Button> _buyProtect, _setCapital, _changeName;
  std::vector<Ref<PanelRoleDetailItem>> _items;  ///< the four resources

  CityAndResRep::Data _data;
  ShownList<CityBean> _cityinfoList;
  ShownList<GangLogShow> _gangLogInfoList;
  std::optional<CityBean> _selectCityInfo;
  std::string _curCityName;
  Callback<> _onCloseAction;
};

}  // namespace kx
