/*
 * Works through a queue of entries on a host object. Attach only fills the queue; Frame begins the
 * guide once the lobby's data is there, drops finished entries from the front, shows the next one
 * and finishes when none is left. Presses and read tips merely mark entries, and the following
 * frame removes them. Gone stores the step and moves on the `_runningId` that the ordered guides
 * share, which makes the next of them due.
 */
#include "mission/guide/UIGuide.hpp"

#include "analytics/Monitor.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "battlefield/map/TerrainLoader.hpp"
#include "engine/ui.hpp"
#include "lobby/PanelOptionAndOther.hpp"
#include "mission/BattleMissionManager.hpp"
#include "mission/guide/PanelGuide.hpp"
#include "mission/guide/PanelGuideNew.hpp"
#include "mission/guide/PanelMissionGuide.hpp"
#include "mission/guide/controls.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

constexpr int32_t LAST_IN_ORDER = 12, FIRST_BY_OCCASION = 100;
/// The last guide of each step, which records the step.
constexpr std::array END_GUIDE_IDS = {1, 4, 8, 10, 11, 13, 100, 200, 300, 400, 700, 1000};

/// The row in the first cell that shows anything.
Ref<Object> FirstInList(const Object& root) {
  for (const auto& grid : root.AllBelow<Grid>()) {
    for (const auto& cell : grid->GetObject().Children()) {
      if (cell->ChildCount() > 0 && cell->Child(0)->IsActive()) return cell->Child(0);
    }
  }
  return {};
}

}  // namespace

COMPONENT(UIGuide) {}

Ref<UIGuide> UIGuide::Attach(const Ref<Object>& host, int32_t guideId, GuideStepEnum step,
                             std::vector<UIGuideData> entries) {
  const auto guide = host->Add<UIGuide>();
  guide->guideId = guideId;
  guide->step = step;
  guide->_data = std::move(entries);
  return guide;
}

void UIGuide::AttachForced(const Ref<Object>& host, int32_t guideId, GuideStepEnum step, UIGuideData entry) {
  // Setting the flag after Attach is early enough, because nothing is shown before the first
  // Frame.
  if (entry.hand) Attach(host, guideId, step, {std::move(entry)})->_isForce = true;
}

void UIGuide::SetRunningId(int32_t steps) {
  constexpr std::pair<int32_t, int32_t> FIRST_GUIDES[] = {{1, 1}, {2, 2}, {4, 7}, {8, 10}, {16, 11}, {1024, 13}};
  // The thresholds ascend and the last one reached wins. With steps = 5, the rows 1, 2 and 4
  // match, so `_runningId` becomes 6 and guide 7 is due next. With 0 it stays as it was.
  for (const auto& [threshold, first] : FIRST_GUIDES) {
    if (steps >= threshold) _runningId = first - 1;
  }
}

bool UIGuide::CheckGuide() const {
  return !GameLobbyManager::IsTeachBattle && step > GuideStepEnum::Step4 &&
         !LobbyGuideManager::Instance()->IsDone(step);
}

void UIGuide::Begin() {
  const auto options = PanelOptionAndOther::Instance();
  // Leaves `_panelGuideNew` empty, so Frame tries again next time.
  if (!LobbyGuideManager::Instance()->isGetGuideData || (options && options->IsShow())) return;
  if (!CheckGuide()) return Destroy();
  // Set only after the check, so that Gone records nothing for a guide that never began.
  _steps = LobbyGuideManager::Instance();
  _panelGuideNew = PanelGuideNew::Create(&GetObject());
  _panelGuideNew->GetObject().SetActive(false);
}

bool UIGuide::IsDue() const {
  // With isCheckPopMenu a popup only keeps the guide from coming up; once its panel is visible, it
  // stays. The two tips named here yield to popups even then.
  const bool shunsPopups = guideId == SITUATION_STRIP || guideId == MISSION_TIP ||
                           (isCheckPopMenu && !_panelGuideNew->GetObject().IsActive());
  if (shunsPopups && (UIManager::Popuping() || PanelGuide::Instance())) return false;
  if (guideId == MISSION_TIP && PanelMissionGuide::IsLeading()) return false;
  const bool comesUnasked =
      (guideId == SITUATION_STRIP || guideId == MISSION_TIP) && !_panelGuideNew->GetObject().IsActive();
  const auto missions = BattleMissionManager::Instance();
  if (comesUnasked && (TerrainLoader::IsPainting() || (missions && missions->IsPlayerOrdering()))) return false;
  // From 100 on, only multiples of 100 can start by themselves: 700 is due, 701 is not. Below
  // that, guide 1 is due at any time and the others only right after their predecessor, such as 7
  // when `_runningId` is 6.
  return guideId >= FIRST_BY_OCCASION ? guideId % 100 == 0 : guideId == 1 || guideId == _runningId + 1;
}

void UIGuide::Frame() {
  if (!_panelGuideNew) return Begin();
  const bool isOvertaken =
      guideId == SITUATION_STRIP &&
      (UIManager::Instance()->_anchorCenter->Find("panelSituation(Clone)") || !LobbyGuideManager::CanSituationGuide());
  if (isOvertaken) return Destroy();

  const auto isThrough = [](const UIGuideData& entry) {
    return entry.isFinish || (entry.isNeedless && entry.isNeedless());
  };
  // Several entries may go in one frame, as `isNeedless` is asked again for each one that reaches
  // the front.
  for (int32_t count = 0; !_data.empty() && isThrough(_data.front()); ++count) {
    if (guideId < FIRST_BY_OCCASION) Monitor::GuideLobbyStepFinished(guideId, count);
    _data.erase(_data.begin());
    _isRead = true;
  }
  if (_data.empty()) return Finish();
  // An entry isn't set up before the guide is due. ShowEntry may also end the guide and destroy
  // the panel, hence the test that follows.
  const bool isShown = IsDue() && ShowEntry(_data.front());
  if (_panelGuideNew) _panelGuideNew->GetObject().SetActive(isShown);
}

/// False when the entry has to wait, or the guide has ended.
bool UIGuide::ShowEntry(UIGuideData& entry) {
  if (entry.rootArea) entry.area = FirstInList(*entry.rootArea);
  // Looked up again when the row has gone, for instance after the list was rebuilt. Clearing
  // `isInit` makes the new row get its own click handler.
  if (entry.rootHand && !entry.hand) {
    entry.hand = FirstInList(*entry.rootHand);
    entry.isInit = false;
    if (!entry.hand) return false;
  }
  const auto button = entry.hand ? entry.hand->Above<Button>(true) : nullptr;
  // A forced entry needs something to press, any other at least a tip. Without that, or with a
  // disabled button, the guide ends as if it were done, rather than wait for a press that can't
  // come.
  const bool isPointless = !entry.hand && (_isForce || entry.description.empty());
  if (isPointless || (button && !button->IsEnabled())) {
    Finish();
    return false;
  }
  // Comes before the setup, so a target that is covered for now only delays the entry.
  if (entry.hand && !CanBePressed(*entry.hand)) return false;
  if (std::exchange(entry.isInit, true)) return true;

  // Captures the hand by value, because erasing from `_data` moves the entries and a reference to
  // one would dangle.
  if (entry.hand) TouchAreaOf(*entry.hand)->onClick.Add(this, [this, hand = entry.hand] { HandClick(hand); });
  _panelGuideNew->GetObject().SetActive(true);
  _panelGuideNew->InitGuide(entry, _isForce, {this, &Self::OnTipRead});
  return true;
}

void UIGuide::HandClick(const Ref<Object>& go) {
  // One press finishes all entries with the same hand, also those not yet shown. The test of `go`
  // keeps an empty hand from matching entries that have none.
  for (UIGuideData& entry : _data) entry.isFinish |= go && entry.hand == go;
}

void UIGuide::OnTipRead() {
  // A forced entry with a hand isn't over when its tip is read; it takes the press itself.
  if (!_data.empty() && (!_data.front().hand || !_isForce)) _data.front().isFinish = true;
}

void UIGuide::Finish() {
  // Must be set before Destroy, since Gone reads it.
  _needSave = true;
  _panelGuideNew->GetObject().Destroy();
  Destroy();
}

/// Records the step here, since a press may close the host before the guide's next frame. The tip about supplies counts
/// as read as soon as it has been there, and that about combining when the player has gone on from it.
void UIGuide::Gone() {
  if (_panelGuideNew) _panelGuideNew->GetObject().Destroy();
  if (!_steps || !SocketWorker::Instance()) return;
  // Guide 11 leaves 11 here, which makes 12 due. This happens even when the step itself isn't
  // saved.
  if (_runningId < FIRST_BY_OCCASION && guideId <= LAST_IN_ORDER) _runningId = guideId;
  // Entries may be finished but not yet erased when the host closes, so their marks are checked
  // too. An empty queue counts as through.
  const bool isThrough = _needSave || guideId == SUPPLIES || (guideId == COMBINE && _isRead) ||
                         std::ranges::all_of(_data, &UIGuideData::isFinish);
  if (isThrough && std::ranges::count(END_GUIDE_IDS, guideId) > 0 && !_steps->IsDone(step))
    _steps->RequestSaveStep(step);
}

}  // namespace kx
