/*
 * Paints the world once for each running camera into one target, by their `order`, and then lets
 * listeners draw lines over each picture. What can be seen is entered through Add, Renderers and
 * DrawOnce. For each camera, Gather fills the one shared DrawList from these, and the ScenePainter
 * paints it before the next camera's Gather replaces it.
 */
#include "engine/space/scenery.hpp"

#include <algorithm>

#include "engine/draw/canvas.hpp"
#include "engine/draw/shapes.hpp"
#include "engine/space/line_renderer.hpp"
#include "engine/space/lines.hpp"
#include "engine/space/painter/scene_painter.hpp"
#include "engine/space/roster.hpp"
#include "engine/ui/screen.hpp"

namespace engine {

struct Scenery::Contents {
  std::vector<Ref<Camera>> cameras;
  RendererList renderers;
  Roster<ParticleSystem> particles;
  Roster<LineRenderer> lines;
  std::vector<std::pair<MeshPtr, MaterialPtr>> once;

  DrawList list;
  Effort effort;

  void Gather(const View& view, const Scenery& scenery) {
    list.Begin(view);
    list.Add(renderers, scenery);
    for (const auto& [mesh, material] : once) list.Add(*mesh, *material);
    for (const ParticleSystem* system : particles.All()) list.Add(*system);
    for (const LineRenderer* line : lines.All()) list.Add(*line);
    list.End();
  }
};

namespace {

gl::PixelBox PartOf(const gl::PixelBox& whole, const Rect& part) {
  const auto width = float(whole.Width()), height = float(whole.Height());
  return PixelsOf({width, 0, 0, -height, 0, height}, part);
}

}  // namespace

Scenery::Scenery(World& world) : _world(world), _contents(std::make_unique<Contents>()) {
  world.Service<Screen>().OnDrawWorld.Add(this, &Scenery::Draw);
  // Cleared at the input stage rather than after drawing, so that each camera of the frame sees
  // these meshes.
  world.On(Stage::Input, [this] { _contents->once.clear(); });
}

Scenery::~Scenery() = default;

const Scenery::Effort& Scenery::LastEffort() const { return _contents->effort; }
RendererList& Scenery::Renderers() { return _contents->renderers; }
void Scenery::Add(ParticleSystem& particles) { _contents->particles.Add(particles); }
void Scenery::Remove(ParticleSystem& particles) { _contents->particles.Remove(particles); }
void Scenery::Add(LineRenderer& line) { _contents->lines.Add(line); }
void Scenery::Remove(LineRenderer& line) { _contents->lines.Remove(line); }

void Scenery::DrawOnce(MeshPtr mesh, MaterialPtr material) {
  if (mesh && material) _contents->once.emplace_back(std::move(mesh), std::move(material));
}

Ref<Camera> Scenery::MainCamera() const {
  // The first one entered wins if several have the tag.
  for (auto& camera : _contents->cameras) {
    if (camera && camera->IsRunning() && camera->GetObject().tag == "MainCamera") return camera;
  }
  return {};
}

void Scenery::Add(Camera& camera) {
  auto& cameras = _contents->cameras;
  // Cameras have no Remove: those that are gone are dropped here, and Draw and MainCamera pass
  // them over until then. One that is added again moves to the end.
  std::erase_if(cameras, [&](auto& other) { return !other || other == &camera; });
  cameras.push_back(&camera);
}

void Scenery::Draw(Canvas& canvas) {
  // A copy, so that sorting leaves the order that MainCamera goes by, and a listener may add a
  // camera during the loops.
  auto cameras = _contents->cameras;
  std::erase_if(cameras, [](auto& camera) { return !camera || !camera->IsRunning(); });
  std::stable_sort(cameras.begin(), cameras.end(), [](auto& a, auto& b) { return a->order < b->order; });

  Effort& effort = _contents->effort = {};
  gl::Target& target = canvas.GetTarget();
  gl::Context& context = gl::Context::Current();
  const size_t callsBefore = context.drawCalls;
  const bool isSmooth = !context.isSoftware || canvas.IsStill();  // four times the work is a trifle only for a card
  bool hasBegun = false;
  for (const auto& camera : cameras) {
    const View view(*camera);
    _contents->Gather(view, *this);
    const DrawList& list = _contents->list;
    if (list.Steps().empty() && camera->background.a <= 0) continue;
    // The target is bound for the first camera that has something to paint; if none has, it is
    // neither bound nor resolved.
    if (!std::exchange(hasBegun, true)) isSmooth ? target.BindSmooth() : target.BindDeep();
    effort.triangles += context.Shared<ScenePainter>().Paint(
        list, {view, PartOf(target.Box(), camera->part), camera->background, *this, _world.GameTime()});
    // Added up over the cameras, so what two of them see counts twice.
    for (const auto& batch : list.Batches()) effort.renderers += batch.instances.size();
  }
  if (hasBegun && isSmooth) target.Resolve();
  effort.drawCalls = context.drawCalls - callsBefore;

  // A second loop, because the lines go onto the canvas after the smooth picture is resolved.
  for (const auto& camera : cameras) {
    // A listener of an earlier camera may have destroyed this one.
    if (!camera) continue;
    const Rect pixels = camera->PixelRect();
    const Clipped clipped(canvas, {pixels.x, float(canvas.Height()) - Bottom(pixels), pixels.width, pixels.height});
    Lines lines(*camera, canvas);
    OnCameraDrawn(*camera, lines);
  }
}

}  // namespace engine
