/*
 * Lets a player without a city choose the area where he begins anew. Start subscribes to the
 * replies and then asks for the areas; OnAreaCheckRep stores the answer and has ShowAreas rebuild
 * the list, the picture and the choice from it. Taps on a line and on the picture both end in
 * Choose, which marks the area and decides whether the submit button shows. OnAddClick sends the
 * choice: success closes the window, while failure asks for the areas again, with _ownChoice
 * carrying his wish over to the new list.
 */
#include "battlefield/areas/PanelSelectArea.hpp"

#include "analytics/Monitor.hpp"
#include "app/Utility.hpp"
#include "battlefield/areas/AreaPicture.hpp"
#include "battlefield/areas/leaving.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "battlefield/situation/SitutationManager.hpp"
#include "battlefield/situation/battle_map.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

using namespace ls::protocol::area;

COMPONENT(PanelSelectArea) {
  Bind<&Self::_selectArea, &Self::_gridAreaInfos, &Self::_protoAreaInfos, &Self::_btnSubmit, &Self::_btnClose,
       &Self::_objDistribute, &Self::_lbDistribute, &Self::_lbUnlockTime, &Self::_lbHint, &Self::OnClick,
       &Self::OnAddClick, &Self::OnLeaveBattle, &Self::OnClose>(type);
}

void PanelSelectArea::Start() {
  SocketWorker::AddProtListener<AreaCheckRep>(this, &Self::OnAreaCheckRep);
  SocketWorker::AddProtListener<AreaJoinRep>(this, &Self::OnAreaJoinRep);
  SocketWorker::AddProtListener<QuitBattlefieldRes>(this, &Self::OnQuitBattlefieldRes);
  _selectArea->onAreaClick.Add(this, &Self::Choose);
  SocketWorker::AddProtListener<SynCityList>(this, &Self::OnSynCityList);
  // Called once for the state at opening; later changes come through OnSynCityList.
  FollowCities();
  _btnClose->SetActive(PlayerManager::Instance()->MainPlayer()._hasBorn);
  SitutationManager::Instance()->ResetLastTime();
  RequestAreas();
}

void PanelSelectArea::RequestAreas() { Request<AreaCheckReq, AreaCheckRep>(this, {}, {.isRepeated = true}); }

/// His troops may take a city while he chooses.
void PanelSelectArea::FollowCities() {
  _haveCity = !PlayerManager::Instance()->MainPlayer()._citiesMine.IsEmpty();
  _lbHint->SetKey(_haveCity ? "SELECT_AREA_HAVE_CITY" : "SELECT_AREA_HINT");
  // Only hides the button. Showing it is left to ShowSelectArea, which does nothing while there is
  // a city.
  if (_haveCity) _btnSubmit->SetActive(false);
}

// The areas.

void PanelSelectArea::OnAreaCheckRep(const AreaCheckRep::Data& areas) {
  _mapAreas = areas.areaMap;
  _limitArea = areas.limitArea;
  _lbUnlockTime->SetText(areas.nolimitTime >= 1 ? Format(Localization::Get("SELECT_AREA_INFO_UNLOCK_TIME"),
                                                         Utility::SecondsToTimeLeftString(areas.nolimitTime))
                                                : Localization::Get("BATTLE_COPY_START_TIME"));
  if (BattleMapName().empty()) return;
  if (const TexturePtr country = LoadBattleMap()) {
    // Has to come before ShowAreas, which colours veils and numbers that exist only after this
    // call.
    _selectArea->Show(country);
    ShowAreas();
  } else if (!_haveCity) {
    Tell<AreaJoinReq>({1});  // there is nothing to choose from
  }
}

void PanelSelectArea::ShowAreas() {
  _objDistribute->SetActive(_limitArea >= 1 && !_haveCity);
  _lbDistribute->SetText(std::to_string(_limitArea));
  _listed.clear();
  for (const auto& [index, about] : TerrainDatabase::SubAreaDis().areaDepictInfo) {
    if (index >= 1 && _mapAreas.Contains(index)) _listed.push_back(index);
  }
  const int32_t recommended = FindRecommended();
  // FillLine appends one mark for each line, so clearing here keeps _selects in step with _listed.
  // SetSubAreaActive pairs the two by position.
  _selects.clear();
  FillRows(_gridAreaInfos, _protoAreaInfos, _listed,
           [&](const Ref<Object>& line, int32_t index) { FillLine(line, index, index == recommended); });
  const bool hasChosen = IsAllowed(_ownChoice) && std::ranges::count(_listed, _ownChoice) > 0;  // even if full by now
  // Falls back from his own choice to the recommended area, then to the assigned one. With no
  // choice, nothing open and a limit of 3, area 3 is marked; with a limit of -1, none is.
  const int32_t chosen = hasChosen ? _ownChoice : recommended != 0 ? recommended : _limitArea;
  SetSubAreaActive(chosen);
  // ShowSelectArea returns early for an area that the server doesn't know, and would then leave
  // the button as it was.
  _btnSubmit->SetActive(false);
  ShowSelectArea(chosen);
}

void PanelSelectArea::FillLine(const Ref<Object>& line, int32_t index, bool isRecommended) {
  const AreaInfo& area = _mapAreas.At(index);
  // The first match wins, so an area that is both locked and full reads as locked.
  const char* name = isRecommended       ? "SELECT_AREA_INFO_RECOMMENT"
                     : !IsAllowed(index) ? "SELECT_AREA_INFO_LOCK"
                     : area.IsFull()     ? "SELECT_AREA_INFO_FULL"
                                         : "SELECT_AREA_INFO";
  const std::string places = isRecommended   ? "[00ff00]{0}/{1}[-]"
                             : IsOpen(index) ? "{0}/{1}"
                                             : Localization::Get("SELECT_AREA_INFO_CITY_NUMBER_ERROR");
  line->FindDeep("lbName")->Get<Label>()->SetText(Format(Localization::Get(name), index));
  line->FindDeep("lbRegion")->Get<Label>()->SetText(TerrainDatabase::SubAreaDis().areaDepictInfo.At(index).name);
  line->FindDeep("lbCondition")->Get<Label>()->SetText(Format(places, area.FreePlaces(), area.maxNum));
  _selects.push_back(line->Find("select"));
  _selectArea->SetOpen(index, IsOpen(index));
}

// A limit of -1 leaves every area free to choose; a limit of 3 allows only area 3.
bool PanelSelectArea::IsAllowed(int32_t index) const { return _limitArea == -1 || _limitArea == index; }

bool PanelSelectArea::IsOpen(int32_t index) const {
  const AreaInfo* area = _mapAreas.Find(index);
  return area && !area->IsFull() && IsAllowed(index);
}

int32_t PanelSelectArea::FindRecommended() const {
  // An area that isn't open counts as having no room. It can still come out as the best when none
  // is open, hence the test for room below.
  const auto room = [this](int32_t index) { return IsOpen(index) ? _mapAreas.At(index).FreePlaces() : 0; };
  const auto best = std::ranges::max_element(_listed, {}, room);
  return best != _listed.end() && room(*best) > 0 ? *best : 0;
}

// The choice.

void PanelSelectArea::OnClick(Ref<Object> line) { Choose(_listed.at(RowOf(line).value())); }

void PanelSelectArea::Choose(int32_t index) {
  // A tap on a forbidden area changes neither the mark nor _ownChoice. ShowSelectArea still runs
  // for it and takes the submit button away if the server knows the area.
  if (IsAllowed(index)) SetSubAreaActive(_ownChoice = index);
  ShowSelectArea(index);
}

void PanelSelectArea::SetSubAreaActive(int32_t index) {
  constexpr Color CLEAR{0, 0, 0, 0}, SELECTED{1, 0.8f, 0.2f, 0.5f}, LOCKED{1, 0, 0, 0.5f}, CLOSED{1, 0, 0, 1};
  for (const auto& [area, about] : TerrainDatabase::SubAreaDis().areaDepictInfo) {
    // Areas missing from the server's answer don't count as locked; their colour depends on
    // `available`. Locked goes before selected, so a full area stays red on the picture even while
    // its line is marked.
    const bool isLocked = _mapAreas.Contains(area) && !IsOpen(area);
    _selectArea->SetAreaColor(area, isLocked ? LOCKED : area == index ? SELECTED : about.available ? CLEAR : CLOSED);
  }
  for (size_t i = 0; i < _selects.size(); ++i) _selects[i]->SetActive(_listed[i] == index);
}

void PanelSelectArea::ShowSelectArea(int32_t index) {
  if (_haveCity || !_mapAreas.Contains(index)) return;
  _btnSubmit->SetActive(IsOpen(index));
  // Takes open areas only, so looking at a closed one keeps the last open one here.
  if (IsOpen(index)) _selectIndex = index;
}

void PanelSelectArea::OnAddClick() {
  Monitor::ChooseSection();
  // A recommended area can be submitted without a tap. Storing it as his own keeps it chosen when
  // a refusal rebuilds the list.
  _ownChoice = _selectIndex;
  // Only failure is handled here; success arrives at OnAreaJoinRep through its listener.
  Request<AreaJoinReq, AreaJoinRep>(this, {_selectIndex}).Else([this](int32_t) {
    RequestAreas();  // others may have taken the last place
  });
}

void PanelSelectArea::OnAreaJoinRep(const AreaJoinRep::Data& place) {
  Monitor::Rebirth(BattleRunningSeconds());
  Selector::Instance()->ClearSelection();  // it belongs to the country that he has lost
  TerrainCamera::Instance()->LookAtLogicPos(place.pos);
  OnClose();
}

// The ways out.

void PanelSelectArea::OnLeaveBattle() {
  AskToLeaveBattle("GANG_TIPS", {this, [](int btIndex) {
                                   if (btIndex == 0) SendLeaveBattle();
                                 }});
}

void PanelSelectArea::OnQuitBattlefieldRes(const QuitBattlefieldRes::Data& reply) {
  ShowLeaveReply(reply, "GANG_TIPS");
}

void PanelSelectArea::OnClose() { ClosePopup(this); }

}  // namespace kx
