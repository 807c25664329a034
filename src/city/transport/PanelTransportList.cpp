/*
 * Shows the transport lines of one office, split by tab into sent and received ones. InitData
 * sends the first request, and replies arrive through the listener that Wake adds, so
 * OnTransportListRes is where they are stored and drawn. Each reply also plans the next request
 * from the shortest time left, and news of the city list asks again as well. Rows report their
 * buttons through TransportListCallBacks: a delete is confirmed and sent from here, details
 * collapse this window, and a new line closes it.
 */
#include "city/transport/PanelTransportList.hpp"

#include "base/format.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "city/transport/PanelTransportAdd.hpp"
#include "city/transport/PanelTransportDetail.hpp"
#include "config/client.hpp"
#include "protocol/client.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace ls::protocol::army;

COMPONENT(PanelTransportList) {
  Bind<&Self::_tabs, &Self::_grid, &Self::_protoObj, &Self::_objLabelsRoot, &Self::_noLines, &Self::_bt1Obj,
       &Self::_bt2Obj, &Self::_lbSrcOrDist, &Self::_lbCurrCity, &Self::_lbMyTransportLines, &Self::OnBt1, &Self::OnBt2,
       &Self::OnClose>(type);
}

int32_t PanelTransportList::GetValueLimit() {
  const auto& limits = ResourceLoader::ConfigSets().GetConfig<path::TFunctionOpenLimit>();
  return limits.LevelFor(limits.TRANSPORT);
}

void PanelTransportList::Wake() {
  // A delete is answered with the same TransportListRes as a list request, so this one listener
  // serves both.
  SocketWorker::AddProtListener<TransportListRes>(this, &Self::OnTransportListRes);
  SocketWorker::AddProtListener<client::protocol::SynCityList>(this, &Self::OnSynCityList);
  _tabs->onSelect.Add(this, &Self::SetTransType);
}

void PanelTransportList::InitData(const MapObjId& id, Callback<> onCloseAction) {
  _currId = id;
  _onCloseAction = std::move(onCloseAction);
  const bool isGang = id.isGang();
  _bt1Obj->Below<Label>(true)->SetKey(isGang ? "TRANSPORT_LIST_BTN_ASSIGN" : "TRANSPORT_LIST_BTN_DONATE");
  _bt2Obj->Below<Label>(true)->SetKey(isGang ? "TRANSPORT_LIST_BTN_GANG_TRANSPORT" : "TRANSPORT_LIST_BTN_PERSON_LINE");
  // The listener shows the reply, and also a refusal.
  Request<TransportListReq, TransportListRes>(this, {id}, {.isRepeated = true}).Always([](const Lines&) {});
}

void PanelTransportList::OnTransportListRes(const Lines& lines) {
  // Stored first, because ShowLines and AwaitArrival read _lines without checking that it is
  // there.
  _lines = lines;
  _lbCurrCity->SetText(NameToShow(lines.cityName));
  _lbMyTransportLines->SetText(fmt::format("{}/{}", lines.currTransLines, lines.maxTransLines));
  _bt1Obj->SetActive(lines.code == 0);
  _bt2Obj->SetActive(lines.code == 0);
  ShowLines();
  AwaitArrival();
}

/// Nobody tells the window when a line arrives or leaves again.
void PanelTransportList::AwaitArrival() {
  constexpr int32_t NEVER = std::numeric_limits<int32_t>::max(), GRACE = 2;
  // Both directions count, whichever tab is open. With 40 and 15 seconds left, the next request
  // goes out after 17; lines with nothing left are passed over, and if no others remain, no call
  // is planned.
  int32_t next = NEVER;
  for (const auto& lines : {_lines->sendList, _lines->receiveList}) {
    for (const TransportListItemInfo& line : lines)
      if (line.leftTime > 0) next = std::min(next, line.leftTime);
  }
  // Replies also come from deletes and city news, so without this the planned calls would pile up.
  CancelCalls(&Self::Renew);
  if (next != NEVER) CallLater(&Self::Renew, static_cast<float>(next) + GRACE);
}

void PanelTransportList::Renew() {
  // The reply runs AwaitArrival again, so the requests go on for as long as some line has time
  // left.
  Request<TransportListReq, TransportListRes>(this, {_currId}, {.isMasked = false, .isRepeated = true})
      .Always([](const Lines&) {});
}

void PanelTransportList::SetTransType(int) {
  // A tab can be selected before the first reply, when there is nothing to draw yet.
  if (!_lines) return;
  ShowLines();
  // Only a change of tab goes back to the top; a renewed list leaves the scroll position alone.
  _grid->GetObject().Above<ScrollArea>(true)->ResetPosition();
}

/// The player keeps the page and the rows that he reads.
void PanelTransportList::ShowLines() {
  const bool isSend = _tabs->Selected() == Send, isOpen = _lines->code == 0;
  // A refused reply shows an empty list on both tabs, and the note below then names the required
  // level instead of saying that there are no lines.
  const auto shown = !isOpen ? List<TransportListItemInfo>() : isSend ? _lines->sendList : _lines->receiveList;
  int number = 0;
  FillRows<PanelTransportListItem>(_grid, _protoObj, shown,
                                   [&](PanelTransportListItem& row, const TransportListItemInfo& line) {
                                     row.SetData(line, ++number, *this, isSend);
                                   });
  _lbSrcOrDist->SetKey(isSend ? "TRANSPORT_CITYLIST_LABEL_DIST" : "TRANSPORT_CITYLIST_LABEL_SRC");
  _objLabelsRoot->SetActive(!shown.IsEmpty());
  _noLines->SetActive(shown.IsEmpty());
  _noLines->Below<Label>(true)->SetText(isOpen
                                            ? Localization::Get("TRANS_NO_LINE")
                                            : Format(Localization::Get("PanelTransportList_Nodate"), GetValueLimit()));
}

void PanelTransportList::OnDelete(const MapObjId& transId) {
  // transId is captured by value, since the reference leads into a row that may be refilled before
  // the player confirms.
  const auto remove = [this, transId] {
    Request<TransListItemDelReq, TransportListRes>(this, {_currId, transId}, {.isMasked = false})
        .Always([](const Lines&) {})
        .Else([this](int32_t) { Renew(); });
  };
  UIManager::Confirm(Localization::Get("TRANSPORT_LIST_CONFIRM_DELETE"), {this, remove}, Localization::Get("WARNING"));
}

void PanelTransportList::OnDetail(const MapObjId& transId) {
  OpenPopup<PanelTransportDetail>({.panel = "panelTransportLineDetail"})->Init(_currId, transId, &GetObject());
  UIManager::CollapsPopupPanel(&GetObject());
}

void PanelTransportList::OnBt1() {
  AddLine(_currId.isGang() ? PanelPlayerCityList::ALLOTMENT : PanelPlayerCityList::DONATION);
}

void PanelTransportList::OnBt2() {
  AddLine(_currId.isGang() ? PanelPlayerCityList::GANG_LINE : PanelPlayerCityList::OWN_LINE);
}

void PanelTransportList::AddLine(int32_t transType) {
  // OnClose does not run _onCloseAction; the callback goes on to the next window, together with
  // the office.
  OnClose();
  PanelTransportAdd::Open(transType, EnterUIType::Transport, _currId, {}, _onCloseAction);
}

void PanelTransportList::OnClose() { ClosePopup(this); }

}  // namespace kx
