/*
 * Offers the cities for one end of a transport in up to two tabs and hands the confirmed one to
 * the transport's window. Init sorts the lists into the tabs and sets _currItem before it shows
 * them, because FillCity reads it for the highlight. A tap on a city replaces _currItem, while a
 * tap on an owner only narrows the second tab. Confirming picks the callback by _currentSide and
 * then closes.
 */
#include "battlefield/hud/cities/PanelPlayerCityList.hpp"

#include "base/format.hpp"
#include "city/transport/PanelTransportAdd.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

using Picker = PanelPlayerCityList;

/// A line within one list needs two cities.
bool HasChoice(const Picker::Cities& first, const Picker::Cities& second, int32_t transType) {
  if (second && !second->IsEmpty()) return true;
  const bool isLine = transType == Picker::OWN_LINE || transType == Picker::GANG_LINE;
  return first && first->Size() != (isLine ? 1 : 0);
}

/// The tab that lists cities by their owners is for these destinations alone.
bool HasSecondTab(Picker::SelectSide side, int32_t transType) {
  return side == Picker::SelectSide::Dist && (transType == Picker::OWN_LINE || transType == Picker::ALLOTMENT);
}

// Works on a copy, so the list passed in stays whole. A missing list gives an empty one, and an
// empty id removes nothing, as it equals no city.
List<PlayerCityListItem> Without(const Picker::Cities& cities, const Picker::CityId& id) {
  if (!cities) return {};
  List<PlayerCityListItem> rest = cities->Copy();
  rest.RemoveIf([&](const PlayerCityListItem& city) { return city.cityId == id; });
  return rest;
}

}  // namespace

COMPONENT(PanelPlayerCityList) {
  Bind<&Self::_toggleMy, &Self::_toggleAllies, &Self::_go_scrollview_my, &Self::_go_scrollview_allies,
       &Self::_go_scrollview_members, &Self::_nothingMine, &Self::_nothingOthers, &Self::_objBtnConfirm,
       &Self::OnItemSelected, &Self::OnItemClick_Member, &Self::OnConfirm, &Self::OnClose>(type);
}

void PanelPlayerCityList::Wake() {
  _myCities.Bind(_go_scrollview_my, std::bind_front(&Self::FillCity, this));
  _alliesCities.Bind(_go_scrollview_allies, std::bind_front(&Self::FillCity, this));
  _members.Bind(_go_scrollview_members, std::bind_front(&Self::FillMember, this));
}

void PanelPlayerCityList::Init(Cities cityList1, Cities cityList2, const CityId& myCityId, const CityId& alliesCityId,
                               const Ref<PanelTransportAdd>& panelTransportAdd, SelectSide side,
                               const CityId& defaultId, int32_t transType) {
  _panelTransportAdd = panelTransportAdd;
  _currentSide = side;
  _objBtnConfirm->SetEnabled(HasChoice(cityList1, cityList2, transType));

  const bool isDist = side == SelectSide::Dist;
  // The destinations of an allotment arrive as the first list but belong in the tab by owners. The
  // exchange also empties the first list, so no city appears in both.
  if (isDist && transType == ALLOTMENT) cityList2 = std::exchange(cityList1, {});
  // Has to follow the move above: an allotment's list is in the second place by now and is kept,
  // while a second list without a tab is dropped.
  if (!HasSecondTab(side, transType)) cityList2.reset();
  // For a destination, `defaultId` is the start, which must not be offered as its own goal. For a
  // start, nothing is left out.
  const CityId source = isDist ? defaultId : CityId();
  const auto mine = Without(cityList1, source), others = Without(cityList2, source);
  // If both tabs hold their chosen city, the one of the second tab wins, since it is assigned
  // last.
  for (const auto& [cities, chosen] : {std::pair(mine, myCityId), std::pair(others, alliesCityId)}) {
    for (const PlayerCityListItem& city : cities) {
      if (city.cityId == chosen) _currItem = city;
    }
  }

  _myCities.Show(mine);
  _alliesCities.Show(others);
  _nothingMine->SetActive(mine.IsEmpty());
  _nothingOthers->SetActive(others.IsEmpty());
  ShowMembers(others);
  ShowTabs(transType);
}

void PanelPlayerCityList::ShowTabs(int32_t transType) {
  const bool isDist = _currentSide == SelectSide::Dist;
  const bool isToAnybody = isDist && transType == ALLOTMENT;
  // A list holds the alliance's cities at both ends of a GANG_LINE, at the far end of a DONATION
  // and at the near end of an ALLOTMENT. So type 4 gets the gang caption for Dist, but the caption
  // for the player's own cities for Src.
  const bool isOfGang = transType == GANG_LINE || transType == (isDist ? DONATION : ALLOTMENT);
  const auto caption = [](Toggle& tab) { return tab.GetObject().Below<Label>(true); };
  caption(*_toggleMy)->SetKey(isOfGang ? "TRANSPORT_CITYLIST_TAB_GANG" : "TRANSPORT_CITYLIST_TAB_MY");
  caption(*_toggleAllies)->SetKey(isToAnybody ? "TRANSPORT_CITYLIST_TAB_ALL" : "TRANSPORT_CITYLIST_TAB_ALIES");
  (isToAnybody ? _toggleAllies : _toggleMy)->Set(true);
  // A destination of OWN_LINE shows both tabs and one of ALLOTMENT only the second; all other
  // cases show only the first.
  _toggleMy->GetObject().SetActive(!isToAnybody);
  _toggleAllies->GetObject().SetActive(HasSecondTab(_currentSide, transType));
  _toggleMy->page->SetActive(!isToAnybody);
  _toggleAllies->page->SetActive(isToAnybody);
}

void PanelPlayerCityList::ShowMembers(const List<PlayerCityListItem>& cities) {
  OrderedMap<std::string, Member> byOwner;
  for (const PlayerCityListItem& city : cities) {
    const std::string& owner = city.roleNname.Stored();
    if (!byOwner.Contains(owner)) byOwner.Set(owner, {});
    byOwner.Find(owner)->cities.Add(city);
  }
  List<Member> members;
  // Cities of the owners A, B and A give three lines: all with 3 cities, A with 2 and B with 1.
  // Only the first line can be without cities; the others have at least one, which FillMember
  // needs when it reads cities[0].
  members.Add({true, cities});
  for (const auto& [owner, member] : byOwner) members.Add(member);
  _members.Show(members);
}

void PanelPlayerCityList::FillCity(const Ref<Object>& line, const PlayerCityListItem& city) {
  const auto item = line->Get<PanelPlayerCityListItem>();
  item->SetData(city);
  // Compares ids rather than lines and also switches the highlight off, since a line may have
  // shown the chosen city before it was given this one.
  item->OnItemSelected(_currItem && _currItem->cityId == city.cityId);
}

void PanelPlayerCityList::FillMember(const Ref<Object>& line, const Member& member) {
  const auto write = [&](std::string_view path, std::string text) { line->Find(path)->Get<Label>()->SetText(text); };
  line->Find("highlight")->SetActive(RowOf(line) == _currMember);
  line->Find("lbl_all")->SetActive(member.isAll);
  line->Find("member")->SetActive(!member.isAll);
  if (member.isAll) {
    return write("lbl_all",
                 Format("{0}({1})", Localization::Get("TRANSPORT_CITYLIST_LABEL_ALL"), member.cities.Size()));
  }
  write("member/lbl_name", member.cities[0].roleNname.Verbatim());
  write("member/lbl_cityNum", Format("x{0}", member.cities.Size()));
  line->Find("member/spr_surrender")->SetActive(member.cities[0].surrender);
}

void PanelPlayerCityList::OnItemSelected(Ref<Object> line) {
  _currItem = line->Get<PanelPlayerCityListItem>()->Item();
  // Both tabs share one choice, so the line that loses its highlight may be in the other tab.
  _myCities.Refresh();
  _alliesCities.Refresh();
}

void PanelPlayerCityList::OnItemClick_Member(Ref<Object> line) {
  _currMember = RowOf(line).value();
  _members.Refresh();
  // _currItem is left alone: a city chosen earlier stays the choice even if the narrowed list no
  // longer shows it. The first line brings all cities back.
  _alliesCities.Show(_members.Of(line).cities);
}

void PanelPlayerCityList::OnConfirm() {
  // With nothing chosen the window stays open.
  if (!_currItem) return;
  if (_panelTransportAdd && _currentSide == SelectSide::Dist) _panelTransportAdd->OnSelectDistCityCallBack(*_currItem);
  if (_panelTransportAdd && _currentSide == SelectSide::Src) _panelTransportAdd->OnSelectSrcCityCallBack(*_currItem);
  OnClose();
}

void PanelPlayerCityList::OnClose() {
  // Runs after a confirmation as well as after a plain close, so the collapsed window comes back
  // either way.
  if (_panelTransportAdd) UIManager::RestorePopupPanel(&_panelTransportAdd->GetObject());
  ClosePopup(this);
}

}  // namespace kx
