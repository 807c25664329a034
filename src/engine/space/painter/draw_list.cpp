/*
 * Turns what a camera sees into an ordered list of draw calls. `Begin` empties the lists, the
 * `Add` methods drop what is out of view and collect the rest, and `End` makes the steps, so they
 * are called in that order and the results are read last. Solid meshes go straight into the
 * instances of their batch. What is see-through waits as panes, is sorted from far to near, and
 * only then is copied into batches and corners.
 */
#include "engine/space/painter/draw_list.hpp"

#include <algorithm>
#include <tuple>

#include "engine/draw/gl/flat_painter.hpp"
#include "engine/space/line_renderer.hpp"
#include "engine/space/painter/mesh_on_card.hpp"
#include "engine/space/painter/shaders.hpp"

namespace engine {
namespace {

/// All of a material that an instance can't carry.
auto SharedPartOf(const Material& m) {
  // A field added to Material that an Instance doesn't hold belongs here too; otherwise things
  // that differ in it would share a batch and all be drawn with the first one's value.
  return std::tie(m.shader, m.isTwoSided, m.repeats, m.queue, m.texture, m.detail, m.textureOffset, m.textureScale,
                  m.textureFlow, m.startTime, m.detailSize, m.bodyLength, m.currTime, m.playTime, m.stayTime);
}

bool GoTogether(const DrawList::Batch& a, const DrawList::Batch& b) {
  return a.mesh == b.mesh && a.shadow == b.shadow && a.isMirrored == b.isMirrored && a.quarterTurns == b.quarterTurns &&
         (a.material == b.material || SharedPartOf(*a.material) == SharedPartOf(*b.material));
}

// Covers only some of what `GoTogether` compares. That is enough, since `BatchFor` checks each
// candidate in full, but nothing that `GoTogether` ignores may enter, or batches that are alike
// would miss each other.
size_t HashOf(const DrawList::Batch& batch) {
  const Material& m = *batch.material;
  return std::hash<const void*>()(batch.mesh) * 31 + std::hash<TexturePtr>()(m.texture) +
         std::hash<float>()(m.textureOffset.x + 3 * m.textureOffset.y + m.startTime);
}

float LargestOf(const Vec3& v) { return std::max({std::fabs(v.x), std::fabs(v.y), std::fabs(v.z)}); }

/// Finds the ball around a renderer and its shadow. What has nothing to draw gets one that nobody sees.
void Measure(RendererList::Entry& entry, const Scenery& scenery, float shadowPerHeight) {
  // An entry that isn't watching stays stale, and so is measured again for each list.
  entry.isStale = !entry.isWatching;
  const Mesh* mesh = entry.renderer->GetMesh().get();
  if (!mesh || !MeshOnCard::Of(*mesh).isSound) {
    entry.radius = -INFINITY;
    return;
  }
  const MeshOnCard& measures = *mesh->kept.onCard;
  const Object& object = *entry.object;
  const Vec3& scale = object.WorldScale();
  entry.center = object.WorldPosition() + object.WorldRotation() * Scale(scale, measures.center);
  // The largest side of the scale keeps the whole mesh within the ball even when it is stretched
  // unevenly.
  entry.radius = measures.radius * LargestOf(scale);
  if (const Shadow shadow = entry.renderer->GetShadow(); shadow != Shadow::None) {
    const float altitude = shadow == Shadow::Flying ? std::fabs(entry.center.y - scenery.groundLevel) : 0;
    // The ball has to reach down to the ground and along the shadow. A flyer 20 above the ground
    // with a top of 3 and 0.5 of shadow per height adds 20 + 23 * 0.5 = 31.5; standing, it would
    // add 1.5.
    entry.radius += altitude + (altitude + std::fabs(measures.top * scale.y)) * shadowPerHeight;
  }
}

const Mesh& LevelOf(const Mesh& finest, float scale, float halfScreen) {
  const Mesh* mesh = &finest;
  // Radius against half the screen is the same as width against all of it: with a `coarserBelow`
  // of 0.04 and a half height of 30, a radius under 1.2 takes the coarser mesh. `Of` comes last in
  // the condition so that the next round finds the coarser one's measures; the finest must have
  // its own already.
  while (mesh->coarser && mesh->kept.onCard->radius * scale < mesh->coarserBelow * halfScreen &&
         MeshOnCard::Of(*mesh->coarser).isSound) {
    mesh = mesh->coarser.get();
  }
  return *mesh;
}

std::optional<int> QuarterTurnsOf(const Quaternion& q) {
  constexpr float SLACK = 1e-4f;
  const float sine = 2 * q.w * q.y, cosine = 1 - 2 * q.y * q.y;  // of the yaw
  // Sine times cosine is zero only at right angles. A yaw of 90 degrees has w = y = 0.707, so sine
  // 1 and cosine 0 give 1 turn; 45 degrees gives a product of 0.5 and thus no answer, as does any
  // tilt.
  if (std::fabs(q.x) + std::fabs(q.z) > SLACK || std::fabs(sine * cosine) > SLACK) return {};
  return cosine > 0.5f ? 0 : sine > 0.5f ? 1 : cosine < -0.5f ? 2 : 3;
}

Pixel InkOf(const Color& color, bool isAdditive) {
  Pixel ink = gl::Premultiplied(color);
  // In premultiplied blending alpha says how much of the background goes; 0 leaves it all and just
  // adds the colour. So glowing and covering quads can share one draw call.
  if (isAdditive) ink.a = 0;
  return ink;
}

/// Asks for the memory of something that will be read soon.
template <class T>
void Prefetch(const T* thing) {
  constexpr size_t CACHE_LINE = 64;
  // A prefetch is only a hint and doesn't fault on a bad address, so a null material may be
  // passed.
  for (size_t i = 0; i < sizeof(T); i += CACHE_LINE) __builtin_prefetch(reinterpret_cast<const char*>(thing) + i);
}

}  // namespace

void DrawList::Begin(const View& view) {
  // Only the pointer is kept, so the view has to live until the last `Add`.
  _view = &view;
  // The batches themselves stay, and `BatchFor` fills them again from the front; clearing the
  // vector would free the memory of their instances.
  _batchCount = 0;
  _batchesByHash.clear();
  _panes.clear();
  _corners.clear();
  _unorderedCorners.clear();
  _unorderedInstances.clear();
  _steps.clear();
}

void DrawList::Add(RendererList& renderers, const Scenery& scenery) {
  const View view = *_view;
  const auto entries = renderers.Entries();
  const Vec3 sun = scenery.daylight.toSun;
  if (std::exchange(_lastSun, sun) != sun || std::exchange(_lastGround, scenery.groundLevel) != scenery.groundLevel) {
    // The balls were measured for another sun or ground level and no longer fit their shadows.
    for (auto& entry : entries) entry.isStale = true;
  }
  // The length of a shadow for each unit of height: a sun at {0.6, 0.8, 0} gives 0.75. The floor
  // of 0.1 keeps a low sun from making it endless. `MeshOnCard::CastShadow` has the same floor,
  // and the two must agree or shadows in view could be dropped.
  const float shadowPerHeight = std::hypot(sun.x, sun.z) / std::max(sun.y, 0.1f);

  constexpr size_t AHEAD = 6;
  _inView.clear();
  for (size_t i = 0; i < entries.size(); ++i) {
    if (i + AHEAD < entries.size() && entries[i + AHEAD].isStale) {
      Prefetch(entries[i + AHEAD].object);
      Prefetch(entries[i + AHEAD].renderer);
    }
    RendererList::Entry& entry = entries[i];
    if (entry.isStale) Measure(entry, scenery, shadowPerHeight);
    // These point into the entries, so the renderer list must not change before the loop below is
    // done.
    if (view.SeesBall(entry.center, entry.radius)) _inView.push_back(&entry);
  }

  // A frame begins with none of these in the processor's cache, and waiting for them would be most of the work.
  for (size_t i = 0; i < _inView.size(); ++i) {
    if (i + 2 * AHEAD < _inView.size()) {
      Prefetch(_inView[i + 2 * AHEAD]->object);
      Prefetch(_inView[i + 2 * AHEAD]->renderer);
      // The renderer was itself asked for `AHEAD` rounds ago, so reading its pointer should hardly
      // wait.
      Prefetch(_inView[i + AHEAD]->renderer->_material.get());
    }
    const RendererList::Entry& entry = *_inView[i];
    const MeshRenderer& renderer = *entry.renderer;
    const Object& object = *entry.object;
    // These tests read the renderer and the object, so they come after the ball, which lies in the
    // entry.
    if (!renderer._material || renderer.IsRetired() || !view.SeesLayer(object.layer)) continue;
    const Material& material = *renderer._material;
    const Vec3& scale = object.WorldScale();
    const float depth = view.DepthOf(entry.center);
    // `Measure` gave whatever has no sound mesh a ball that is never seen, so there is a mesh here
    // and its measures are known.
    Add(LevelOf(*renderer._mesh, LargestOf(scale), view.HalfHeightAt(depth)), material, renderer._shadow,
        {object.WorldPosition() - view.eye, material.light, object.WorldRotation(), scale, material.color,
         material.tintColor, material.highlight},
        depth, renderer._lastBatch);
  }
}

void DrawList::Add(const Mesh& mesh, const Material& material) {
  const MeshOnCard& measures = MeshOnCard::Of(mesh);
  if (!measures.isSound || !_view->SeesLayer(0) || !_view->SeesBall(measures.center, measures.radius)) return;
  uint32_t noHint = NO_BATCH;
  // The vertices are taken as places in the world, hence the world's origin as seen from the
  // camera for a position, with no turn and a scale of 1.
  Add(mesh, material, Shadow::None,
      {-_view->eye, material.light, {}, {1, 1, 1}, material.color, material.tintColor, material.highlight},
      _view->DepthOf(measures.center), noHint);
}

void DrawList::Add(const Mesh& mesh, const Material& material, Shadow shadow, const Instance& instance, float depth,
                   uint32_t& batchHint) {
  const bool isMirrored = instance.scale.x * instance.scale.y * instance.scale.z < 0;
  // A shadow cast along the sun is baked once for each quarter turn, so only standing things that
  // aren't mirrored ask for one.
  const Batch wanted{&mesh, &material, shadow, isMirrored,
                     shadow == Shadow::Standing && !isMirrored ? QuarterTurnsOf(instance.rotation) : std::nullopt};
  // The hint may stem from an earlier frame or another camera. It is checked against the batches
  // of this list, so a wrong one costs no more than a lookup, and the right one is stored for next
  // time.
  if (batchHint >= _batchCount || !GoTogether(_batches[batchHint], wanted)) batchHint = BatchFor(wanted);
  Batch& batch = _batches[batchHint];
  if (batch.queue < Material::Transparent) return batch.instances.push_back(instance);
  // `first` is the place that the instance takes on the next line, so the pane has to be made
  // before the push.
  _panes.push_back({batch.queue, depth, batchHint, nullptr, uint32_t(_unorderedInstances.size()), 1});
  _unorderedInstances.push_back(instance);
}

uint32_t DrawList::BatchFor(const Batch& wanted) {
  const size_t hash = HashOf(wanted);
  for (auto [alike, end] = _batchesByHash.equal_range(hash); alike != end; ++alike) {
    if (GoTogether(_batches[alike->second], wanted)) return alike->second;
  }
  // This may move all batches in memory, which is why panes and hints hold indices, and why steps,
  // which hold pointers, are made only in `End`.
  if (_batchCount == _batches.size()) _batches.emplace_back();
  Batch& batch = _batches[_batchCount];
  // The slot's old vector is emptied, set aside and put back, so that its capacity survives the
  // assignment.
  auto memory = std::move(batch.instances);
  memory.clear();
  batch = wanted;
  batch.instances = std::move(memory);
  const Material& material = *wanted.material;
  batch.queue = material.queue == Material::OfShader ? TraitsOf(material.shader).queue : material.queue;
  _batchesByHash.emplace(hash, _batchCount);
  return uint32_t(_batchCount++);
}

void DrawList::AddQuad(const Corner& a, const Corner& b, const Corner& c, const Corner& d) {
  // Two triangles along the diagonal from a to c, so the corners must be given in order around the
  // edge.
  _unorderedCorners.insert(_unorderedCorners.end(), {a, b, c, a, c, d});
}

void DrawList::AddPane(const Texture* texture, size_t firstCorner, float depth) {
  // The caller notes the number of corners before adding its own; if all were out of view there is
  // no pane.
  const size_t count = _unorderedCorners.size() - firstCorner;
  if (count > 0)
    _panes.push_back({Material::Transparent, depth, NO_BATCH, texture, uint32_t(firstCorner), uint32_t(count)});
}

void DrawList::Add(const ParticleSystem& system) {
  if (!system.IsRunning() || !_view->SeesLayer(system.GetObject().layer)) return;
  _particles.clear();
  system.AddParticlesTo(_particles);
  if (_particles.empty()) return;
  const size_t first = _unorderedCorners.size();
  for (const auto& [place, size, color] : _particles) {
    if (!_view->SeesBall(place, size)) continue;
    // It stands a little toward the camera, so that the ground doesn't cut a line through it.
    const Vec3 way = place - _view->eye;
    // Moves it half its size nearer, but at most half the way. Size 2 at depth 10 gives 0.9, and
    // as its width and height shrink by the same factor it looks as large as before.
    const float nearer = _view->isOrthographic ? 1 : std::max(1 - size / 2 / _view->DepthOf(place), 0.5f);
    const Vec3 at = way * nearer, right = _view->right * (size / 2 * nearer), up = _view->up * (size / 2 * nearer);
    const Pixel ink = InkOf(color, system.isAdditive);
    AddQuad({at - right + up, {0, 0}, ink}, {at + right + up, {1, 0}, ink}, {at + right - up, {1, 1}, ink},
            {at - right - up, {0, 1}, ink});
  }
  // The whole system is one pane, sorted by the depth of its last particle.
  AddPane(system.GetTexture().get(), first, _view->DepthOf(_particles.back().place));
}

void DrawList::Add(const LineRenderer& line) {
  const auto& points = line.points;
  if (points.size() < 2 || !line.IsRunning() || !_view->SeesLayer(line.GetObject().layer)) return;
  float length = 0;
  for (size_t i = 1; i < points.size(); ++i) length += (points[i] - points[i - 1]).Length();
  // Written this way round, the test also turns away a length that is not a number. No point is
  // farther from the first than the whole length, so that ball holds the line.
  if (!(length > 0) || !_view->SeesBall(points[0], length + std::max(line.startWidth, line.endWidth))) return;

  const size_t first = _unorderedCorners.size();
  Corner lastLeft, lastRight;
  float gone = 0;
  for (size_t i = 0; i < points.size(); ++i) {
    if (i > 0) gone += (points[i] - points[i - 1]).Length();
    const float part = gone / length;
    const Vec3 at = points[i] - _view->eye;
    // From the point before to the point after, so that neighbouring quads meet without a gap at a
    // bend; at either end the point itself stands in for the missing one.
    const Vec3 along = points[std::min(i + 1, points.size() - 1)] - points[std::max<size_t>(i, 1) - 1];
    // At right angles to both the line and the view, which turns the flat side of the strip to the
    // camera.
    const Vec3 across = Cross(along, _view->isOrthographic ? _view->forward : at).Normalized() *
                        (Lerp(line.startWidth, line.endWidth, part) / 2);
    const Pixel ink = InkOf(Lerp(line.startColor, line.endColor, part), line.isAdditive);
    const float u = line.texture ? part : 0.5f;  // straight through the middle of a puff
    const Corner left{at - across, {u, 0}, ink}, right{at + across, {u, 1}, ink};
    if (i > 0) AddQuad(lastLeft, left, right, lastRight);
    lastLeft = left;
    lastRight = right;
  }
  AddPane(line.texture.get(), first, _view->DepthOf(points[points.size() / 2]));
}

// Neighbours in that order which are alike go in one call.
void DrawList::OrderPanes() {
  // Being stable, it leaves panes of equal depth in the order they were added.
  std::stable_sort(_panes.begin(), _panes.end(), [](const Pane& a, const Pane& b) {
    return a.queue != b.queue ? a.queue < b.queue : a.depth > b.depth;
  });
  for (const Pane& pane : _panes) {
    Batch* batch = pane.batch == NO_BATCH ? nullptr : &_batches[pane.batch];
    if (_steps.empty() || _steps.back().batch != batch || _steps.back().texture != pane.texture) {
      // A batch can have several steps, each with its own range. Panes of A at 30, B at 20 and A
      // at 10 make three: instance 0 of A, then B, then instance 1 of A.
      _steps.push_back(
          {pane.queue, batch, pane.texture, uint32_t(batch ? batch->instances.size() : _corners.size()), 0});
    }
    _steps.back().count += pane.count;
    if (batch) {
      batch->instances.push_back(_unorderedInstances[pane.first]);
    } else {
      const auto corners = std::span(_unorderedCorners).subspan(pane.first, pane.count);
      _corners.insert(_corners.end(), corners.begin(), corners.end());
    }
  }
}

void DrawList::End() {
  for (const Batch& batch : Batches()) {
    // Batches from Transparent on are still empty here, as their instances wait in the panes. No
    // batch is added any more, so their addresses hold.
    if (!batch.instances.empty()) _steps.push_back({batch.queue, &batch, nullptr, 0, uint32_t(batch.instances.size())});
  }
  std::stable_sort(_steps.begin(), _steps.end(), [](const Step& a, const Step& b) {
    return std::pair(a.queue, a.batch->material->shader) < std::pair(b.queue, b.batch->material->shader);
  });
  // Must come after the sort, whose comparison reads the batch of each step: steps made of corners
  // have none. It also keeps the panes behind everything solid in the order of drawing.
  OrderPanes();
}

}  // namespace engine
