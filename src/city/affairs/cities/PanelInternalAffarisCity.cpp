/*
 * Shows the player's cities and those of his alliance in a list, with the selected one's stocks,
 * log and actions beside it. A request goes out when the page opens, when it is on top again and
 * when the server reports a change; OnCityAndResRep then stores the reply, sorts the list and
 * settles which city is selected. Select is the one way to a new selection and redraws the rest of
 * the page from it. The selection survives a reply by the city's id, and a reopening of the page
 * by its name, which is saved in AutoSaveInfo.
 */
#include "city/affairs/cities/PanelInternalAffarisCity.hpp"

#include "app/Utility.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "city/bubbles/BubbleEventManager.hpp"
#include "city/construction/building_texts.hpp"
#include "config/kinds.hpp"
#include "protocol/client.hpp"
#include "protocol/coordinates.hpp"
#include "resources/Localization.hpp"
#include "ui/OnTopAgain.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using ls::protocol::globallist::CityAndResReq;
using ls::protocol::globallist::CityBean;

struct ShownStock {
  int32_t goods;
  const char* tip;
};
// Paired with _items by index, so the order here is the order on the page, and _items must not
// hold more entries than this table.
constexpr ShownStock OWN_STOCKS[] = {{Good::STEEL, "Country_GangtieTipsDesc"},
                                     {Good::RUBBER, "Country_XiangjiaoTipsDesc"},
                                     {Good::OIL, "Country_ShiYouTipsDesc"},
                                     {Good::PEOPLE, "Country_RenkouTipsDesc"}};
// Also paired with _items by index. An alliance's city shows money where an own city has no such
// entry, and leaves out people.
constexpr ShownStock GANG_STOCKS[] = {{Good::MONEY, "Country_GangJunFeiTipsDesc"},
                                      {Good::STEEL, "Country_GangGangtieTipsDesc"},
                                      {Good::RUBBER, "Country_GangXiangjiaoTipsDesc"},
                                      {Good::OIL, "Country_GangShiYouTipsDesc"}};

// The capital counts as own whatever its owner's id says.
bool IsOwnCity(const CityBean& city) { return city.isCapital == 1 || ActorKinds::IsMyId(city.id.owner); }

std::string NameAndLevel(const CityBean& city) { return Format("{0}  Lv.{1}", NameToShow(city.name), city.level); }

// A stock missing from the city gives an empty record, so callers needn't test for it.
PanelRoleDetailItem::ResInfo StockIn(const CityBean& city, int32_t goods) {
  const auto* stock = city.resMap.Find(goods);
  return stock ? *stock : PanelRoleDetailItem::ResInfo();
}

}  // namespace

COMPONENT(PanelInternalAffarisCity) {
  Bind<&Self::_go_scrollview, &Self::_gangLogList, &Self::_left, &Self::_right, &Self::_black, &Self::_myCity,
       &Self::_gangCity, &Self::_gangLog, &Self::_noGangLog, &Self::_setCapitalCost, &Self::_lbCityName,
       &Self::_lbCityCoordinate, &Self::_lbCrystalNum, &Self::_lbSetCapital, &Self::_lbSetCapitalTime,
       &Self::_cityPicture, &Self::_buyProtect, &Self::_setCapital, &Self::_changeName, &Self::_items,
       &Self::OnCityClick, &Self::OnJumpToTargetPos, &Self::SetCapital, &Self::BuyProtect, &Self::CityChangeName,
       &Self::TransportResource, &Self::DonateResource, &Self::ConvertResource, &Self::AllotResource>(type);
}

void PanelInternalAffarisCity::Wake() {
  _cityinfoList.Bind(_go_scrollview, [this](const Ref<Object>& item, const CityBean& city) { OnFillData(item, city); });
  _gangLogInfoList.Bind(_gangLogList, [](const Ref<Object>& item, const GangLogShow& line) {
    listed::LabelIn(*item, "name").SetText(line.content);
    // The age is measured against the server's clock, the one that the log's times are compared
    // with, and not the device's.
    listed::LabelIn(*item, "time").SetText(GangLogAge(GameLobbyManager::ServerTime() - line.time));
  });
  SocketWorker::AddProtListener<CityAndResRep>(this, &Self::OnCityAndResRep);
  // Both notices serve only as a signal: their content is ignored and the whole list is fetched
  // again.
  SocketWorker::AddProtListener<ls::protocol::bubble::BubbleEventOprateRes>(this, &Self::OnCitiesChanged);
  SocketWorker::AddProtListener<client::protocol::SynCityList>(this, &Self::OnCitiesChanged);
  OnTopAgain.Add(this, &Self::SendCityAndResReq);
}

void PanelInternalAffarisCity::Show(const PanelInternalAffaris::AutoSaveInfo* info, Callback<> onCloseAction) {
  // A record saved by another page is ignored. The name has to be in place before the request,
  // because the reply looks for it.
  if (info && info->selectType == PanelInternalAffaris::UIType::Resource) _curCityName = info->str;
  _onCloseAction = std::move(onCloseAction);
  SendCityAndResReq();
}

PanelInternalAffaris::AutoSaveInfo PanelInternalAffarisCity::GetAutoSaveInfo() const {
  return {.selectType = PanelInternalAffaris::UIType::Resource, .str = _curCityName};
}

void PanelInternalAffarisCity::SendCityAndResReq() {
  Request<CityAndResReq, CityAndResRep>(this, {}, {.isRepeated = true});
}

void PanelInternalAffarisCity::OnCitiesChanged(const SharedRecord&) {
  // Sent without the mask, since the player did nothing to cause it and shouldn't be held up; a
  // closed page doesn't ask at all.
  if (IsRunning()) Request<CityAndResReq, CityAndResRep>(this, {}, {.isMasked = false, .isRepeated = true});
}

// The list.

void PanelInternalAffarisCity::OnCityAndResRep(const CityAndResRep::Data& reply) {
  _data = reply;
  // Emptied first, so a player without a city is left with no selection, and ShowCapitalMove then
  // has nothing to show.
  const auto former = std::exchange(_selectCityInfo, std::nullopt);
  // Cities of the alliance alone don't count: without one of his own, the player sees only the
  // black panel.
  const bool isInExile = std::ranges::none_of(reply.cityList, IsOwnCity);
  _left->SetActive(!isInExile);
  _right->SetActive(!isInExile);
  _black->SetActive(isInExile);
  if (isInExile) return;

  // Sorted in a copy, because the reply is read-only.
  List<CityBean> cities = reply.cityList.Copy();
  std::ranges::stable_sort(cities, {}, [](const CityBean& city) {
    // False sorts before true, so the capital comes first, then the player's other cities, then
    // the alliance's. An own city with instance 40 gets (true, false, 40) and goes before an
    // alliance city with instance 5, which gets (true, true, 5).
    return std::tuple(city.isCapital != 1, !IsOwnCity(city), city.id.instance);
  });
  _cityinfoList.Update(cities);
  // Names can be alike, so they only count until a city has been selected.
  const CityBean* found = _cityinfoList.Find(
      [&](const CityBean& city) { return former ? city.id == former->id : city.name.Get() == _curCityName; });
  // There is at least one item here, because a player without a city has left the function above.
  const CityBean* first = &_cityinfoList.Items().First();
  // If the former city is gone, or the saved name matches none, the first of the list is taken.
  Select(found ? *found : *first);
  // Scrolls only when the city was found by its saved name, as after opening. Later replies leave
  // the list where the player has moved it. The difference of the pointers is the index in the
  // list.
  if (found && !former) _go_scrollview->MoveToItem(static_cast<int>(found - first));
}

void PanelInternalAffarisCity::OnFillData(const Ref<Object>& item, const CityBean& city) const {
  listed::LabelIn(*item, "name").SetText(NameAndLevel(city));
  listed::ShowPicture(*item, city.type);
  listed::ShowIn(*item, "flag", city.type != CityBean::MyCity);
  listed::ShowIn(*item, "shield", city.isInProtection == 1);
  listed::ShowIn(*item, "maincity", city.isCapital == 1);
  // The mark is read from _selectCityInfo while a row is being filled, so a new selection shows
  // only after the list is refreshed, as Select does.
  listed::ShowIn(*item, "select", _selectCityInfo && _selectCityInfo->id == city.id);
}

void PanelInternalAffarisCity::OnCityClick(Ref<Object> item) {
  // A click on the city already selected changes nothing.
  if (const CityBean& city = _cityinfoList.Of(item); city.id != _selectCityInfo->id) Select(city);
}

void PanelInternalAffarisCity::OnJumpToTargetPos(Ref<Object> button) {
  const CityBean city = _cityinfoList.Of(button);
  JumpToMap(city.pos, listed::OwnPick(city.id, city.name, city.type, city.pos, city.state), _onCloseAction);
}

// The selected city.

void PanelInternalAffarisCity::Select(const CityBean& city) {
  // Set before the refresh below, which reads it to mark the row. The name is kept beside it for
  // GetAutoSaveInfo.
  _selectCityInfo = city;
  _curCityName = city.name;
  _cityinfoList.Refresh();

  // Rounded to the nearest whole number before conversion, so 12.6 counts as 13 and not 12.
  const auto coordinate = [](float logic) { return ShownCoordinate(std::nearbyint(logic)); };
  _cityPicture->SetTexture(PortraitOf(ActorKinds::FindWeapon(city.type)));
  _lbCityName->SetText(NameAndLevel(city) + (city.isCapital == 1 ? Localization::Get("CAPITAL_CITY") : ""));
  _lbCityCoordinate->SetText(Format(Localization::Get("Country_Coordinate"),
                                    Format("{0}, {1}", coordinate(city.pos.x), coordinate(city.pos.y))));
  const bool isOfGang = city.id.isGang();
  _myCity->SetActive(!isOfGang);
  _gangCity->SetActive(isOfGang);
  _gangLog->SetActive(isOfGang);
  // An own city can be renamed freely, an alliance's city only by someone above or outside the
  // plain member's rank.
  _changeName->SetEnabled(!isOfGang || city.gangMember != CityBean::eMember);
  _buyProtect->SetEnabled(city.cityState != 0);
  isOfGang ? ShowGangStocks(city) : ShowOwnStocks(city);
  ShowCapitalMove();
}

void PanelInternalAffarisCity::ShowOwnStocks(const CityBean& city) {
  // Null when the reply lists no outputs for this city; the stocks are shown all the same.
  const auto* outputs = _data.cityOutputs.Find(city.id);
  for (size_t i = 0; i < _items.size(); ++i) {
    const auto [goods, tip] = OWN_STOCKS[i];
    const auto* sources = outputs ? outputs->resMap.Find(goods) : nullptr;
    auto stock = StockIn(city, goods);
    // Without known sources the rate is set to 0, so that no production appears that the tip
    // couldn't account for. The amounts stay as they are.
    if (!sources) stock.rate = 0;
    _items[i]->SetTip(tip);
    _items[i]->SetData(stock, goods,
                       sources ? PanelPart_Outputs::SourcesOf(sources->outputs) : PanelPart_Outputs::Sources(),
                       _onCloseAction);
  }
}

void PanelInternalAffarisCity::ShowGangStocks(const CityBean& city) {
  for (size_t i = 0; i < _items.size(); ++i) {
    const auto [goods, tip] = GANG_STOCKS[i];
    _items[i]->SetTip(tip);
    _items[i]->SetData(StockIn(city, goods), goods);
  }
  List<GangLogShow> lines;
  // The reply holds one log for the alliance, and the lines of this city are picked out by its
  // name.
  for (GangLogShow& line : GangLogOf(_data.gangLogList, city.name)) lines.Add(std::move(line));
  _noGangLog->SetActive(lines.IsEmpty());
  _gangLogInfoList.Show(lines);
}

/// The right to move the capital cools down by itself, and the button follows it.
void PanelInternalAffarisCity::ShowCapitalMove() {
  // Can be asked for while no city is selected, for example when the player has none.
  if (!_selectCityInfo) return;
  const CityBean& city = *_selectCityInfo;
  const auto* right = BubbleEventManager::Instance()->GetBubbleEventTimer(BubbleEvent::Type_MoveCapital, city.id);
  // Needs the timer's record, a cityState other than 0, and a city that isn't the capital yet.
  const bool isCandidate = right && city.cityState != 0 && city.isCapital != 1;
  // Anything but a candidate gets 0, so it shows the plain label with the button disabled, and no
  // countdown.
  const int64_t cd = isCandidate ? right->bubble.cd : 0;
  _setCapital->SetEnabled(isCandidate && cd <= 0);
  _setCapitalCost->SetActive(isCandidate && cd <= 0);
  _lbSetCapital->GetObject().SetActive(cd <= 0);
  _lbSetCapitalTime->GetObject().SetActive(cd > 0);
  // Past this point right is known not to be null.
  if (!isCandidate) return;
  _lbCrystalNum->SetText(ToText(right->bubble.price));
  // The milliseconds are cut to whole seconds, and from one minute upwards the text is marked as
  // an upper bound: 90,000 gives "<" before the text for 90 seconds, 59,999 gives the text for 59
  // seconds alone.
  _lbSetCapitalTime->SetText((cd >= 60'000 ? "<" : "") +
                             Utility::SecondsToTimeLeftMinuteString(static_cast<double>(cd / 1000)));
}

}  // namespace kx
