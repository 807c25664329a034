/*
 * Runs the window that sets up a transport line: the player picks two ends and a rate, loads goods
 * up to a weight limit and sends the order. Init asks for the cities; their reply settles one end,
 * and once a source is known the line info brings the distance, the limit and the offers. The open
 * tab shows a filtered copy of the offers, while the load is kept by goods id, and what is left is
 * worked out from both. Rows call back by index, so the shown offers and the selected weights must
 * keep the order of the rows.
 */
#include "city/transport/PanelTransportAdd.hpp"

#include "analytics/Monitor.hpp"
#include "base/format.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/transport/PanelTransportAddGoodsItem.hpp"
#include "city/transport/PanelTransportGoodSelected.hpp"
#include "city/transport/PanelTransportList.hpp"
#include "city/transport/PanelTransportRate.hpp"
#include "city/transport/transport_rules.hpp"
#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "store/vip/VipBonus.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {
namespace {

using namespace ls::protocol::army;
using Picker = PanelPlayerCityList;

constexpr int32_t TRANSPORT_COST = 100;
constexpr int32_t CITY_LACKS_GOODS = 957;  ///< the server's result: some of what was offered has gone meanwhile
constexpr int32_t SUPPLIES = 1, RESOURCES = 2, ARMS = 3;
// Indexed by the tab, whose order differs from that of the types: tab 0 shows type 2, tab 1 type
// 1, tab 2 type 3.
constexpr int32_t GOODS_TYPE_OF_TAB[] = {RESOURCES, SUPPLIES, ARMS};
/// Load factors are floats, so a load that fits exactly may come out a hair over the limit.
constexpr double WEIGHT_SLACK = 0.001;

}  // namespace

COMPONENT(PanelTransportAdd) {
  Bind<&Self::_lbStartCity, &Self::_lbDistCity, &Self::_lbtransType, &Self::_lbMoney, &Self::_lbTransTeams,
       &Self::_lbDistenceVal, &Self::_lbWeightVal, &Self::_lbCost, &Self::_weightBar, &Self::_tabs, &Self::_supplyGrid,
       &Self::_selectedGrid, &Self::_protoObjGoods, &Self::_protoObjSelected, &Self::_noGoods, &Self::_nothingAdded,
       &Self::_objRate, &Self::OnSelectSrcCity, &Self::OnSelectDistCity, &Self::OnSelectRate, &Self::OnConfirm,
       &Self::OnClose>(type);
}

Ref<PanelTransportAdd> PanelTransportAdd::Open(int32_t transType, EnterUIType enterType, const MapObjId& srcId,
                                               const CityId& distId, Callback<> onCloseAction) {
  const auto panel = OpenPopup<PanelTransportAdd>({.panel = "panelTransportLineAdd"});
  panel->Init(transType, enterType, srcId, distId, std::move(onCloseAction));
  return panel;
}

void PanelTransportAdd::Wake() {
  // The request for line info has no handler of its own. Replies arrive here, late ones too, so
  // OnLineInfo has to sort them by their cities.
  SocketWorker::AddProtListener<TransportGetLineInfoRes>(this, &Self::OnLineInfo);
  _tabs->onSelect.Add(this, &Self::OnTabClick);
}

void PanelTransportAdd::Init(int32_t transType, EnterUIType enterType, const MapObjId& srcId, const CityId& distId,
                             Callback<> onCloseAction) {
  _transType = transType;
  _curEnterUIType = enterType;
  _selectId = srcId;
  _distCityId = distId;
  _onCloseAction = std::move(onCloseAction);

  const bool isOwn = transType == Picker::OWN_LINE, isDonation = transType == Picker::DONATION;
  const bool isAllotment = transType == Picker::ALLOTMENT;
  _objRate->SetActive(!isDonation && !isAllotment);
  _lbCost->SetText(std::to_string(IsOfGang() ? 0 : TRANSPORT_COST));
  _lbDistenceVal->SetText("--");
  OnSelectRateCallBack(SINGLE_TRANSPORT);
  // The flags ask for the lists that GetItemListByType reads for this kind of line. A donation,
  // for one, needs the player's cities as sources and the gang's as destinations.
  Request<PlayerCityListReq, PlayerCityListRes>(this,
                                                {.isMyCity = isOwn || isDonation,
                                                 .isGangCity = isDonation || IsOfGang(),
                                                 .isAllCity = isAllotment,
                                                 .isAllies = isOwn,
                                                 .tradeId = srcId},
                                                {.isRepeated = true})
      .Then(&Self::OnCityLists);
}

// Both kinds load from the gang's cities. A donation only goes to one, so it doesn't count here.
bool PanelTransportAdd::IsOfGang() const { return _transType == Picker::ALLOTMENT || _transType == Picker::GANG_LINE; }

// The two ends, and what the server says of the way.

void PanelTransportAdd::OnCityLists(const CityLists& lists) {
  _cities = lists;
  const PlayerInfo& player = PlayerManager::Instance()->MainPlayer();
  // The owner tells which end the city in the reply is: that of the player or his gang is the
  // source, any other the destination.
  const bool isSource = lists.cityId.owner == player._id || lists.cityId.owner == player._ganId;
  (isSource ? _srcCityId : _distCityId) = lists.cityId;
  ShowCityName(Side::Src);
  ShowCityName(Side::Dist);
  // With only a destination known there is nothing to ask yet, as the request dereferences the
  // source.
  if (isSource) SendGetLineInfoReq(true, _distCityId);
}

List<PanelTransportAdd::City> PanelTransportAdd::GetItemListByType(Side side) const {
  const bool isSource = side == Side::Src;
  List<City> cities;
  if (_transType == Picker::OWN_LINE) cities = _cities.myCities;
  if (_transType == Picker::DONATION) cities = isSource ? _cities.myCities : _cities.gangCities;
  if (_transType == Picker::ALLOTMENT) cities = isSource ? _cities.gangCities : _cities.allCities;
  if (_transType == Picker::GANG_LINE) cities = _cities.gangCities;

  const PlayerInfo& player = PlayerManager::Instance()->MainPlayer();
  cities = SortCityList(cities, {player._id, player._capitalId});
  // Sources need `isTrade`, except on gang lines; destinations are not filtered by it.
  if (isSource && _transType != Picker::GANG_LINE) cities.RemoveIf([](const City& city) { return !city.isTrade; });
  return cities;
}

// An end that is not chosen, or not in its list, matches no city and leaves its label as it was.
void PanelTransportAdd::ShowCityName(Side side) {
  const bool isSource = side == Side::Src;
  for (const City& city : GetItemListByType(side)) {
    if (city.cityId == (isSource ? _srcCityId : _distCityId))
      (isSource ? _lbStartCity : _lbDistCity)->SetText(NameToShow(city.name));
  }
}

void PanelTransportAdd::OnSelectSrcCity() {
  OpenPopup<Picker>()->Init(GetItemListByType(Side::Src), {}, _srcCityId, {}, this, Side::Src, _distCityId, _transType);
  UIManager::CollapsPopupPanel(&GetObject());
}

void PanelTransportAdd::OnSelectDistCity() {
  // Allied cities are passed apart from the list, so they are offered as destinations but not as
  // sources.
  OpenPopup<Picker>()->Init(GetItemListByType(Side::Dist), _cities.alliesCities, {}, _distCityId, this, Side::Dist,
                            _srcCityId, _transType);
  UIManager::CollapsPopupPanel(&GetObject());
}

void PanelTransportAdd::OnSelectRate() {
  OpenPopup<PanelTransportRate>()->Init(this, _rate);
  UIManager::CollapsPopupPanel(&GetObject());
}

void PanelTransportAdd::OnSelectSrcCityCallBack(const City& city) {
  // Picking the same source again must not cost the player his load, which OfferAnew drops.
  if (city.cityId == _srcCityId) return;
  _srcCityId = city.cityId;
  _lbStartCity->SetText(NameToShow(city.name));
  OfferAnew();
}

/// The reply for a city that has nothing would leave what was offered before. It comes late, and keeps the tab that the
/// player may have chosen by then.
void PanelTransportAdd::OfferAnew() {
  _tabs->Select(0);
  // This also clears what was added and selected, so that nothing of the former city gets into the
  // order.
  SetOffers({});
  SendGetLineInfoReq(true, _distCityId);
}

void PanelTransportAdd::OnSelectDistCityCallBack(const City& city) {
  // The request below dereferences the source, so a destination is taken only once there is one.
  if (city.cityId == _distCityId || !_srcCityId) return;
  _distCityId = city.cityId;
  _lbDistCity->SetText(NameToShow(city.name));
  // Asks for no goods: they depend on the source, and the load stays as it is.
  SendGetLineInfoReq(false, _distCityId);
}

void PanelTransportAdd::OnSelectRateCallBack(int32_t hours) {
  _rate = hours;
  _lbtransType->SetText(TransportRateText(hours));
}

void PanelTransportAdd::SendGetLineInfoReq(bool showGoods, const CityId& dist) {
  _lbDistenceVal->SetText("--");
  Request<TransportGetLineInfoReq, TransportGetLineInfoRes>(
      this, {*_srcCityId, dist.value_or(MapObjId()), dist.has_value(), showGoods},
      {.isMasked = false, .isRepeated = true});
}

// Values below their least count as not told: money of 0 is shown, while -1 leaves the label
// alone. An empty city id in the reply passes as a match.
void PanelTransportAdd::OnLineInfo(const LineInfo& line) {
  if (line.srcCityId != MapObjId() && line.srcCityId != _srcCityId) return;  // the player has chosen another since
  if (line.money >= 0) _lbMoney->SetText(UIManager::ChangeNumToFormatText(line.money));
  // A reply about a former destination still has valid news of the source; only its distance is
  // held back.
  const bool isOfOtherWay = line.destCityId != MapObjId() && line.destCityId != _distCityId;
  if (line.distence >= 0 && !isOfOtherWay) _lbDistenceVal->SetText(UtilityTools::TimeParseToHmOrMs(line.distence));
  if (line.totalTransLineCount >= 1) ShowFreeLines(line);
  _fWeightMax = line.weightMax;
  // An empty list keeps offers and load, as after a change of destination. A filled one starts the
  // load over.
  if (!line.goodsList.IsEmpty()) SetOffers(line.goodsList);
  ShowWeight();
}

// With 2 of 5 lines in use the label reads 3/5. The VIP bonus colours the total, though not on
// lines of the gang.
void PanelTransportAdd::ShowFreeLines(const LineInfo& line) {
  const bool hasBonus = VipPrivileges().transPlusNum >= 1 && !IsOfGang();
  _lbTransTeams->SetText(Format(hasBonus ? "{0}/[66CC00]{1}[-]" : "{0}/{1}",
                                line.totalTransLineCount - line.currTransLineCount, line.totalTransLineCount));
}

// The load.

void PanelTransportAdd::SetOffers(const List<Offer>& offers) {
  _goodsList = offers.Copy();
  // Later code dereferences GetGoods without a check, so goods it doesn't know have to go here.
  _goodsList.RemoveIf([](const Offer& offer) { return !GoodsManager::GetGoods(offer.goodsId); });
  _goodsMapAdded = {};
  // Has to be empty before ShowGoods, which would otherwise carry the old selections over.
  _goodsSelectWeightList.clear();
  ShowGoods();
}

/// Rows that move keep what they have selected, and the second click on "Add" doesn't add that, too.
void PanelTransportAdd::ShowGoods() {
  // Indexes change with the filter, so the weights are held by goods id meanwhile. This has to
  // happen before the shown list is replaced.
  std::map<int32_t, double> selected;
  for (size_t i = 0; i < _goodsSelectWeightList.size(); ++i)
    selected[_chooseGoodsList[i].goodsId] = _goodsSelectWeightList[i];

  const int32_t goodsType = GOODS_TYPE_OF_TAB[std::max(0, _tabs->Selected())];
  _chooseGoodsList = _goodsList.Copy();
  _chooseGoodsList.RemoveIf([&](const Offer& offer) { return offer.goodsType != goodsType || Left(offer) < 1; });
  // Needs its full length before the rows are filled: SetData reports a weight for its row, and
  // `at` throws beyond the end.
  _goodsSelectWeightList.assign(_chooseGoodsList.Size(), 0);

  FillRows<PanelTransportAddGoodsItem>(_supplyGrid, _protoObjGoods, _chooseGoodsList,
                                       [&](PanelTransportAddGoodsItem& row, const Offer& offer) {
                                         row.SetData(*GoodsManager::GetGoods(offer.goodsId), Left(offer), *this);
                                         // Goods that were not shown before come out of the map as
                                         // 0, which Select ignores.
                                         row.Select(selected[offer.goodsId]);
                                         StandFor(row.GetObject(), offer.goodsId);
                                       });
  _noGoods->SetActive(_chooseGoodsList.IsEmpty());
  ShowAdded();
}

void PanelTransportAdd::ShowAdded() {
  FillRows<PanelTransportGoodSelected>(
      _selectedGrid, _protoObjSelected, _goodsMapAdded, [&](PanelTransportGoodSelected& row, const auto& added) {
        // The handler runs after this loop, so it captures the id by value.
        const int32_t goodsId = added.first;
        row.SetData(*GoodsManager::GetGoods(goodsId), added.second, {this, [this, goodsId] { OnDelete(goodsId); }});
      });
  _nothingAdded->SetActive(_goodsMapAdded.IsEmpty());
  ShowWeight();
}

int32_t PanelTransportAdd::Left(const Offer& offer) const {
  const int32_t* added = _goodsMapAdded.Find(offer.goodsId);
  return offer.num - (added ? *added : 0);
}

double PanelTransportAdd::AddedWeight() const {
  double weight = 0;
  // The ids come from offers that SetOffers has checked, so each has a row.
  for (const auto& [goodsId, num] : _goodsMapAdded) weight += double{GoodsManager::GetGoods(goodsId)->loadFactor} * num;
  return weight;
}

/// With what the rows have selected.
void PanelTransportAdd::ShowWeight() {
  // The added weight is the start of the sum: 600 added, with 100 and 50 selected, shows as 750.
  const double wanted = std::reduce(_goodsSelectWeightList.begin(), _goodsSelectWeightList.end(), AddedWeight());
  // The slack lets a load pass the limit by a hair; the label and the bar are cut to it.
  const double weight = std::max(0.0, std::min(wanted, _fWeightMax));
  _lbWeightVal->SetText(Format("{0:N0}/{1:N0}", weight, _fWeightMax));
  _weightBar->SetValue(_fWeightMax > 0 ? static_cast<float>(weight / _fWeightMax) : 0);
}

void PanelTransportAdd::AddSelectWeight(size_t index, double weight) {
  _goodsSelectWeightList.at(index) = weight;
  ShowWeight();
}

int32_t PanelTransportAdd::GetSelectMaxValue(double factor, size_t index) const {
  // Goods that weigh nothing always fit, and dividing by their factor would not work. The row
  // still limits them to what is offered.
  if (factor <= 0) return INT32_MAX;
  const double taken = std::reduce(_goodsSelectWeightList.begin(), _goodsSelectWeightList.end(), AddedWeight());
  // `taken` includes this row's own selection, which is given back. With a limit of 100, 40 added,
  // 20 selected here and 10 elsewhere, the room is 50.001, which holds 10 pieces of 5 each.
  const double room = _fWeightMax + WEIGHT_SLACK - taken + _goodsSelectWeightList.at(index);
  // Clamped before the cast, which is undefined for values outside the range of int32_t. An
  // overfull line gives 0.
  return static_cast<int32_t>(std::clamp<double>(room / factor, 0, INT32_MAX));
}

// Counts only what is added, not what other rows have merely selected.
bool PanelTransportAdd::ValidateWeight(double weight) const {
  return AddedWeight() + weight <= _fWeightMax + WEIGHT_SLACK;
}

void PanelTransportAdd::AddItem(size_t index, int32_t num) {
  const Offer offer = _chooseGoodsList[index];
  _goodsMapAdded.GetOrAdd(offer.goodsId) += num;
  // Goods that are used up lose their row, which shifts the indexes, so the whole tab is filled
  // again. Otherwise refreshing this one row is enough, and that also resets its selection, which
  // would count twice.
  if (Left(offer) < 1) return ShowGoods();
  const auto row = _supplyGrid->GetObject().Find(std::to_string(index))->Get<PanelTransportAddGoodsItem>();
  row->SetData(*GoodsManager::GetGoods(offer.goodsId), Left(offer), *this);
  ShowAdded();
}

void PanelTransportAdd::OnDelete(int32_t goodsId) {
  // Takes off the whole amount. The tab is filled again because goods that were used up get their
  // row back.
  _goodsMapAdded.Remove(goodsId);
  ShowGoods();
}

// Opening the line.

const char* PanelTransportAdd::FindGap() const {
  if (_goodsMapAdded.IsEmpty()) return "TRANSPORT_ADD_NO_GOODS";
  if (!_srcCityId) return "TRANSPORT_ADD_NO_SRC_CITY";
  return _distCityId ? nullptr : "TRANSPORT_ADD_NO_DIST_CITY";
}

void PanelTransportAdd::OnConfirm() {
  // Past this check both ends are set, which the dereferences below need.
  if (const char* gap = FindGap()) return UIManager::ShowErrorMessage(Localization::Get(gap));
  TransportLineAddReq::Data line{.srcCityId = *_srcCityId, .destCityId = *_distCityId, .rate = _rate};
  for (const auto& [goodsId, num] : _goodsMapAdded) line.goodsList.Add({goodsId, num});
  ReportLoad();
  Request<TransportLineAddReq>(this, std::move(line)).Then(&Self::OnClose).Else([this](int32_t code) {
    if (code == NO_ANSWER) return OnClose();  // it may run already, and a second one would take the goods again
    // When goods have gone, the load is dropped and the offers are fetched again. Other errors
    // keep the load and only renew the line info.
    code == CITY_LACKS_GOODS ? OfferAnew() : SendGetLineInfoReq(false, _distCityId);
  });
}

void PanelTransportAdd::ReportLoad() const {
  // A resource with id 3 counts as normal, one with id 4 as rare. Supplies and arms set neither
  // flag.
  constexpr int32_t LAST_COMMON_RESOURCE = 3;
  bool hasSupply = false, hasNormalResource = false, hasRareResource = false, hasWeapons = false;
  // Goes through the offers and not the load, as only they carry the type of the goods.
  for (const Offer& offer : _goodsList) {
    if (!_goodsMapAdded.Contains(offer.goodsId)) continue;
    hasSupply |= offer.goodsType == SUPPLIES;
    hasWeapons |= offer.goodsType == ARMS;
    (offer.goodsId <= LAST_COMMON_RESOURCE ? hasNormalResource : hasRareResource) |= offer.goodsType == RESOURCES;
  }
  const auto& report = IsOfGang() || _transType == Picker::DONATION ? Monitor::GangTransport : Monitor::Transport;
  report(hasSupply, hasNormalResource, hasRareResource, hasWeapons);
}

// Serves the close button, a line that was opened, and a request without an answer. The panel
// closes last, since its members are still read before that.
void PanelTransportAdd::OnClose() {
  if (_curEnterUIType == EnterUIType::Transport) OpenPopup<PanelTransportList>()->InitData(_selectId, {});
  _onCloseAction();
  ClosePopup(this);
}

}  // namespace kx
