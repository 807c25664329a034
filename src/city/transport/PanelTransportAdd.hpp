#pragma once

#include <optional>

#include "app/Callback.hpp"
#include "battlefield/hud/cities/PanelPlayerCityList.hpp"
#include "city/transport/ITransportAddHelper.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

enum class EnterUIType { Transport, InternalAffaris };

/// Opens a transport line: from where to where, how often, and with which goods.
///
///     PanelTransportAdd::Open(PanelPlayerCityList::DONATION, EnterUIType::InternalAffaris, office, city, onClose);
class PanelTransportAdd : public Component, ITransportAddHelper {
  COMPONENT_CLASS(PanelTransportAdd);

 public:
  using City = ls::protocol::army::PlayerCityListItem;
  using CityId = PanelPlayerCityList::CityId;

  /// `transType` is one of the kinds in `PanelPlayerCityList`, and `srcId` the trade office.
  static Ref<PanelTransportAdd> Open(int32_t transType, EnterUIType enterType, const MapObjId& srcId,
                                     const CityId& distId, Callback<> onCloseAction);

  void OnSelectSrcCityCallBack(const City& city);
  void OnSelectDistCityCallBack(const City& city);
  void OnSelectRateCallBack(int32_t hours);

 private:
  using Side = PanelPlayerCityList::SelectSide;
  using CityLists = ls::protocol::army::PlayerCityListRes::Data;
  using LineInfo = ls::protocol::army::TransportGetLineInfoRes::Data;
  using Offer = ls::protocol::army::TransportGoodsInfo;

  void Wake() override;
  void Init(int32_t transType, EnterUIType enterType, const MapObjId& srcId, const CityId& distId,
            Callback<> onCloseAction);
  bool IsOfGang() const;

  // The two ends, and what the server says of the way.
  void OnCityLists(const CityLists& lists);
  List<City> GetItemListByType(Side side) const;
  void ShowCityName(Side side);
  void OnSelectSrcCity();
  void OnSelectDistCity();
  void OnSelectRate();
  void OfferAnew();
  void SendGetLineInfoReq(bool showGoods, const CityId& dist);
  void OnLineInfo(const LineInfo& line);
  void ShowFreeLines(const LineInfo& line);

  // The load.
  void SetOffers(const List<Offer>& offers);
  void ShowGoods();
  void ShowAdded();
  void OnTabClick(int) { ShowGoods(); }
  int32_t Left(const Offer& offer) const;
  double AddedWeight() const;
  void ShowWeight();
  void AddSelectWeight(size_t index, double weight) override;
  int32_t GetSelectMaxValue(double factor, size_t index) const override;
  bool ValidateWeight(double weight) const override;
  void AddItem(size_t index, int32_t num) override;
  void OnDelete(int32_t goodsId);

  /// The key of the text that says what is missing; null when the line can be opened.
  const char* FindGap() const;
  void OnConfirm();
  void ReportLoad() const;
  void OnClose();

  Ref<Label> _lbStartCity, _lbDistCity, _lbtransType, _lbMoney, _lbTransTeams, _lbDistenceVal, _lbWeightVal, _lbCost;
  Ref<Slider> _weightBar;
  Ref<TabStrip> _tabs;
  Ref<Grid> _supplyGrid, _selectedGrid;
  Ref<Object> _protoObjGoods, _protoObjSelected, _noGoods, _nothingAdded, _objRate;

  int32_t _transType = 0;
  EnterUIType _curEnterUIType = EnterUIType::Transport;
  MapObjId _selectId;  ///< the trade office
  Callback<> _onCloseAction;

  CityLists _cities;
  CityId _srcCityId, _distCityId;
  int32_t _rate = 0;
  double _fWeightMax = 0;
  List<Offer> _goodsList, _chooseGoodsList;    ///< all that the source has, and what the tab shows of it
  std::vector<double> _goodsSelectWeightList;  ///< for each of the latter
  OrderedMap<int32_t, int32_t> _goodsMapAdded;
};

}  // namespace kx
