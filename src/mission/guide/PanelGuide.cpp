/*
 * Plays the guides of the battlefield from rows of the configuration. ProcessPlay runs one step
 * after another as a task, and the target is set through the PointAt functions. Meanwhile Late
 * looks the target up in each frame, moves the frame, covers, box hint and tip to it, and counts
 * the presses. Both sides share the finder, the presses and the mark that the player goes his own
 * way; once that is set, the controls are released and the frame is a mere hint. Whatever Hold
 * locks, End has to release.
 */
#include "mission/guide/PanelGuide.hpp"

#include "analytics/Monitor.hpp"
#include "app/Preference.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/ConfigSets.hpp"
#include "config/mission.hpp"
#include "engine/input/input.hpp"
#include "mission/guide/GuideBoxPick.hpp"
#include "mission/guide/GuidePointer.hpp"
#include "mission/guide/PanelMissionGuide.hpp"
#include "mission/guide/controls.hpp"
#include "mission/guide/guide_map.hpp"
#include "mission/guide/guide_paths.hpp"
#include "mission/tutorial/TeachBattleManager.hpp"
#include "protocol/client.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"
#include "ui/boxes/PanelDialogBox.hpp"

namespace kx {

constexpr float BOX_MARGIN = 40;  ///< around a box that the player is to draw: he may begin it there

COMPONENT(PanelGuide) {
  Bind<&Self::_pointer, &Self::m_CoverLayer, &Self::_covers, &Self::_boxHint, &Self::m_TipLabel_Obj, &Self::OnCoverTap>(
      type);
}

Ref<PanelGuide> PanelGuide::Open() {
  // Must come before the camera is frozen: ending the earlier guide releases the camera and would
  // undo the freezing.
  FinshGuideByTask();
  if (const auto other = PanelMissionGuide::Instance()) other->GetObject().Destroy();  // one hand at a time
  TerrainCamera::Instance()->FreezingCamera(true);
  return UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelGuide")->Get<PanelGuide>();
}

void PanelGuide::Play(int32_t level) {
  const auto guide = Open();
  // Set before the task starts, because Late and RecordProgress read the level while it runs.
  guide->m_Level = level;
  LookFromGuidesLayer(TerrainCamera::Instance()->TargetLogicPos());
  guide->Run(guide->ProcessPlay(level));
}

void PanelGuide::PlayBattleFieldResult() {
  const auto guide = Open();
  guide->Run(guide->ProcessResult());
}

void PanelGuide::FinshGuideByTask() {
  if (Instance()) Instance()->End();
}

void PanelGuide::End() {
  // The locks are on the camera, the selector and the command strip, which outlive this panel.
  // Destroying it without releasing them would leave the player unable to use them.
  Hold(false);
  GetObject().Destroy();
}

void PanelGuide::Gone() {
  // When another guide has already taken over, the strip is its business, and enabling it here
  // would undo its lock.
  if (!Instance()) EnableStripDrag(true);
}

Task PanelGuide::ProcessPlay(int32_t level) {
  constexpr int32_t LAST_STEP = 99, RETIRED_GUIDE = 6;
  static const std::map<std::string, Task (Self::*)(const Step&)> STEP_TYPES = {
      {"1", &Self::executePlayType1},   {"2", &Self::executePlayType2},   {"3", &Self::executePlayType3},
      {"4", &Self::executePlayType4},   {"5", &Self::executePlayType5},   {"6", &Self::executePlayType6},
      {"7", &Self::executePlayType7},   {"8", &Self::executePlayType8},   {"9", &Self::executePlayType9},
      {"10", &Self::executePlayType10}, {"11", &Self::executePlayType11}, {"12", &Self::executePlayType12},
      {"13", &Self::executePlayType13}, {"14", &Self::executePlayType14}, {"15", &Self::executePlayType15},
      {"16", &Self::executePlayType16}};

  TeachBattleManager::OnForceClose();
  // The retired level never enters the loop and goes straight to the end. Otherwise the steps must
  // be numbered from 1 without a gap, since the first missing row ends the guide.
  for (int32_t number = 1; number <= LAST_STEP && level != RETIRED_GUIDE; ++number) {
    const Step* row = ResourceLoader::ConfigSets()._configInputGuide.Get(level, number);
    if (!row) break;
    const auto play = STEP_TYPES.find(row->type.Get());
    // A type without a function skips only this step, unlike a missing row.
    if (play == STEP_TYPES.end()) continue;
    Monitor::GuideStepFinished(number);
    // A copy, because the step is used across many frames while the task waits, and so doesn't
    // depend on the table's row staying in place.
    const Step step = *row;
    co_await (this->*play->second)(step);
    // A step that ended without a press on its target was done in another way. The mark stays for
    // the remaining steps; in the tutorial it isn't set.
    _isOnHisOwn |= !GameLobbyManager::IsTeachBattle && !WasFollowed();
    SetAllNotClick();
    m_TipLabel_Obj->SetActive(false);
    // Starts the guide over: the loop raises 0 to 1 before it looks up the next row.
    if (std::exchange(_isCalledOff, false)) number = 0;
  }
  End();
}

Task PanelGuide::ProcessResult() {
  using namespace guide_paths;
  m_TipLabel_Obj->SetActive(false);
  _shade = 0;  // the victory is to be seen
  // The first path that is shown wins in each frame, so the hand moves to the close button by
  // itself once the reward button has gone.
  PointAtFirst({RESULT_REWARD.Full(), RESULT_CLOSE.Full()});
  co_await Until([] { return !RESULT.Find(); });
  End();
}

void PanelGuide::RecordProgress(const Step& stp) const {
  static const Preference<std::string> LastGuide{"brakmor_guide_level_{0}"};
  // Only rows with a repeat of 0 record their level, separately for each player.
  if (stp.repeat == 0) LastGuide.For(PlayerManager::Instance()->MainPlayer()._id) = std::to_string(m_Level);
}

void PanelGuide::EnableStripDrag(bool isEnabled) {
  const auto ui = UIManager::Instance();
  // The bar may be missing, such as while the battle is being taken down; then there is nothing to
  // switch.
  const auto bar = ui && ui->_anchorBottom ? ui->_anchorBottom->Find("panelCommands(Clone)") : nullptr;
  if (bar) bar->Find(guide_paths::COMMAND_STRIP.inside)->Get<ScrollArea>()->SetEnabled(isEnabled);
}

// What is pointed at.

void PanelGuide::PointBy(std::function<Target()> find) {
  // The finder is asked again in every frame, so a target may appear late, move or be replaced.
  // Everything counted for the old target is reset, or its presses would count for the new one.
  _findTarget = std::move(find);
  m_Actor = nullptr;
  ForgetPresses();
  _secondsMissing = 0;
  _hasLooked = false;
}

void PanelGuide::ForgetPresses() {
  _presses = 0;
  // A finger that is still down is forgotten, too: lifting it is then neither a press on the new
  // target nor a tap beside it.
  _touches.clear();
}

void PanelGuide::PointAtFirst(std::vector<std::string> paths) {
  PointBy([paths = std::move(paths)] {
    for (const std::string& path : paths) {
      if (const auto control = World::Current().FindShown(path)) return Target{control};
    }
    return Target{};
  });
}

void PanelGuide::PointAt(const GuidePath& path) { PointAtFirst({path.Full()}); }

void PanelGuide::PointAtPlace(const Vec3& place) {
  PointBy([place] { return Target{.place = place}; });
}

void PanelGuide::PointAtActor(std::function<bool(const Actor&)> test) {
  PointBy([this, test = std::move(test)] {
    const PickInfo* pick = Selector::Instance()->ActiveSelection();
    const auto selected = pick && pick->_id ? ActorManager::Instance()->TryGetActor(*pick->_id) : nullptr;
    // A fitting actor that the player has selected takes precedence. Otherwise the one found
    // earlier is kept while it is registered, so that the hand doesn't jump between equals; only
    // then is another looked for.
    if (selected && test(*selected)) m_Actor = selected;
    if (!m_Actor || !m_Actor->IsRegistered()) m_Actor = FirstActorWhere(test);
    return m_Actor ? Target{.place = m_Actor->TransformPosLogic()} : Target{};
  });
}

// Showing it.

void PanelGuide::Late() {
  if (_isOnHisOwn && IsUnderWay(m_Level)) return End();
  const Target target = _findTarget ? _findTarget() : Target{};
  // Only a different control resets the count. One that vanishes for some frames and returns keeps
  // its presses, because a missing control leaves the last one remembered.
  if (target.control && std::exchange(_lastControl, target.control) != target.control) ForgetPresses();
  // Reach runs first, then the old hole is handed out and the new one stored. Presses are judged
  // by the old one, which is what the player saw when he touched the screen.
  const std::optional<Rect> seen = std::exchange(_hole, Reach(target)), hole = _hole;
  if (hole) _shownControl = target.control;
  CountPresses(seen);
  _secondsMissing = hole ? 0 : _secondsMissing + World::Current().FrameTime();
  // A visible target holds the player until he has pressed it often enough. Without one he is held
  // only for the time of patience, and not at all when the control exists but can't be pressed.
  const bool canFollow = hole ? _presses < MOST_PRESSES : !target.control && _secondsMissing < PATIENCE_SECONDS;
  const bool isInWindow = !hole && UIManager::Popuping() && !GameLobbyManager::IsTeachBattle;  // such as a question
  const bool isHeld = canFollow && !_isOnHisOwn && !isInWindow && !PanelDialogBox::Instance();

  Hold(isHeld);
  m_CoverLayer->SetActive(isHeld && target.isCovering);
  // Without a hole the covers are invisible. Places on the map get a light shade of their own, so
  // that the surroundings stay visible.
  for (const auto& cover : _covers) cover->SetAlpha(!hole ? 0 : target.control ? _shade : 0.25f);
  CoverAllBut(hole.value_or(Rect{}), _covers);
  // Either the pointer or the box hint is shown, never both: a target with a corner is an area to
  // be drawn.
  _pointer->Show(target.corner ? std::nullopt : hole);
  ShowBoxHint(target.corner ? hole : std::nullopt);
  if (hole && m_TipLabel_Obj->IsActive()) PlaceTip(*hole);
}

/// Puts the tip above the target, and to the left of the hand when that is above, too; in the lower left corner beside
/// the target. It never crosses the edges of the screen.
void PanelGuide::PlaceTip(const Rect& hole) {
  constexpr float GAP = 4;
  const Vec2 size = BoxOnScreen(*m_TipLabel_Obj).Size(), middle = hole.Center();
  const float screen = World::Current().Service<Screen>().Width();
  const bool isHandAbove = middle.y < -Screen::HEIGHT / 4;
  // Offsets are from the middle of the target. On a screen 1280 wide, with the middle at -500 and
  // a tip of 300, the tip would reach -800, past the edge at -640, so it goes to the right of the
  // target with their lower edges level.
  if (isHandAbove && middle.x - size.x < -screen / 2) {
    return m_TipLabel_Obj->SetPosition({(hole.width + size.x) / 2 + GAP, (size.y - hole.height) / 2, 0});
  }
  const bool isAtRight = middle.x > screen / 4;
  // Moving it by half its width puts its right edge over the middle of the target; otherwise it is
  // centred.
  m_TipLabel_Obj->SetPosition({isAtRight || isHandAbove ? -size.x / 2 : 0, (hole.height + size.y) / 2 + GAP, 0});
}

/// The part of the screen in which the target can be pressed, if it can. Scrolls lists and moves the camera to it.
std::optional<Rect> PanelGuide::Reach(const Target& target) {
  constexpr Rect ALL_OF_THE_SCREEN{-2000, -2000, 4000, 4000};
  // Opens the covers completely first. The tests below ask what lies at a point of the screen and
  // would otherwise find the guide's own covers. Late closes them around the new hole afterwards.
  CoverAllBut(ALL_OF_THE_SCREEN, _covers);
  if (target.place) return ReachPlace(target);
  if (!target.control) return {};
  // A window that he has opened himself comes first.
  const bool isBehindWindow = UIManager::Popuping() && !UIManager::PopupAround(*target.control);
  if (isBehindWindow && !GameLobbyManager::IsTeachBattle) return {};
  // Who has been let go may look through the rest of the list.
  const bool isLetGo = _isOnHisOwn || _presses >= MOST_PRESSES;
  // Scrolls in every frame while the player is held. Afterwards it scrolls only to a control that
  // hasn't been shown yet.
  if (!isLetGo || _shownControl != target.control) ScrollIntoView(*target.control);
  const auto button = target.control->Above<Button>();
  // A disabled button or one that can't be reached counts as not there, so no frame invites a
  // useless press.
  if ((button && !button->IsEnabled()) || !CanBePressed(*target.control)) return {};
  return GuidePointer::Around(*target.control);
}

std::optional<Rect> PanelGuide::ReachPlace(const Target& target) {
  if (UIManager::Popuping()) return {};
  const Vec2 at = GuidePointer::PlaceOf(*target.place);
  // A place under a control is as unreachable as one off the screen. The camera jumps there once
  // and not in each frame, or it would fight the player's own movements. Seeing the place allows
  // another jump later.
  if (!IsOnScreen(at) || World::Current().Service<Screen>().At(at)) {
    if (!std::exchange(_hasLooked, true) && !_isOnHisOwn)
      TerrainCamera::Instance()->LookAtLogicPosImmediate(*target.place);
    return {};
  }
  _hasLooked = false;
  if (!target.corner) return GuidePointer::Around(*target.place, m_Actor ? DISTANCE * 0.7f : DISTANCE / 2);
  const Vec2 to = GuidePointer::PlaceOf(*target.corner);
  // The two corners may come in any order. From -50, 30 to 70, -40 the box starts at -50, -40 and
  // measures 120 by 70, and the margin makes it 200 by 150.
  return WithMargin({std::min(at.x, to.x), std::min(at.y, to.y), std::abs(to.x - at.x), std::abs(to.y - at.y)},
                    BOX_MARGIN);
}

bool PanelGuide::BeganIn(const std::optional<Rect>& hole, const Touch& touch) {
  return hole && hole->Contains(World::Current().Service<Screen>().ToUnits(touch.start));
}

bool PanelGuide::IsUnderWay(int32_t level) {
  using client::protocol::ExecuteListBean;
  constexpr int32_t RESTORE_ORDER = 58;
  if (GameLobbyManager::IsTeachBattle) return false;
  int32_t command = 0;
  for (const Step& row : ResourceLoader::ConfigSets()._configInputGuide) {
    const bool isOrder = row.type.Get() == "2" || row.type.Get() == "3";
    // Each row of the level overwrites the value, so its last row decides. If that isn't an order,
    // the result is 0 and nothing counts as under way.
    if (row.id == level) command = isOrder ? ParseOr<int32_t>(row.param1.Get(), 0) : 0;
  }
  if (command == 0) return false;
  const auto hasState = [](int32_t state) {
    return bool(FirstActorWhere([=](const Actor& actor) { return actor.IsMy() && actor.HasState(state); }));
  };
  // These two orders may show in the state of an actor instead of the queue, so both places are
  // looked at.
  if (command == RESTORE_ORDER && hasState(MapObjState::Pacifying)) return true;
  if (command == ExecuteListBean::Capture && hasState(MapObjState::Occupying)) return true;
  return std::ranges::any_of(ActorManager::Instance()->ExeQueueData(), [command](const auto& troop) {
    return std::ranges::count(troop.second, command, &ExecuteListBean::eventType) > 0;
  });
}

/// A tap elsewhere says that he has other plans, and so does looking around. The covers have taken the beginning of his
/// drag; the rest of it moves the map. A touch is judged by what was pointed at when it began, since it may bring the
/// next target before the finger is lifted.
void PanelGuide::CountPresses(const std::optional<Rect>& seen) {
  constexpr float STILL_PIXELS = 10;
  Input& input = World::Current().Service<Input>();
  // Still the state of the last frame, since Late switches the layer only after counting. It tells
  // whether the covers were there when the touch began.
  const bool wasHeld = m_CoverLayer->IsActiveSelf();
  const bool mayGo = !GameLobbyManager::IsTeachBattle;
  for (const Touch& touch : input.Touches()) {
    // A touch that begins while nothing is pointed at or held is not remembered, and so has no
    // effect on the guide.
    if (touch.wentDown && (seen || wasHeld)) _touches[touch.id] = BeganIn(seen, touch);
    const auto found = _touches.find(touch.id);
    if (found == _touches.end()) continue;
    // Read before the entry is erased below, which makes the iterator invalid.
    const bool isFollowing = found->second;
    const bool isTap = touch.wasReleased && !touch.isTooSoon;
    if (touch.wasReleased) _touches.erase(found);
    if (isTap) _presses += isFollowing;
    const bool isDrag = (touch.position - touch.start).Length() >= STILL_PIXELS;
    // Beside the target, a tap releases the player in any case, but a drag of 10 pixels or more
    // only if the covers held it back. Without covers he has moved the map freely, which is no
    // sign of other plans.
    if (isFollowing || !mayGo || !(isDrag ? wasHeld : isTap)) continue;
    _isOnHisOwn = true;
    // A finger that is still down gets its beginning again, so that the map receives the whole
    // drag.
    if (!touch.wasReleased) input.Repeat(touch.id);
  }
  _isOnHisOwn |= mayGo && wasHeld && input.Wheel() != 0;
}

/// The covers will have gone when the tap comes again.
void PanelGuide::OnCoverTap() {
  // In the tutorial the tap is swallowed, and the player stays with the guide.
  if (GameLobbyManager::IsTeachBattle) return;
  _isOnHisOwn = true;
  if (const auto* touch = World::Current().Service<Screen>().CurrentTouch())
    World::Current().Service<Input>().Repeat(touch->id);
}

/// Who has done a step in his own way, such as by selecting other troops, has other plans for them, too.
bool PanelGuide::WasFollowed() const {
  // A finger that is still down counts if it began on the target: the step may be done before it
  // is lifted, when no press has been counted yet. A step without a target can't be missed.
  return _presses > 0 || !_findTarget ||
         std::ranges::any_of(World::Current().Service<Input>().Touches(),
                             [this](auto& touch) { return BeganIn(_hole, touch); });
}

void PanelGuide::ShowBoxHint(const std::optional<Rect>& box) {
  _boxHint->GetObject().SetActive(box.has_value());
  if (!box) return;
  const Rect drawn = WithMargin(*box, -BOX_MARGIN);
  // Takes off the margin that ReachPlace added. The hint hangs from its top left corner and y
  // points up, so a box at -40 with a height of 70 is placed at 30.
  _boxHint->GetObject().SetWorldPosition({drawn.x, drawn.y + drawn.height, 0});
  _boxHint->SetBox(drawn.Size());
}

/// The camera is frozen in the tutorial alone: elsewhere the player may look around.
void PanelGuide::Hold(bool isHeld) {
  // Late calls this in every frame, so a change made elsewhere to these three locks lasts only
  // until the next one. Picking stays possible during a step that allows it.
  EnableStripDrag(!isHeld);
  if (const auto camera = TerrainCamera::Instance()) camera->FreezingCamera(isHeld && GameLobbyManager::IsTeachBattle);
  if (const auto selector = Selector::Instance()) selector->EnablePick(!isHeld || _allowsPick);
}

}  // namespace kx
