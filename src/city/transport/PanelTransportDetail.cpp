/*
 * Shows the goods of one transport line, its rate and the weight still to be carried. Init
 * remembers the list it was opened from and requests the line, and OnDetail fills the rows from
 * the reply. A request that fails closes the window, and closing restores the list.
 */
#include "city/transport/PanelTransportDetail.hpp"

#include "app/GameUtils.hpp"
#include "base/format.hpp"
#include "city/transport/transport_rules.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

using namespace ls::protocol::army;

COMPONENT(PanelTransportDetail) {
  Bind<&Self::_grid, &Self::_protoObj, &Self::_lbWeight, &Self::_lbHowLongVal, &Self::OnClose>(type);
}

void PanelTransportDetail::Init(const MapObjId& tradeId, const MapObjId& id, const Ref<Object>& list) {
  _list = list;
  Request<TransListItemDetailReq, TransportListItemDetailRes>(this, {tradeId, id},
                                                              {.isMasked = false, .isRepeated = true})
      .Then(&Self::OnDetail)
      .Else([this](int32_t) { OnClose(); });
}

void PanelTransportDetail::OnDetail(const TransportListItemDetailRes::Data& line) {
  double weight = 0;
  FillRows(_grid, _protoObj, line.goodsList, [&](const Ref<Object>& row, const TransportListItemDetail& goods) {
    const auto write = [&](std::string_view name, std::string text) { row->Find(name)->Get<Label>()->SetText(text); };
    write("1LabelGoodsName", goods.name);
    write("2LabelgoodsType", Global::GetGoodsTypeString(goods.type.value));
    write("3LabelWeight", fmt::to_string(goods.unitWeight));
    // The label gets a count of pieces, whatever its name says.
    write("4LabelTotalWeight", std::to_string(goods.totalCount));
    write("5LabelLeft", std::to_string(goods.leftCount));
    // Only what is left counts: 10 left of 40, at a weight of 2 each, add 20.
    weight += double{goods.unitWeight} * goods.leftCount;
  });
  _lbHowLongVal->SetText(TransportRateText(line.rate));
  _lbWeight->SetText(Format("{0:N0}", weight));
}

void PanelTransportDetail::OnClose() {
  // Without a list there is nothing to restore, and the window just closes.
  if (_list) UIManager::RestorePopupPanel(_list);
  ClosePopup(this);
}

}  // namespace kx
