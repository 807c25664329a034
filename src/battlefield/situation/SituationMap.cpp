/*
 * Shows who holds a battlefield, how territories voted, and details of a tapped one. `Wake` builds
 * the picture from the stored snapshot; `Show` takes the current holders, sets the icons and
 * starts `FillColor`, which repaints what differs and stores the result. A tap goes through
 * `OnMapClick` and `Select` to the server, and the answer fills the pop-up in
 * `OnCityBelongInfoRes`. `_cities` should be there before `ShowVote`, which consults it, and
 * `_lastTerId` ties answers, pop-up and camera to the current choice.
 */
#include "battlefield/situation/SituationMap.hpp"

#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/situation/PanelSituationPopupMenu.hpp"
#include "battlefield/situation/SitutationManager.hpp"
#include "battlefield/situation/battle_map.hpp"
#include "engine/ui/meaning.hpp"
#include "protocol/coordinates.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using ls::protocol::situation::CityBelongInfoReq;
using ls::protocol::situation::CityBelongInfoRes;
using ls::protocol::situation::TerritoryOwner;

// The list is empty before the first object is destroyed, so it can be filled again right away.
void DestroyAll(std::vector<Ref<Object>>& objects) {
  for (const auto& object : std::exchange(objects, {})) object->Destroy();
}

}  // namespace

COMPONENT(SituationMap) {
  Bind<&Self::_texMapBG, &Self::_texMap, &Self::_texHighlight, &Self::_spMap, &Self::_transLeftBottom,
       &Self::_vote_voteBox, &Self::_spMyLocation, &Self::_protoItem, &Self::_protoNpcCity, &Self::_protoGang,
       &Self::_protoMonument, &Self::_protoMiracle, &Self::_ProtoSurrenders, &Self::_spVoteYes, &Self::_spVoteNo,
       &Self::_popUpMenu, &Self::_popUpLines, &Self::OnMapClick>(type);
}

void SituationMap::Wake() {
  if (!SitutationManager::Instance()) return;  // outside of battles there is no country to show
  _texMapBG->SetTexture(LoadBattleMap());
  InitTextureInfo();
  SetMyViewPort();
}

// The data must be loaded before it is copied. `FillColor` needs the image made here, so this has
// to run before `Show`.
void SituationMap::InitTextureInfo() {
  const auto manager = SitutationManager::Instance();
  manager->LoadSituationData();
  _situationData = *manager->SituationData;
  _image.emplace(manager->SubAreaCuts, _situationData);
  _texMap->SetTexture(Texture::Make(_image->Picture()));
}

void SituationMap::SetMyViewPort() {
  constexpr float CAMERA_BOX_WIDTH_MIN = 40, CAMERA_BOX_HEIGHT_MIN = 30;
  const auto camera = TerrainCamera::Instance();
  const Rect seen = camera->CalculateVisibleRectInLogic();
  // The box has a least size, to stay visible when the camera is close: a view of 25 by 35 cells
  // is drawn as 40 by 35.
  _spMyLocation->SetSize({std::max(std::trunc(seen.width / CELL_SIDE), CAMERA_BOX_WIDTH_MIN),
                          std::max(std::trunc(seen.height / CELL_SIDE), CAMERA_BOX_HEIGHT_MIN)});
  const float side = _texMap->Width();
  const Vec3 place = PlaceOnBattleMap({camera->TargetLogicPos().x, camera->TargetLogicPos().z}, side);
  // Keeps the box from leaving the map at its right and upper edges.
  _spMyLocation->GetObject().Parent()->SetPosition({std::min(place.x, side), std::min(place.y, side), 0});
}

// Holders.

void SituationMap::Show(const SituationImage::Holders& cities) {
  _cities = cities;
  _spMap->SetActive(true);
  PlaceIcons();
  // An earlier painting may still be under way with older holders. It is stopped first, so that
  // two don't work on the same image; the new one finds what is left to do from what the image
  // shows.
  StopTasks();
  Run(FillColor());
}

// Spreads the work over frames, four territories in each: ten changes take three. The texture is
// updated before each pause, so an interrupted run leaves it equal to the image.
Task SituationMap::FillColor() {
  constexpr size_t IN_A_FRAME = 4;
  const std::vector<int32_t> changes = _image->FindChanges(_cities);
  // `_isPainting` is still set when the run before was stopped halfway. Then this one goes on even
  // without changes, because the waiting has to be ended and the picture saved.
  if (changes.empty() && !_isPainting) co_return;
  _isPainting = true;
  UIManager::BeginWaiting(this, UIWaitingEndType::Never);
  for (size_t first = 0; first < changes.size(); first += IN_A_FRAME) {
    for (size_t i = first; i < std::min(first + IN_A_FRAME, changes.size()); ++i) _image->Paint(changes[i], _cities);
    _texMap->GetTexture()->Update(_image->Picture());
    co_await NextFrame();
  }
  _isPainting = false;
  UIManager::EndWaiting(this);
  // Saved only when everything is painted, so that the stored picture and the stored holders
  // belong together.
  SaveSnapshot();
}

void SituationMap::SaveSnapshot() {
  const std::string png = _image->Picture().EncodePng();
  _situationData.colorArray = Bytes(png.begin(), png.end());
  _situationData.situationMap = _cities;
  SitutationManager::Instance()->SituationData = _situationData;
  SitutationManager::Instance()->SaveSituationData();
}

void SituationMap::PlaceIcons() {
  DestroyAll(_icons);
  for (const auto& [terId, cut] : SitutationManager::Instance()->SubAreaCuts) {
    if (const auto proto = IconOf(terId)) _icons.push_back(Place(proto, terId));
  }
}

// A territory that the server doesn't list can still have an icon, if the map's own description
// marks it as special. For a listed one the kind of city decides, and an empty result means no
// icon.
Ref<Object> SituationMap::IconOf(int32_t terId) const {
  constexpr int64_t SPECIAL_CITY = 10;
  const uint8_t* holder = _cities.Find(terId);
  if (!holder) {
    const auto* about = TerrainDatabase::SubAreaDis().terDepictInfo.Find(terId);
    return about && about->belong == SPECIAL_CITY ? _protoNpcCity : nullptr;
  }
  switch (TerritoryOwner::Of(*holder).city) {
    case TerritoryOwner::CITY_TYPE_CAPITAL:
    case TerritoryOwner::CITY_TYPE_NEWBIE_SURRENDERS:
      return _protoItem;
    case TerritoryOwner::CITY_TYPE_GANG:
      return _protoGang;
    case TerritoryOwner::CITY_TYPE_MONUMENT:
      return _protoMonument;
    case TerritoryOwner::CITY_TYPE_MIRACLE:
      return _protoMiracle;
    case TerritoryOwner::CITY_TYPE_SURRENDERS:
      return _ProtoSurrenders;
    default:
      return {};
  }
}

Vec3 SituationMap::PlaceOf(int32_t terId) const { return PlaceOnBattleMap(CityPos(terId), _texMap->Width()); }

Ref<Object> SituationMap::Place(const Ref<Object>& proto, int32_t terId, const Vec3& offset) const {
  const auto copy = Object::Copy(proto, _transLeftBottom);
  copy->SetActive(true);
  copy->SetPosition(PlaceOf(terId) + offset);
  return copy;
}

// Votes.

void SituationMap::ShowVote(const VoteRecord& vote) {
  constexpr int32_t OF_CHAMPIONS = 1, ALWAYS_OPEN = 2;
  // Kept even if nothing is shown now, since the pop-up later reads the choices, the state and the
  // total from it.
  _vote = vote;
  if (vote.voteType != ALWAYS_OPEN && vote.voteState == 0) return;
  // A vote of champions leaves the box as it is, but its choices still appear on the map.
  if (vote.voteType != OF_CHAMPIONS) _vote_voteBox->SetActive(true);
  SetVoteDistributeinMap(vote.layoutMap);
}

void SituationMap::SetVoteDistributeinMap(const Map<int32_t, int32_t>& vote) {
  // An empty record leaves the present marks standing; they are replaced only when there are new
  // ones.
  if (vote.IsEmpty()) return;
  DestroyAll(_voteList);
  for (const auto& [terId, choice] : vote) {
    const uint8_t* holder = _cities.Find(terId);
    // Territories that have surrendered get no mark, whatever the record holds for them.
    if (holder && TerritoryOwner::Of(*holder).relation == TerritoryOwner::TYPE_SYRRENDERS) continue;
    if (choice != PanelSituationPopupMenu::Approve && choice != PanelSituationPopupMenu::Oppose) continue;
    _voteList.push_back(Place(choice == PanelSituationPopupMenu::Approve ? _spVoteYes : _spVoteNo, terId, {6, 5, 0}));
  }
}

// The tapped territory.

/// The second click of a double click doesn't take the choice back.
void SituationMap::OnMapClick() {
  ActOnce(_texMap->GetObject());
  const Vec2 touch = World::Current().Service<Screen>().CurrentTouch()->position;
  // Turns the touch into parts of the map's side, from its bottom left corner: 256 units to the
  // right on a map 1024 wide gives 0.25.
  const Vec3 posTex = _transLeftBottom->ToLocal({touch.x, touch.y, 0}) / _texMap->Width();
  const auto tapped = _image->FindTerritory({posTex.x, posTex.y}, TerrainDatabase::Map()._width);
  // Tapping the chosen territory again clears the choice, as does tapping where there is no
  // territory.
  Select(tapped == _lastTerId ? std::nullopt : tapped);
}

// Hides the pop-up until the answer for the new choice arrives, so it never shows the old lines
// beside the new highlight.
void SituationMap::Select(std::optional<int32_t> terId) {
  _lastTerId = terId;
  _popUpMenu->SetActive(false);
  _texHighlight->GetObject().SetActive(terId.has_value());
  if (!terId) return;
  _texHighlight->SetTexture(Texture::Make(_image->Highlight(*terId)));
  Tell<CityBelongInfoReq>({*terId});
}

void SituationMap::OnCityBelongInfoRes(const CityBelongInfoRes::Data& holder) {
  // Drops an answer that comes after another territory was tapped or the choice was cleared.
  if (holder.terId != _lastTerId) return;
  PanelSituationPopupMenu::Items items;
  const auto add = [&](const char* key, const Text& name) {
    if (!name.IsEmpty()) items.emplace_back(key, NameToShow(name));
  };
  add("SITUATION_CITY", holder.cityName);
  add("SITUATION_ROLE", holder.roleName);
  add("SITUATION_GANG", holder.gangName);
  const Vector2D pos = CityPos(holder.terId);
  // This line is always there and must come last, as the vote is put before the last item.
  items.emplace_back("SITUATION_X", Format("{0}[ffcc33]  Y  [-]{1}", ShownCoordinate(pos.x), ShownCoordinate(pos.y)));

  const int32_t* choice = _vote.layoutMap.Find(holder.terId);
  const int32_t votenum = holder.curPlayerVoteVnt;
  // Cuts the percentage to one decimal: 1 voice of 3 gives 1000 / 3 = 333 and so 33.3. The wide
  // integer keeps the product from overflowing, and a total of 0 counts as 1.
  const float votel = static_cast<float>(int64_t(votenum) * 1000 / std::max(1, _vote.totalVoterCnt)) / 10;
  _popUpMenu->SetActive(true);
  // A territory without an entry counts as not having voted. The vote line needs both some weight
  // and a vote that is on.
  _popUpLines->InitData(items, votenum, votel, choice ? *choice : 0, votenum > 0 && _vote.voteState != 0,
                        {this, &Self::OnLineClick});
  ShowPopUpMenu();
}

// Needs a chosen territory, which the caller has checked. The lines are new, so the layout is
// settled before their size is read, and the slide gets its ends before the tweens restart.
void SituationMap::ShowPopUpMenu() {
  World::Current().Service<Screen>().Settle();
  const Vec3 place = PlaceOf(*_lastTerId);
  const Vec2 size = _popUpLines->GetObject().Get<Widget>()->Size();
  const Vec2 offset = PopUpOffset({place.x, place.y}, size, _texMap->Width(), UIManager::isWideScreen());
  const auto slide = _popUpMenu->Get<TweenPosition>();
  slide->from = place;
  slide->to = place + Vec3{offset.x, offset.y, 0};
  for (const auto& tween : _popUpMenu->GetAll<Tween>()) tween->Restart();
}

// Moves the pop-up off its territory, away from near edges. On a map of 1000 with a size of 200 by
// 100 and no wide screen, the limits are 150 and 780 across, 110 and 890 upwards. A place at (100,
// 50) gives (103, 53), one at (100, 500) gives (120, 0). In the middle it goes below, by (0, -70),
// so the offset is never zero both ways.
Vec2 SituationMap::PopUpOffset(Vec2 place, Vec2 size, float texWidth, bool isWideScreen) {
  constexpr float STRAIGHT_GAP = 20, CORNER_GAP = 3;
  const float left = size.x - 50, right = texWidth - size.x - (isWideScreen ? 120 : 20);
  const float bottom = size.y + 10, top = texWidth - size.y - 10;
  const float across = place.x < left ? 1 : place.x > right ? -1 : 0;
  const float along = place.y < bottom ? 1 : place.y > top || across == 0 ? -1 : 0;
  const float gap = across != 0 && along != 0 ? CORNER_GAP : STRAIGHT_GAP;
  return {across * (std::trunc(size.x / 2) + gap), along * (std::trunc(size.y / 2) + gap)};
}

// Tells by its result whether there was a choice; without one the camera stays where it is.
bool SituationMap::LookAtSelection() const {
  if (!_lastTerId) return false;
  TerrainCamera::Instance()->LookAtLogicPos(CityPos(*_lastTerId));
  return true;
}

// The number of the line doesn't matter: a tap on any of them leads to the territory. The camera
// is moved before the map closes.
void SituationMap::OnLineClick(int32_t) {
  LookAtSelection();
  ClosePopup(this);
}

}  // namespace kx
