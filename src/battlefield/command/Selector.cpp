/*
 * Turns taps, swipes and the selection box into a list of picks, and keeps that list current. What
 * was picked is first offered to the listeners of `OnSelecting`; if one of them skips the offer,
 * it has used the picks itself, and the selection stays. Otherwise `Select` moves the marks of the
 * actors and tells of the change. Each frame the values of the picks are refreshed from their
 * actors, while the server is asked for the states of those out of view. Dead objects are let go,
 * and when none is left, a point on the ground takes their place.
 */
#include "battlefield/command/Selector.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/behaviours/BhPick.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/chips/ChipManager.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/bar/PanelPickBox.hpp"
#include "battlefield/command/troops/PanelCapture.hpp"
#include "battlefield/map/frontiers/FrontierLoader.hpp"
#include "battlefield/presenters/Presenter.hpp"
#include "battlefield/selection/PanelActorSelectInfo.hpp"
#include "engine/input/gestures.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

constexpr float NEAR_PIXELS = 20;  // from the first to the second click at the same place

using client::protocol::DelMapObject;
using client::protocol::MapObjectsStateReq;
using client::protocol::MapObjectsStateRes;

Vec2 ScreenPixels() { return World::Current().Service<Screen>().PixelSize(); }

Vec3 GroundUnder(Vec2 screen) {
  return TerrainCamera::WorldPosToLogicPos(TerrainCamera::Instance()->ScreenToGroundPoint(screen));
}

Ray RayThrough(Vec2 screen) { return TerrainCamera::Instance()->RawCamera()->ScreenRay(screen); }

/// What speaks for a pick when several lie under the finger.
struct Claim {
  // Place in the list that is being sorted.
  size_t index;
  bool isActive, isMy;
  float range;
  // None when the pick has no actor; the time then casts no vote.
  std::optional<float> lastTouched;
};

/// A vote between two, which makes no order of three: the standard sorts must not be given it.
bool GoesBefore(const Claim& a, const Claim& b) {
  // The active pick goes behind the others, so that another tap at the same place reaches the next
  // one.
  if (a.isActive != b.isActive) return b.isActive;
  const auto less = [](float x, float y) { return (x < y) - (y < x); };
  const int smaller = less(a.range, b.range);
  const int earlier = a.lastTouched && b.lastTouched ? less(*a.lastTouched, *b.lastTouched) : 0;
  // Own, smaller and touched longer ago count one vote each. An own pick with the larger range
  // that was touched earlier wins by 1 - 1 + 1 = 1. Without times the votes are 1 - 1 + 0 = 0, and
  // the smaller range decides.
  const int votes = (a.isMy - b.isMy) + smaller + earlier;
  return (votes != 0 ? votes : smaller) > 0;
}

/// The circles in which a tap finds things reach over their neighbours. Of several buildings, which never overlap, only
/// the one that the finger is on counts; of one owner's troops of a kind those that lie nearly as close to it.
void DropNeighbours(Picks& hits, const Ray& pickRay) {
  constexpr float OVERLAP = 0.3f;  ///< a part of their radius
  const auto remoteness = [&](const PickInfo& pick) {
    const Vec3 place = TerrainCamera::LogicPosToWorldPos(pick._logicPos);
    // Follows the ray to the height of the pick: from height 100 with a slope of -0.5, a pick at
    // height 20 is reached at 160. The ray must not be level.
    const Vec3 tapped = pickRay.At((place.y - pickRay.origin.y) / pickRay.direction.y);  // aircraft are high up
    // 0 is the centre and 1 the rim, so that large and small circles compare. The range has to be
    // above 0.
    return (tapped - place).Length() / pick._pickRange;
  };
  const auto areAlike = [](const PickInfo& a, const PickInfo& b) {
    return a._id->owner == b._id->owner && a._weaponType == b._weaponType;
  };
  // The erasure moves elements while it runs, so the comparison needs a copy. Hits that were
  // dropped still count in it.
  const Picks all = hits;
  std::erase_if(hits, [&](const PickInfo& pick) {
    const bool isBuilding = Actor::IsBuildingTp(pick._armyType);
    // A troop at 0.8 goes if one like it is at 0.4, as that is below 0.5, but stays if the other
    // is at 0.6. The closest hit never drops out, since nothing is nearer than itself.
    const float far = remoteness(pick) - (isBuilding ? 0 : OVERLAP);
    return std::ranges::any_of(all, [&](const PickInfo& other) {
      return (isBuilding ? Actor::IsBuildingTp(other._armyType) : areAlike(pick, other)) && remoteness(other) < far;
    });
  });
}

/// Plots without a town look as if something could be built or captured there.
void ExplainEmptyPlots(const Vec3& tapped) {
  const auto frontiers = FrontierLoader::Instance();
  const std::string name = frontiers ? frontiers->FreeStartAt(tapped) : "";
  if (!name.empty()) UIManager::ShowErrorMessage(Format(Localization::Get("SELECT_FREE_START"), name), true);
}

}  // namespace

COMPONENT(Selector) {}

void Selector::Start() {
  Gestures& gestures = World::Current().Service<Gestures>();
  gestures.longTapSeconds = 0.25f;
  gestures.OnSimpleTap.Add(this, &Self::HandleOn_SimpleTap);
  gestures.OnDoubleTap.Add(this, &Self::HandleOn_DoubleTap);
  gestures.OnLongTapStart.Add(this, &Self::HandleOn_LongTapStart);
  gestures.OnLongTapEnd.Add(this, &Self::HandleOn_LongTapEnd);
  gestures.OnSwipeStart.Add(this, &Self::HandleOn_SwipeStart);
  gestures.OnSwipe.Add(this, &Self::HandleOn_Swipe);
  gestures.OnSwipeEnd.Add(this, &Self::HandleOn_SwipeEnd);
  SocketWorker::AddProtListener<DelMapObject>(this, &Self::OnDelMapObject);
  SocketWorker::AddProtListener<MapObjectsStateRes>(this, &Self::OnMapObjectsStateRes);
}

bool Selector::PickBlocked() const { return UIManager::Popuping() || !_enablePick; }

// Offering and selecting.

void Selector::SetMultiSelections(Picks picks) {
  // An empty list changes nothing; `ClearSelection` is the way to let go.
  if (picks.empty()) return;
  EventBroadcast offer;
  OnSelecting(picks, offer);
  // Only a tap can be taken in this sense. Offers from elsewhere, such as the box, reset the flag.
  _wasTapTaken = _tapping && offer.Skipped();
  if (!offer.Skipped()) Select(std::move(picks));
}

void Selector::Select(Picks picks) {
  // The old marks go before the new ones come, so that an actor in both selections ends up marked.
  MarkActors(false);
  _selections = std::move(picks);
  MarkActors(true);
  _lostSelectionUntil = 0;
  OnSelectionChange();
}

void Selector::ClearSelection() {
  CommandManager::Instance()->StopWaiting();
  Select({PickInfo{._logicPos = GroundUnder(ScreenPixels() / 2)}});
}

// For a tap this is the ground under the finger, even if an object was hit. For picks from
// elsewhere it is the place of the first one.
Vec3 Selector::TargetPointOf(const Picks& offered) const {
  return _tapping || offered.empty() ? GroundUnder(_pickScreenPos) : offered.front()._logicPos;
}

void Selector::MarkActors(bool selected) const {
  for (const PickInfo& pick : _selections) {
    if (const auto actor = pick.FindActor()) actor->SetIsSelected(selected);
  }
}

void Selector::Sort(Picks& picks) const { _sortor ? _sortor(picks) : DefaultSortor(picks); }

void Selector::DefaultSortor(Picks& selectList) const {
  const PickInfo* active = ActiveSelection();
  std::vector<Claim> claims;
  for (const PickInfo& pick : selectList) {
    const auto actor = pick.FindActor();
    const Claim claim{claims.size(), active && active->_id == pick._id, pick.IsMy(), pick._pickRange,
                      actor ? std::optional(actor->LastSelectedTime) : std::nullopt};
    // Insertion from the back: a claim moves forward while it beats its neighbour. This ends after
    // at most one step for each claim already placed, even where the votes run in a circle.
    auto place = claims.end();
    while (place != claims.begin() && GoesBefore(claim, place[-1])) --place;
    claims.insert(place, claim);
  }
  Picks sorted;
  for (const Claim& claim : claims) sorted.push_back(std::move(selectList[claim.index]));
  selectList = std::move(sorted);
}

// Taps.

void Selector::HandleOn_SimpleTap(const Gesture& gesture) {
  // The test for the second click needs the place and time of the former tap, so it has to come
  // before both are overwritten.
  if (PickBlocked() || IsTargetAgain(gesture.position)) return;
  _pickScreenPos = gesture.position;
  _pickTime = World::Current().GameTime();
  const auto flagged = Presenter::Pick(RayThrough(_pickScreenPos));
  // The panel opens only while nobody listens for a selection; otherwise the tap goes on to the
  // listeners as a possible target.
  if (flagged && OnSelecting.IsEmpty() && !GameLobbyManager::IsTeachBattle) {
    return OpenPopup<PanelCapture>({.isDimming = false})->Init(flagged);
  }
  const std::vector<Picks> things = ThingsAt(_pickScreenPos);
  // Tells `TargetPointOf` and `TargetsOf`, which listeners may call during the offer, that the
  // finger's position counts. It must be reset right after it.
  _tapping = true;
  things.empty() ? PickGround(_pickScreenPos) : SetMultiSelections(things.front());
  _tapping = false;
  if (things.empty() && !_wasTapTaken) ExplainEmptyPlots(GroundUnder(_pickScreenPos));
}

/// The second of two slow clicks, of which a command has taken the first one: it would let go of who has got the order.
bool Selector::IsTargetAgain(Vec2 screenPos) const {
  constexpr double DOUBLE_CLICK = 0.5;
  // After a tap that a command took, a click 0.4 seconds later and 12 pixels away is swallowed. If
  // something listens for a selection again, the click goes through, as it may be the next target.
  return _wasTapTaken && OnSelecting.IsEmpty() && World::Current().GameTime() - _pickTime <= DOUBLE_CLICK &&
         (screenPos - _pickScreenPos).Length() <= NEAR_PIXELS;
}

/// From afar that is the badges of places, which lie over the chips of troops; from near the flags of ruins, and what
/// stands on the ground. Who taps a badge again gets what it hides.
std::vector<Picks> Selector::ThingsAt(Vec2 screenPos) const {
  const Ray ray = RayThrough(screenPos);
  Picks badges, models;
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    const auto presenter = actor->IsVisible() ? actor->PresenterAs<Presenter>() : nullptr;
    if (presenter && presenter->IsBadgeHit(ray) && !IsOnlySelection(id)) badges.push_back(PickInfo::Of(*actor));
    const auto pickable = actor->GetObject().Get<BhPick>();
    if (auto hit = pickable ? pickable->HitTest(ray, 0) : std::nullopt) models.push_back(std::move(*hit));
  }
  // Only the models are thinned out; badges are left as they were hit.
  DropNeighbours(models, ray);

  std::vector<Picks> things;
  const auto add = [&](Picks found) {
    Sort(found);  // a command's sorter may leave none
    for (PickInfo& pick : found) things.push_back({std::move(pick)});
  };
  // The order of these steps is the order of precedence, as a tap offers just the first entry. A
  // pile of chips stays one entry with all its picks, while the other things get an entry each.
  add(std::move(badges));
  if (Picks pile = ChipManager::Instance()->Pick(ray); !pile.empty()) things.push_back(std::move(pile));
  if (const auto flagged = Presenter::Pick(ray)) add({PickInfo::Of(*flagged)});
  add(std::move(models));
  return things;
}

// During a tap this is everything under the finger, from front to back, so that a command can
// choose a fitting target that lies behind the first thing. Otherwise, or if nothing is there, it
// is what was offered.
Picks Selector::TargetsOf(const Picks& offered) const {
  Picks targets;
  for (const Picks& thing : _tapping ? ThingsAt(_pickScreenPos) : std::vector<Picks>())
    targets.insert(targets.end(), thing.begin(), thing.end());
  return targets.empty() ? offered : targets;
}

bool Selector::IsOnlySelection(const MapObjId& id) const {
  return _selections.size() == 1 && _selections.front()._id == id;
}

void Selector::PickGround(Vec2 scrPos) { SetSingleSelection({._logicPos = GroundUnder(scrPos)}); }

void Selector::HandleOn_DoubleTap(const Gesture& gesture) {
  const PickInfo* first = ActiveSelection();
  // The ground has to be ruled out here, since `Relation` throws without an id.
  if (PickBlocked() || _wasTapTaken || !first || !first->_id) return;
  if ((gesture.position - _pickScreenPos).Length() > NEAR_PIXELS) return;
  if (!IsFriendly(first->Relation())) return;
  if (Picks group = GetAllTheSameGroupPickInfos(*first); group.size() > 1) {
    Run(WaitAndSetMultiSelections(std::move(group)));
  }
  if (const auto actor = first->FindActor(); actor && actor->IsVisible()) OnActorDoubleTap(actor);
}

Task Selector::WaitAndSetMultiSelections(Picks infos) {
  co_await Frames(2);
  PanelActorSelectInfo::SelectOneByOne(std::move(infos));
}

Picks Selector::GetAllTheSameGroupPickInfos(const PickInfo& info) const {
  const DiplomacyType relation = info.Relation();
  Picks group;
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    if (!actor->Exposed() || !actor->IsTroop()) continue;
    // Compares the relation and not the owner, so troops of several owners who stand alike to the
    // player form one group.
    if (actor->WeaponType() != info._weaponType || actor->Relation() != relation) continue;
    PickInfo& pick = group.emplace_back(PickInfo::Of(*actor));
    pick._name = actor->GetObject().name;
    // With the same value for all, the vote on range is a draw in the sorting, and ownership and
    // time decide.
    pick._pickRange = -1;
    pick._pickedInScene = false;
  }
  Sort(group);
  return group;
}

// The box, and swipes. What has begun also ends while picking is blocked, or it would go on for ever.

bool Selector::IsBoxOpen() const { return _panelSelBox && _panelSelBox->IsRunning(); }

void Selector::HandleOn_LongTapStart(const Gesture& gesture) {
  if (PickBlocked() || IsBoxOpen()) return;
  // Made on the first long tap and kept for later ones.
  if (!_panelSelBox) {
    const auto root = UIManager::AddFlatPanel(UIManager::Instance()->_anchorLeftBottom, "Panels", "panelPickbox");
    _panelSelBox = root->Get<PanelPickBox>();
  }
  _panelSelBox->Show(gesture.position);
}

void Selector::HandleOn_LongTapEnd(const Gesture& gesture) {
  // Lifting one of several fingers leaves the box open.
  if (gesture.touches == 0 && IsBoxOpen()) _panelSelBox->Hide(false);
}

void Selector::HandleOn_SwipeStart(const Gesture& gesture) {
  // A swipe that begins while picking is blocked never sets `_swiping`, so its later moves and its
  // end are ignored as well.
  if (PickBlocked() || _swiping) return;
  _swiping = true;
  if (IsBoxOpen()) return _panelSelBox->SetBox(gesture.position);
  EventBroadcast offer;
  OnSwipeStart(gesture, offer);
}

void Selector::HandleOn_Swipe(const Gesture& gesture) {
  if (PickBlocked() || !_swiping) return;
  if (IsBoxOpen()) return _panelSelBox->SetBox(gesture.position);
  EventBroadcast offer;
  OnSwipe(gesture, offer);
  // The camera follows only if no listener has claimed the swipe.
  if (!offer.Skipped()) TerrainCamera::Instance()->SwipeCamera(gesture);
}

void Selector::HandleOn_SwipeEnd(const Gesture& gesture) {
  if (!std::exchange(_swiping, false)) return;
  if (IsBoxOpen()) return _panelSelBox->Hide(!PickBlocked());
  EventBroadcast offer;
  OnSwipeEnd(gesture, offer);
  if (!offer.Skipped()) TerrainCamera::Instance()->SwipeCameraEnd(gesture);
}

/// One is enough for a capture, and an order to all would call it off.
bool Selector::IsSentToCapture(const PickInfo& troop) {
  const auto* orders = troop.QueuedOrders();
  // Only the order at the head of the queue counts, and it may be read only once the queue is
  // known not to be empty.
  return orders && !orders->IsEmpty() && orders->First().eventType == client::protocol::ExecuteListBean::Capture;
}

void Selector::SelectAllVisibleTroops(float hiddenAtTop) {
  CommandManager::Instance()->StopWaiting();
  // Heights count from the bottom edge: on a screen of 1920 by 1080 with 100 hidden, the box
  // reaches up to 1920 and 980.
  BoxPickTroops({}, ScreenPixels() - Vec2{0, hiddenAtTop}, true, true);
}

void Selector::BoxPickTroops(Vec2 bl, Vec2 tr, bool bLogic2d, bool playerOnly) {
  const auto isInside = [&](Vec3 place) {
    // Judges aircraft by the ground below them instead of by where they are seen.
    if (bLogic2d) place.y = 0;
    const Vec3 at = TerrainCamera::Instance()->LogicPosToScreen(place);
    // The test of z leaves out what lies behind the camera. Places exactly on the edge are
    // outside.
    return at.z > 0 && at.x > bl.x && at.x < tr.x && at.y > bl.y && at.y < tr.y;
  };
  const bool takesAllOwn = GameLobbyManager::IsTeachBattle;  // a beginner can't miss
  Picks picks;
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    // After a zoom it takes a while until all that came into view are marked as exposed. The player's own always are.
    if (!actor->IsTroop() || !(actor->Exposed() || actor->IsMy())) continue;
    // Own troops drop out while they occupy something. Those of others drop out if only the
    // player's are wanted, or in the teaching battle, where the size of the box doesn't matter
    // either.
    if (actor->IsMy() ? actor->HasState(MapObjState::Occupying) : playerOnly || takesAllOwn) continue;
    const PickInfo pick = PickInfo::Of(*actor);
    if (playerOnly && IsSentToCapture(pick)) continue;
    if (takesAllOwn || isInside(actor->TransformPosLogic())) picks.emplace_back(pick)._pickRange = 0;
  }
  PutShipsLast(picks);
  // Goes through the offer like a tap, so a listener may take the group instead of having it
  // selected.
  SetMultiSelections(std::move(picks));
}

// Keeping the picks current.

void Selector::Frame() {
  _syncCD -= World::Current().FrameTime();
  const bool isSyncFrame = _syncCD < 0;
  if (isSyncFrame) _syncCD = STATE_SYNC_CD;

  List<MapObjId> outOfView, dead;
  for (auto pick = _selections.rbegin(); pick != _selections.rend(); ++pick) {
    if (const auto actor = pick->FindActor()) {
      // The `|=` evaluates its right side in any case. With a short-circuiting `||` the first
      // change would keep the later values from being copied. Name and number are copied without
      // counting as a change.
      _stateDirty |= std::exchange(pick->_state, actor->StateValue()) != actor->StateValue();
      _stateDirty |= std::exchange(pick->_hp, actor->Hp()) != actor->Hp();
      _stateDirty |= std::exchange(pick->_gangId, actor->GangId()) != actor->GangId();
      pick->_name = actor->InstName();
      pick->_num = actor->Attr().curNum;
    } else if (pick->_id && isSyncFrame) {
      outOfView.Add(*pick->_id);
    }
    // Judged by the stored state, so it also finds those out of view once the server's answer has
    // come.
    if (pick->_id && MapObjState::Has(pick->_state, MapObjState::DEAD)) dead.Add(*pick->_id);
  }
  // Only after the loop, as it erases from the list that the loop walks through.
  if (!dead.IsEmpty()) LetGo(dead);  // the server removes them only after the time of their death
  if (!outOfView.IsEmpty()) SocketWorker::Send<MapObjectsStateReq>({.mapobjects = outOfView});
  // Without a listener the flag stays set, and a later listener still hears of the change.
  if (!_stateDirty || OnSelectionStateChange.IsEmpty()) return;
  _stateDirty = false;
  OnSelectionStateChange();
}

// The selection may have changed since the request, so the answer is matched by id and states of
// other objects are ignored.
void Selector::OnMapObjectsStateRes(const MapObjectsStateRes::Data& reply) {
  for (PickInfo& pick : _selections) {
    const int32_t* state = pick._id ? reply.mapobjectStates.Find(*pick._id) : nullptr;
    if (state) _stateDirty |= std::exchange(pick._state, *state) != *state;
  }
}

void Selector::LetGo(const List<MapObjId>& lost) {
  constexpr double SECONDS_TO_NOTICE = 5;
  const auto isGone = [&](const PickInfo& pick) { return pick._id && lost.Contains(*pick._id); };
  // The marks come off while the picks are still in the list, which is where the actors are found.
  for (const PickInfo& pick : _selections) {
    if (const auto actor = isGone(pick) ? pick.FindActor() : nullptr) actor->SetIsSelected(false);
  }
  // Passes the test itself, because the running command keeps its own list of executors.
  CommandManager::Instance()->DropExecutors(isGone);
  const bool hasLost = std::erase_if(_selections, isGone) > 0;
  if (!_selections.empty()) {
    _stateDirty |= hasLost;  // those that are left may have more commands in common
    return;
  }
  ClearSelection();
  if (!hasLost) return;
  // Has to follow `ClearSelection`, which sets the time back to 0. The listeners are then told a
  // second time, now with the time in place: a loss at 100 is shown as such until 105.
  _lostSelectionUntil = World::Current().GameTime() + SECONDS_TO_NOTICE;
  OnSelectionChange();
}

}  // namespace kx
