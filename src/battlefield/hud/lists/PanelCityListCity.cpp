/*
 * Shows a list in three steps, areas, centres and annexes, filled from server answers. A tap on a
 * row's button stores the row's index and the wished layer in _curLayer, then sends a request; the
 * screen changes when the answer reaches UpdateLayer. That method lowers _curLayer to what the
 * data still allow, and ShowLines takes it over into _lastLayer and fills the rows. The indices
 * point into sorted lists, so when a new list of areas comes while one is open, Follow has to find
 * the opened entry again.
 */
#include "battlefield/hud/lists/PanelCityListCity.hpp"

#include <algorithm>

#include "app/session/SocketWorker.hpp"
#include "base/format.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/hud/lists/listed.hpp"
#include "resources/Localization.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

using namespace listed;
using namespace ls::protocol::globallist;

constexpr int64_t HOUR = 3600;

// Gives a pointer into the area's own list, good only as long as that list is left alone. Null
// means that no city leads the area.
const CityListAreaCenter* CityIn(const CityListArea& area) {
  if (area.type != CityListArea::City || area.centers.IsEmpty()) return nullptr;
  const CityListAreaCenter& first = area.centers[0];  // cities are sorted to the front
  return ActorKinds::IsCity(ArmyTypeOf(first.weapType)) ? &first : nullptr;
}

/// An area without a city is known by any of its centres.
bool AreSame(const CityListArea& one, const CityListArea& other) {
  constexpr auto ID = &CityListAreaCenter::id;
  const CityListAreaCenter *city = CityIn(one), *otherCity = CityIn(other);
  // The two negations compare only whether there is a city: an area that has gained or lost its
  // city counts as another one.
  if (one.type != other.type || !city != !otherCity) return false;
  if (city) return city->id == otherCity->id;
  if (one.centers.IsEmpty()) return other.centers.IsEmpty();
  // One shared centre is enough: ids 1 and 2 match 2 and 3, but not 3 and 4.
  return std::ranges::find_first_of(one.centers, other.centers, {}, ID, ID) != one.centers.end();
}

void ShowArea(Object& line, const CityListArea& area) {
  const auto [key, sprite] = area.type == CityListArea::City   ? std::pair("CityList_CityArea", "cityList_cityArea")
                             : area.type == CityListArea::Gang ? std::pair("CityList_GangCity", "cityList_GangArea")
                                                               : std::pair("CityList_NoOwnerArea", "cityList_noArea");
  const CityListAreaCenter* city = CityIn(area);
  LabelIn(line, "lbl_name").SetText((city ? NameToShow(city->name) : "") + Localization::Get(key));
  SpriteIn(line, "spr_area").SetSprite(sprite);
  ShowIn(line, "spr_capital", city && city->isCapital);
}

/// The text and the sprite of what a building is busy with.
std::pair<std::string, std::string> FigureOf(const BuildShowInfo& show, int64_t hoursLeft) {
  // Only Time uses hoursLeft. Progress with 3 and 5 gives 3/5, and a type that isn't listed gives
  // two empty strings.
  switch (show.type) {
    case BuildShowInfo::Time:
      return {Format("<{0}h", hoursLeft), "showType_time"};
    case BuildShowInfo::Progress:
      return {Format("{0}/{1}", show.value1, show.value2), "showType_building"};
    case BuildShowInfo::Loading:
      return {Format("x{0}", show.value1), "showType_loading"};
    case BuildShowInfo::Produce:
      return {Format("{0}/{1}", show.value1, show.value2), "showType_produce"};
    case BuildShowInfo::Transport:
      return {Format("x{0}", show.value1), "showType_transport"};
    case BuildShowInfo::Gain:
      return {Format("+{0}", show.value1), "showType_produce"};
    default:
      return {};
  }
}

template <class Building>
void ShowBuilding(Object& line, const Building& building, const char* nameFormat, int64_t hoursLeft) {
  const auto [figure, sprite] = FigureOf(building.buildState.show, hoursLeft);
  const std::string state = "state_" + building.buildState.Name();
  ShowPicture(line, building.weapType);
  LabelIn(line, "lbl_name").SetText(Format(nameFormat, NameToShow(building.name), building.level));
  SpriteIn(line, "spr_state").SetSprite(state);
  ShowIn(line, "spr_state", SpriteWidget::Has(state));
  LabelIn(line, "lbl_show").SetText(figure);
  SpriteIn(line, "spr_show").SetSprite(sprite);
}

void ShowCentre(Object& line, const CityListAreaCenter& centre) {
  // Rounds up to whole hours: 3600 gives 7199 / 3600 = 1, and 3601 gives 7200 / 3600 = 2.
  ShowBuilding(line, centre, "{0} [FFFAA7]Lv.{1}[-]", (centre.buildState.show.value1 + HOUR - 1) / HOUR);
  ShowIn(line, "spr_capital", centre.isCapital);
  ShowIn(line, "spr_protect", centre.isProtected);
}

void ShowAnnex(Object& line, const AnnexeInfo& annex) {
  // Less than an hour would divide to 0, so 1 is the least: 1800 shows as <1h.
  ShowBuilding(line, annex, "{0} [FDF3D2]Lv.{1}[-]", std::max<int64_t>(1, annex.buildState.show.value1 / HOUR));
}

}  // namespace

COMPONENT(PanelCityListCity) {
  Bind<&Self::_lists, &Self::_layer1, &Self::_layer2, &Self::_empty, &Self::OnLayer1ItemClick, &Self::OnLayer2ItemClick,
       &Self::OnLayer3ItemClick, &Self::OnLayer1Click, &Self::OnLayer2Click>(type);
}

void PanelCityListCity::Wake() {
  SocketWorker::AddProtListener<CityListAreaRes>(this, &Self::OnCityListAreaRes);
  SocketWorker::AddProtListener<CityListAnnexeRes>(this, &Self::OnCityListAnnexeRes);
}

const CityListArea* PanelCityListCity::AreaAt(size_t index) const {
  // An index past the end is a normal case: Follow leaves one when nothing matches, and the list
  // is empty before the first answer.
  return index < _areaData.Size() ? &_areaData[index] : nullptr;
}

const CityListAreaCenter* PanelCityListCity::CentreAt(size_t index) const {
  const Area* area = AreaAt(_layer1_index);
  return area && index < area->centers.Size() ? &area->centers[index] : nullptr;
}

// The server.

void PanelCityListCity::Refresh() { SocketWorker::Send<CityListAreaReq>({}); }

void PanelCityListCity::RequestCityListAnnex() {
  if (const Centre* centre = CentreAt(_layer2_index)) SocketWorker::Send<CityListAnnexeReq>({.id = centre->id});
}

void PanelCityListCity::OnCityListAreaRes(const CityListAreaRes::Data& reply) {
  // The indices, that of a row just tapped included, belong to the former order, so the former
  // list is needed to tell what was opened.
  const List<Area> former = std::exchange(_areaData, reply.areas);
  Sort(_areaData);
  if (_curLayer != Areas && _layer1_index < former.Size()) Follow(former[_layer1_index]);
  UpdateLayer();
  // Comes after UpdateLayer, which may have closed the annexes. This answer renews only the areas,
  // so the annexes are asked for separately.
  if (_curLayer == Annexes) RequestCityListAnnex();
}

/// What the player has won since it was opened may stand before it now. One that he has lost closes.
void PanelCityListCity::Follow(const Area& opened) {
  if (_curLayer == Annexes && _layer2_index < opened.centers.Size()) {
    const MapObjId id = opened.centers[_layer2_index].id;
    // The centre is sought in every area, as it may have passed to another one. The loop writes
    // the members themselves: a centre found in area 0 at row 3 leaves 0 and 3 behind, and the
    // layer stays Annexes.
    for (_layer1_index = 0; _layer1_index < _areaData.Size(); ++_layer1_index) {
      const List<Centre>& centres = _areaData[_layer1_index].centers;
      _layer2_index = static_cast<size_t>(std::ranges::find(centres, id, &Centre::id) - centres.begin());
      if (_layer2_index < centres.Size()) return;
    }
  }
  // Reached when only centres were open, or when the opened centre is gone. An area that still
  // exists shows its centres; otherwise the index equals the size and the list goes back to the
  // areas.
  const auto area = std::ranges::find_if(_areaData, [&](const Area& each) { return AreSame(each, opened); });
  _layer1_index = static_cast<size_t>(area - _areaData.begin());
  _curLayer = area == _areaData.end() ? Areas : Centres;
}

void PanelCityListCity::OnCityListAnnexeRes(const CityListAnnexeRes::Data& reply) {
  _annexData = reply;
  const Centre* centre = CentreAt(_layer2_index);
  if (centre && reply.id == MapObjId()) _annexData.id = centre->id;  // a server may leave it out
  Sort(_annexData.builds);
  UpdateLayer();
}

// The list.

void PanelCityListCity::ResizePanel(int32_t downHeight) {
  LeaveRoomBelow(GetObject(), downHeight);
  UpdateLayer();
}

void PanelCityListCity::UpdateLayer() {
  const Area* area = AreaAt(_layer1_index);
  const Centre* centre = CentreAt(_layer2_index);
  // Annexes without a centre become Centres, and without an area Areas. The dereferences of area
  // and centre below rely on this.
  _curLayer = std::min(_curLayer, !area ? Areas : !centre ? Centres : Annexes);

  _layer1->SetActive(_curLayer >= Centres);
  _layer2->SetActive(_curLayer >= Annexes);
  if (_curLayer == Areas) return ShowLines(_areaData.Size());
  ShowArea(*_layer1, *area);
  if (_curLayer == Centres) return ShowLines(area->centers.Size());
  ShowCentre(*_layer2, *centre);
  // Annexes still held for another centre are not drawn; the list stays empty until the right
  // answer comes.
  ShowLines(_annexData.id == centre->id ? _annexData.builds.Size() : 0);
}

void PanelCityListCity::ShowLines(size_t count) {
  const bool isOtherLayer = std::exchange(_lastLayer, _curLayer) != _curLayer;
  for (size_t layer = 0; layer < _lists.size(); ++layer) _lists[layer]->GetObject().SetActive(layer == _curLayer);
  _empty->SetActive(count == 0);
  World::Current().Service<Screen>().Settle();
  const auto fill = [this](Ref<Object> line, int index) { FillLine(*line, static_cast<size_t>(index)); };
  _lists[_curLayer]->Init(nullptr, static_cast<int>(count), fill, isOtherLayer);
}

void PanelCityListCity::FillLine(Object& line, size_t index) {
  // Goes by _lastLayer because _curLayer is already ahead after a tap, while rows of the old layer
  // may still be filled until the answer comes.
  if (_lastLayer == Areas) {
    const Area& area = _areaData[index];
    const Centre* city = CityIn(area);
    // The type goes along, since areas without a city share the same empty id.
    StandFor(line, area.type, IdentityOf(city ? city->id : MapObjId()));
    ShowArea(line, area);
  } else if (_lastLayer == Centres) {
    StandFor(line, IdentityOf(CentreAt(index)->id));
    ShowCentre(line, *CentreAt(index));
  } else {
    StandFor(line, IdentityOf(_annexData.builds[index].id));
    ShowAnnex(line, _annexData.builds[index]);
  }
}

// Taps. A header stands in no row.

void PanelCityListCity::OnLayer1ItemClick(Ref<Object> line) {
  const Area* area = AreaAt(RowOf(line).value_or(_layer1_index));
  if (const Centre* city = area ? CityIn(*area) : nullptr) SelectAndLook(PickOf(*city));
}

void PanelCityListCity::OnLayer2ItemClick(Ref<Object> line) {
  if (const Centre* centre = CentreAt(RowOf(line).value_or(_layer2_index))) SelectAndLook(PickOf(*centre));
}

void PanelCityListCity::OnLayer3ItemClick(Ref<Object> line) {
  SelectAndLook(PickOf(_annexData.builds[RowOf(line).value()]));
}

void PanelCityListCity::OnLayer1Click(Ref<Object> button) {
  // A button in row 2 opens area 2. The header's button has no row, so the index stays and the
  // list goes back to the areas.
  const auto row = RowOf(button);
  _layer1_index = row.value_or(_layer1_index);
  _curLayer = row ? Centres : Areas;
  Refresh();
}

void PanelCityListCity::OnLayer2Click(Ref<Object> button) {
  const auto row = RowOf(button);
  _layer2_index = row.value_or(_layer2_index);
  _curLayer = row ? Annexes : Centres;
  // The index must be set by now, as the request finds the centre's id through it.
  if (row) return RequestCityListAnnex();
  Refresh();
}

}  // namespace kx
