/*
 * Flies the camera along the nodes of one trip while captions and subtitles are shown.
 * PlayCameraTrip prepares the nodes and texts, StartPlaying waits behind the curtain for the
 * ground, and Fly starts the flight, whose end runs StopPlay. Skipping stops the running tasks and
 * starts a short last flight that ends in the same StopPlay. StopPlay fades the panel, gives the
 * camera back and removes the panel. `_nodes` is only added to, so one panel serves one trip.
 */
#include "mission/trips/PanelCameraTrip.hpp"

#include "app/scenes/Game.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/text.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/map/TerrainLoader.hpp"
#include "battlefield/map/data/MapDataSet.hpp"
#include "engine/motion/tween.hpp"
#include "mission/trips/CameraTripManage.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

constexpr float TEXT_WAIT_TIME = 3;  ///< seconds before a trip can be skipped
constexpr float LOOKING_PERIOD = 1;
constexpr float FADE_STEP = 0.1f;

// The slope is in degrees: a middle distance of 100 at 30 degrees gives a height of 50.
float HeightOf(const TerrainCamera::ZoomLayer& layer) {
  return layer._disMiddle * std::sin(layer._slopAngel * Pi / 180);
}

}  // namespace

COMPONENT(PanelCameraTrip) {
  Bind<&Self::_globalInfo, &Self::_info, &Self::_skipBtn, &Self::_curtain, &Self::SkipCameraTrip>(type);
}

void PanelCameraTrip::Wake() { UIManager::SetDepth(&GetObject(), UIManager::MENU_DEPTH); }

float PanelCameraTrip::PlayTime() const { return static_cast<float>(World::Current().GameTime() - _time); }

void PanelCameraTrip::PlayCameraTrip(const path::CameraTripBean& bean) {
  // Counts the wait behind the curtain at first; StartPlaying sets it again, so that PlayTime
  // starts from the flight.
  _time = World::Current().GameTime();
  _path = TerrainCamera::Instance()->GetObject().Add<PathFly>();
  for (const path::CameraTripNode& node : bean.path) _nodes.push_back(PoseOf(node));
  _isPlayAnimation = true;
  // Runs from here and not from the start of the flight, so the wait behind the curtain counts
  // towards it.
  CallLater(&Self::ShowSkipButton, TEXT_WAIT_TIME);
  if (!GameLobbyManager::IsTeachBattle) CallEvery(&Self::LookAround, LOOKING_PERIOD / 10, LOOKING_PERIOD);

  ShowCaption(bean);
  if (const std::string info = bean.info; !info.empty()) {
    // The info may be a key or the text itself; a text that is no key is shown as it stands, with
    // a warning.
    const bool isKey = Localization::Has(info);
    if (!isKey) Log::Warning("camera trip text data have no Localization");
    _subtitles = ParseSubtitles(isKey ? Localization::Get(info) : info);
  }
  Run(StartPlaying());
}

/// A trip begins where the player may never have looked. Until the ground there is painted, a curtain covers it.
Task PanelCameraTrip::StartPlaying() {
  constexpr float MOST_SECONDS = 3;
  _curtain->GetObject().SetActive(true);
  Object& camera = TerrainCamera::Instance()->GetObject();
  // Nodes hold logic positions, which have to be converted before they can be set as world
  // positions.
  camera.SetWorldPosition(TerrainCamera::LogicPosToWorldPos(_nodes.front().position));
  camera.SetWorldRotation(_nodes.front().rotation);
  // Lets a frame pass with the camera at its new place before IsPainting is asked.
  co_await NextFrame();
  // Ground that takes longer to paint does not hold up the trip: after three seconds the flight
  // starts anyway.
  const double end = _time + MOST_SECONDS;
  co_await Until([end] { return !TerrainLoader::IsPainting() || World::Current().GameTime() >= end; });
  _curtain->SetEnabled(true);

  _time = World::Current().GameTime();
  std::vector<MyTransform> keys = _nodes;
  // One more key settles the camera at the last node into the height and slope of a zoom layer:
  // three nodes make four keys.
  keys.push_back(GerCameraTrans(_nodes.size() - 1));
  Fly(keys);
  if (!_subtitles.empty()) Run(TweenText(_subtitles));
}

void PanelCameraTrip::ShowCaption(const path::CameraTripBean& bean) {
  const std::string key = Replace(bean.infoGlobal.Get(), "\r", "");
  _globalInfo->GetObject().SetActive(Localization::Has(key));
  if (Localization::Has(key)) _globalInfo->SetText(Localization::Get(key));
}

// The flight.

MyTransform PanelCameraTrip::PoseOf(const path::CameraTripNode& node) {
  return {{node.position.x, node.position.y, node.position.z},
          Quaternion::Euler({node.rotation.x, node.rotation.y, node.rotation.z}),
          node.frametime};
}

int32_t PanelCameraTrip::GetCameraLayer(float posY) {
  const auto& layers = TerrainCamera::Instance()->Layers();
  // The nearest height wins. With layers at 200, 500 and 1000, a camera at 700 is 500, 200 and 300
  // away and gets index 1; a tie goes to the lower index.
  const auto off = [posY](const TerrainCamera::ZoomLayer& layer) { return std::abs(posY - HeightOf(layer)); };
  return static_cast<int32_t>(std::ranges::min_element(layers, {}, off) - layers.begin());
}

MyTransform PanelCameraTrip::GerCameraTrans(size_t pathIndex) const {
  constexpr float SETTLING_SECONDS = 0.2f;
  const Vec3& place = _nodes[pathIndex].position;
  const TerrainCamera::ZoomLayer& layer = TerrainCamera::Instance()->Layers().at(GetCameraLayer(place.y));
  // Keeps the place of the node on the map but takes height and slope from the layer, so the
  // flight ends in a pose that ordinary zooming knows.
  return {{place.x, HeightOf(layer), place.z}, Quaternion::Euler({layer._slopAngel, 0, 0}), SETTLING_SECONDS};
}

void PanelCameraTrip::Fly(const std::vector<MyTransform>& keys) {
  _path->StartFly(keys, {this, [this] { Run(StopPlay()); }}, true);
}

/// Keeps the zoom layer in step with the camera's height, since the ground is loaded for it, and closes windows that
/// open meanwhile. Message boxes stay.
void PanelCameraTrip::Frame() {
  if (!_isPlayAnimation) return;
  TerrainCamera& camera = *TerrainCamera::Instance();
  camera.ChangeLayer(GetCameraLayer(camera.GetObject().Position().y));
  // Looks only at the topmost popup, one in each frame, so windows below a message box stay until
  // it is gone.
  if (const auto popup = UIManager::TopPopup(); popup && !popup->Get<KXMessageBox>())
    UIManager::RemovePopupPanel(popup);
}

/// The server sends only what is in view, so it has to know where the camera is.
void PanelCameraTrip::LookAround() {
  if (_isPlayAnimation) TerrainCamera::Instance()->RequestCameraViewSet();
}

void PanelCameraTrip::SkipCameraTrip() {
  constexpr float LAST_LINE_SECONDS = 2;
  // The flag lets a skip through once, and StopPlay sets it too, so that a tap during the fade
  // does not start another flight.
  if (std::exchange(_isEnding, true)) return;
  _skipBtn->SetActive(false);
  // StopTasks may end StartPlaying before it gets to this step, so it is done here as well.
  _curtain->SetEnabled(true);
  StopTasks();
  const size_t last = _nodes.size() - 1;
  // With five nodes the last flight goes from the fourth to the fifth. With one or two it begins
  // and ends at the last node.
  MyTransform start = GerCameraTrans(last >= 2 ? last - 1 : last);
  start._time = 0;  // the flight begins at this pose
  Fly({start, GerCameraTrans(last)});
  // If TweenText was stopped halfway, `_isTextMoving` is still true. This new run clears it at its
  // end, which StopPlay waits for.
  if (!_subtitles.empty()) Run(TweenText({{LAST_LINE_SECONDS, _subtitles.back().line}}));
}

Task PanelCameraTrip::StopPlay() {
  constexpr float LINGERING_SECONDS = 0.5f;
  // The flight can end before the subtitles do; the last line is allowed to finish.
  if (_isTextMoving) co_await Until([this] { return !_isTextMoving; });
  _isEnding = true;
  for (const auto& bar : GetObject().AllBelow<TweenPosition>()) bar->SetEnabled(true);
  Panel& panel = *GetObject().Get<Panel>();
  // From full alpha the fade takes about ten frames, so its length depends on the frame rate.
  while (panel.alpha > 0) {
    panel.alpha = std::max(0.0f, panel.alpha - FADE_STEP);
    co_await NextFrame();
  }
  // The flight has to be gone before the camera is handed over, as it sits on the same object.
  _path->Destroy();
  Game::Instance()->ToggleMainUI(true);
  // Lifts the freeze and runs the callback of the trip first; HandCameraBack then works from
  // wherever the camera stands.
  CameraTripManage::Instance()->EndCameraTrip();
  HandCameraBack();
  _isPlayAnimation = false;
  co_await Seconds(LINGERING_SECONDS);
  UIManager::RemoveFlatPanel(&GetObject());
}

void PanelCameraTrip::HandCameraBack() {
  TerrainCamera& camera = *TerrainCamera::Instance();
  // The ground in the middle of the screen becomes the target and the way to it the distance, so
  // the player goes on from the view in which the trip ended.
  const Vec3 ground = camera.ViewPortToGroundPoint({0.5f, 0.5f}), target = TerrainCamera::WorldPosToLogicPos(ground);
  camera.SetViewParam(
      {.target = {target.x, target.z}, .distance = (camera.GetObject().WorldPosition() - ground).Length()});
  camera.RequestCameraViewSet();  // from now on the server sends what is in view here
}

// The lines.

std::vector<PanelCameraTrip::Subtitle> PanelCameraTrip::ParseSubtitles(const std::string& text) {
  const std::vector<std::string> fields = Split(text, "@");
  std::vector<Subtitle> subtitles;
  // Fields come in pairs after the first, which is ignored: "x@3@Hello@2@Bye" gives Hello for 3
  // seconds and Bye for 2. A number without a line after it is dropped.
  for (size_t i = 1; i + 1 < fields.size(); i += 2) {
    const auto seconds = TryParse<float>(fields[i]);
    if (!seconds) Log::Error("String data is error: {}", fields[i]);
    // An unreadable number is logged and counts as 0, so the line still appears for the length of
    // its fades.
    subtitles.push_back({seconds.value_or(0), Replace(fields[i + 1], "\n", "")});
  }
  return subtitles;
}

// Takes the list by value, because the task outlives the call and SkipCameraTrip passes a
// temporary.
Task PanelCameraTrip::TweenText(std::vector<Subtitle> subtitles) {
  constexpr float BOTH_FADES = 1;  // seconds
  _isTextMoving = true;
  for (size_t i = 0; i < subtitles.size(); ++i) {
    // Skipping ends as the last line but one begins: of three lines, with the second. A single
    // line never gets here.
    if (i + 2 == subtitles.size()) _skipBtn->SetActive(false);
    _info->SetText(subtitles[i].line);
    _info->SetAlpha(0);
    co_await FadeText(FADE_STEP);
    // The time of a line includes its fades: 4 seconds leave 3 in between. Lines of a second or
    // less only fade in and out.
    if (subtitles[i].seconds > BOTH_FADES) co_await Seconds(subtitles[i].seconds - BOTH_FADES);
    co_await FadeText(-FADE_STEP);
  }
  _isTextMoving = false;
}

Task PanelCameraTrip::FadeText(float step) {
  constexpr float STEP_SECONDS = 0.05f;
  // An empty line returns at once and so acts as a pause. The clamp ends on exactly 0 or 1, which
  // makes this comparison of floats reliable.
  while (!_info->Text().empty() && _info->Alpha() != (step > 0 ? 1.0f : 0.0f)) {
    _info->SetAlpha(std::clamp(_info->Alpha() + step, 0.0f, 1.0f));
    co_await Seconds(STEP_SECONDS);
  }
}

}  // namespace kx
