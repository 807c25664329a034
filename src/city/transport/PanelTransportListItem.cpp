/*
 * Fills the row of one transport line and sends its two buttons, with the line's id, to the window
 * that owns the row. The tables turn the kind and state numbers of the protocol into text keys,
 * and the kind also sets the colour of the labels.
 */
#include "city/transport/PanelTransportListItem.hpp"

#include "battlefield/detail/unit_looks.hpp"
#include "city/transport/transport_rules.hpp"
#include "resources/Localization.hpp"

namespace kx {
namespace {

constexpr Color OWN_COLOR{1, 0.737f, 0.325f, 1}, SHARED_COLOR{0.4f, 0.8f, 0, 1}, UNKNOWN_COLOR{1, 1, 1, 1};

struct LineKind {
  const char* text;
  Color color;
};
// Both count from 1.
constexpr LineKind LINE_KINDS[] = {
    {"TRANSPORT_LIST_TYPE_MYSELF", OWN_COLOR},    {"TRANSPORT_LIST_TYPE_ALLIES", SHARED_COLOR},
    {"TRANSPORT_LIST_TYPE_TRADE", OWN_COLOR},     {"TRANSPORT_LIST_TYPE_DONATE", SHARED_COLOR},
    {"TRANSPORT_LIST_TYPE_ASSIGN", SHARED_COLOR}, {"TRANSPORT_LIST_TYPE_GANG_TRANSPORT", SHARED_COLOR}};
// Indexed by the status less one, so the order of the entries has to follow the protocol's
// numbers.
constexpr const char* LINE_STATES[] = {"TRANSPORT_LIST_C_TRANSPORTING", "TRANSPORT_LIST_C_PREPAREING",
                                       "TRANSPORT_LIST_C_WAITING"};

}  // namespace

COMPONENT(PanelTransportListItem) {
  Bind<&Self::_lbIndex, &Self::_lbDist, &Self::_lbTimes, &Self::_lbTimeLeft, &Self::_lbTargetType, &Self::_lbStatus,
       &Self::_deleteObj, &Self::OnDelete, &Self::OnDetail>(type);
}

void PanelTransportListItem::SetData(const ls::protocol::army::TransportListItemInfo& info, int index,
                                     TransportListCallBacks& callback, bool isSend) {
  _transId = info.id;
  // The buttons use this pointer unchecked, so SetData has to run before one can be pressed.
  _callback = &callback;
  _lbIndex->SetText(std::to_string(index));
  _lbDist->SetText(NameToShow(info.destName));
  _lbTimeLeft->SetText(TransportTimeLeftText(info.leftTime));
  _lbTimes->SetText(TransportRateText(info.single ? SINGLE_TRANSPORT : info.interval));
  // Only a repeating line that leaves this city can be deleted from the list.
  _deleteObj->SetActive(isSend && !info.single);

  // Kind 1 becomes index 0. The subtraction is unsigned, so 0 wraps to a huge number, and the size
  // checks below catch it along with numbers past the end.
  const size_t kind = info.transType.value - 1u, state = info.status.value - 1u;
  const bool isKnown = kind < std::size(LINE_KINDS);
  _lbTargetType->SetText(isKnown ? Localization::Get(LINE_KINDS[kind].text) : "");
  _lbStatus->SetText(state < std::size(LINE_STATES) ? Localization::Get(LINE_STATES[state]) : "");
  // An unknown state only leaves its own text blank, while an unknown kind turns the whole row
  // white.
  for (const auto& label : {_lbIndex, _lbDist, _lbStatus, _lbTargetType, _lbTimeLeft, _lbTimes})
    label->SetColor(isKnown ? LINE_KINDS[kind].color : UNKNOWN_COLOR);
}

}  // namespace kx
