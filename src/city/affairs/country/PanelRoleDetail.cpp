/*
 * Shows income in tabs, one for the country's money and one for each city's resources. A single
 * reply from the server feeds them all: it is kept in _data, and its city instances are sorted
 * into _cityIds, whose order is also that of the tabs. A tab's row number is therefore the index
 * by which ShowCity finds its city. Stocks are not in that reply but are read from the main player
 * each time a tab is shown.
 */
#include "city/affairs/country/PanelRoleDetail.hpp"

#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/construction/building_texts.hpp"
#include "config/kinds.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelRoleDetail) {
  Bind<&Self::_btnCountry, &Self::_protoTitle, &Self::_outputObj, &Self::_itemPeoMoney, &Self::_itemSteel,
       &Self::_itemOil, &Self::_itemRubber, &Self::OnCountryClick, &Self::OnCityClick, &Self::OnClose>(type);
}

void PanelRoleDetail::Start() {
  // Puts the page into its empty state until the reply comes: the country's tab is marked and all
  // blocks are hidden.
  OnCountryClick();
  SocketWorker::AddProtListener<RoleDetailInfoRes>(this, &Self::OnRoleDetailInfoRes);
  Request<ls::protocol::login::RoleDetailInfoReq, RoleDetailInfoRes>(this, {}, {.isRepeated = true});
}

void PanelRoleDetail::OnRoleDetailInfoRes(const RoleDetailInfoRes::Data& reply) {
  _data = reply;
  _cityIds.clear();
  for (const auto& [instance, city] : reply.cityOutputs) _cityIds.push_back(instance);
  // Gives the tabs a fixed order that does not depend on how the map is walked.
  std::ranges::sort(_cityIds);
  FillRows(_protoTitle->Parent(), _protoTitle, _cityIds, [&](const Ref<Object>& tab, int32_t instance) {
    listed::LabelIn(*tab, "Label").SetText(NameToShow(reply.cityOutputs.At(instance).name));
  });
  // Returns to the country's tab, since a row number from before may now belong to another city.
  OnCountryClick();
}

// The name is taken by value because the coroutine outlives the call while it waits. If two cities
// share the name, the one with the lower instance is shown; if none has it, the tab stays as it
// is.
Task PanelRoleDetail::Show(std::string cityName) {
  co_await Until([&] { return _data.has_value(); });
  const auto city = std::ranges::find(_cityIds, cityName,
                                      [&](int32_t instance) { return _data->cityOutputs.At(instance).name.Get(); });
  if (city != _cityIds.end()) ShowCity(static_cast<size_t>(city - _cityIds.begin()));
}

void PanelRoleDetail::OnCountryClick() {
  MarkTab({});
  // The fourth block serves both kinds of tab: it shows money here and people in ShowCity.
  for (const auto& block : {_itemSteel, _itemOil, _itemRubber}) block->GetObject().SetActive(false);
  _itemPeoMoney->GetObject().SetActive(_data.has_value());
  if (!_data) return;
  const auto sources = PanelPart_Outputs::SourcesOf(_data->moneyOutput);
  // The sum is held in 64 bits but the block takes 32, so 3,000,000,000 is shown as 2,147,483,647
  // instead of wrapping to a negative number.
  const auto income = static_cast<int32_t>(std::min<int64_t>(PanelPart_Outputs::IncomeOf(sources), INT32_MAX));
  _itemPeoMoney->SetData({PlayerManager::Instance()->MainPlayer()._money, income}, Good::MONEY, sources,
                         {this, &Self::OnClose});
}

void PanelRoleDetail::OnCityClick(Ref<Object> tab) { ShowCity(*RowOf(tab)); }

void PanelRoleDetail::ShowCity(size_t index) {
  MarkTab(index);
  const int32_t instance = _cityIds.at(index);
  const PlayerInfo& player = PlayerManager::Instance()->MainPlayer();
  const CityInfo* city = player.TryGetCityInfo({player._id, instance});  // none once it is lost
  const auto show = [&](PanelRoleDetailItem& block, int32_t goods) {
    // The sources decide whether a block is seen at all. If they exist but the stock does not, as
    // with a lost city, the block appears with an empty stock.
    const auto* sources = _data->cityOutputs.At(instance).resMap.Find(goods);
    const auto* stock = city ? city->resMap.Find(goods) : nullptr;
    block.GetObject().SetActive(sources != nullptr);
    if (!sources) return;
    block.SetData(stock ? *stock : PanelRoleDetailItem::ResInfo(), goods,
                  PanelPart_Outputs::SourcesOf(sources->outputs), {this, &Self::OnClose});
  };
  show(*_itemPeoMoney, Good::PEOPLE);
  show(*_itemSteel, Good::STEEL);
  show(*_itemOil, Good::OIL);
  show(*_itemRubber, Good::RUBBER);
}

void PanelRoleDetail::MarkTab(std::optional<size_t> city) {
  _outputObj->SetActive(!city);
  _btnCountry->SetSkin(city ? "tab.side" : "tab.side.on");
  for (const Ref<Object>& tab : _protoTitle->Parent()->Children()) {
    // The test for a city comes first because RowOf may give none, and none would equal the empty
    // value that stands for the country.
    tab->Get<Button>()->SetSkin(city && RowOf(tab) == city ? "tab.side.on" : "tab.side");
  }
}

void PanelRoleDetail::OnClose() { ClosePopup(this); }

}  // namespace kx
