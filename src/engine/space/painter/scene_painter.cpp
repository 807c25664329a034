/*
 * Turns a draw list into OpenGL calls for one camera. Paint keeps the list and the shot in members
 * that its helpers read, uploads the shot, the instances and the loose corners once, and then
 * walks the steps in their order. Shadows and rims come between the steps below Solid and the
 * rest, so the list has to put the lower queues first. A step with a batch is drawn as instances
 * of a mesh, one without as plain triangles from the corner buffer. Both pointers are borrowed
 * from the arguments of Paint, so the helpers that read them work only during that call.
 */
#include "engine/space/painter/scene_painter.hpp"

#include <cstddef>

#include "engine/space/painter/mesh_on_card.hpp"
#include "engine/space/painter/patterns.hpp"
#include "engine/space/painter/shaders.hpp"

namespace engine {
namespace {

using Instance = DrawList::Instance;

/// The block of the same name in world.glsl.
struct ShotBlock {
  // Three floats and a fourth fill the sixteen bytes of a vec4, so that the fields lie in the
  // buffer without gaps.
  struct Row {
    Vec3 xyz;
    float w = 0;
  };
  // No row holds the place of the eye, so these fit only places that are measured from the eye.
  // Heights further on are handed over less `eye.y` for the same reason.
  Row toClip[4];
  Row eyeAndTime, forwardAndPerspective, toSun;
  // The alpha of the fog's colour is 0 while the fog is off.
  Color sunLight, skyLight, groundLight, shadowColor, fogColor;
  // The first holds the fog's start, one over its depth, the height of the flat ground from the
  // eye, and in `w` whether there is flat ground at all. The second holds the shade, one over the
  // size, and how far the clouds have come in x and y.
  Row fogAndFloor, clouds;
};

void Switch(GLenum capability, bool isOn) { (isOn ? glEnable : glDisable)(capability); }

/// Sets how the next triangles meet what is drawn already.
void SetSurface(int flags, int queue) {
  Switch(GL_BLEND, flags & ShaderTraits::Blends);
  Switch(GL_CULL_FACE, !(flags & ShaderTraits::TwoSided));
  // From Overlay on nothing is tested against depth, and OpenGL then writes no depth either,
  // whatever the mask says.
  Switch(GL_DEPTH_TEST, queue < Material::Overlay);
  glDepthMask(flags & ShaderTraits::Hides ? GL_TRUE : GL_FALSE);
  Switch(GL_POLYGON_OFFSET_FILL, flags & ShaderTraits::Lies);
  // Negative offsets pull a surface toward the eye. Queues below Decal get -1 and -4, the others
  // -2 and -8, so of two that lie in the same place the later kind wins.
  const float lift = queue < Material::Decal ? 1 : 2;  // bridges and wakes lie on the sea, as that does on the ground
  glPolygonOffset(-lift, -4 * lift);
}

}  // namespace

ScenePainter::ScenePainter()
    : _samplers(gl::Context::Current().Shared<gl::Samplers>()), _noise(MakeNoise()), _puff(MakePuff()) {
  using Corner = DrawList::Corner;
  // The layout remembers the buffer that is bound while the pointers are set, so both are bound
  // first.
  glBindVertexArray(_cornerLayout);
  _cornerBuffer.Bind();
  gl::PointTo({{0, 3, GL_FLOAT, offsetof(Corner, position)},
               {2, 4, GL_UNSIGNED_BYTE, offsetof(Corner, color)},
               {3, 2, GL_FLOAT, offsetof(Corner, uv)}},
              sizeof(Corner));
  // These are taken from the back, so the last shader of the table is readied first and the rim
  // last. Rows that share a file and variant come up twice, and the second time Use finds the
  // program already made.
  _unprepared = {{"rim", "", false}, {"particles", "", true}, {"shadow", "FLYING", true}, {"shadow", "", true}};
  for (const ShaderTraits& traits : AllShaders()) {
    for (const bool isTextured : {false, true}) _unprepared.push_back({traits.file, traits.variant, isTextured});
  }
}

size_t ScenePainter::Paint(const DrawList& list, const Shot& shot) {
  _list = &list;
  _shot = &shot;
  _triangles = 0;
  const gl::PixelBox& box = shot.pixels;
  glViewport(box.x0, box.y0, box.Width(), box.Height());
  // Clearing ignores the viewport and heeds only the scissors, which keep it inside this camera's
  // part of the target.
  glScissor(box.x0, box.y0, box.Width(), box.Height());
  glEnable(GL_SCISSOR_TEST);
  // A clear of the depth buffer obeys the mask, which the last step of an earlier call may have
  // left off.
  glDepthMask(GL_TRUE);
  glClearColor(shot.background.r, shot.background.g, shot.background.b, 1);
  // A background with alpha 0 keeps the colours that are there already, while the depth starts
  // anew in either case.
  glClear(GL_DEPTH_BUFFER_BIT | (shot.background.a > 0 ? GL_COLOR_BUFFER_BIT : 0));
  glDisable(GL_SCISSOR_TEST);

  PrepareShader();
  UploadShot();
  UploadInstances();
  if (!list.Corners().empty()) _cornerBuffer.Fill(list.Corners());

  // Shadows and rims go over the land and under all that stands on it.
  const auto steps = list.Steps();
  // Both loops share this iterator, so the second goes on where the first stopped. Shadows and
  // rims aren't tested against depth. Painted any later, they would cover the models too.
  auto step = steps.begin();
  for (; step != steps.end() && step->queue < Material::Solid; ++step) PaintStep(*step);
  if (gl::Context::Current().isSoftware) glFlush();  // the land has few vertices and most of the pixels
  PaintShadows();
  PaintRims();
  for (; step != steps.end(); ++step) PaintStep(*step);
  glDisable(GL_POLYGON_OFFSET_FILL);
  return _triangles;
}

/// Compiling a shader takes a good part of a frame. So each frame readies one, and most are there when the loading
/// screen goes.
void ScenePainter::PrepareShader() {
  if (_unprepared.empty()) return;
  // This has to be a copy, as the element is gone after `pop_back`.
  const auto [file, variant, isTextured] = _unprepared.back();
  _unprepared.pop_back();
  Use(file, variant, isTextured);
}

void ScenePainter::UploadShot() {
  const View& view = _shot->view;
  const Scenery& scenery = _shot->scenery;
  const Daylight& day = scenery.daylight;
  const Fog& fog = scenery.fog;
  const Clouds& clouds = scenery.clouds;
  // Moving the place that is looked up backward moves the clouds forward. With a wind of 2, a size
  // of 100 and 25 seconds, it is -0.5, half a size against the wind.
  const Vec2 cloudsCame = clouds.wind * (-float(_shot->time) / clouds.size);
  // These bring depth into OpenGL's range from -1 to 1. With nearest 1 and farthest 3, sum is 4
  // and range 2. In perspective, depth 1 gives 1 × 2 - 3 = -1 and depth 3 gives 6 - 3 = 3, which
  // divided by the depth are -1 and 1.
  const float sum = view.farthest + view.nearest, range = view.farthest - view.nearest;
  // One of the two is zero, depending on the kind of camera, so the sum picks the other.
  const Vec2 half = view.half + view.spread;
  const bool isFlat = view.isOrthographic;
  using Row = ShotBlock::Row;
  // A fog that ends where it starts counts as 0.001 deep, which avoids a division by zero.
  const ShotBlock block[] = {{
      {{view.right / half.x},
       {-view.up / half.y},  // targets are upside down
       isFlat ? Row{view.forward * (2 / range), -sum / range}
              : Row{view.forward * (sum / range), -2 * view.farthest * view.nearest / range},
       isFlat ? Row{{}, 1} : Row{view.forward}},
      {view.eye, float(_shot->time)},
      {view.forward, isFlat ? 0.0f : 1.0f},
      {day.toSun},
      day.sun,
      day.sky,
      day.ground,
      day.shadow,
      {fog.color.r, fog.color.g, fog.color.b, fog.isOn ? fog.color.a : 0},
      {{fog.start, 1 / std::max(fog.end - fog.start, 1e-3f), scenery.flatGround.value_or(0) - view.eye.y},
       scenery.flatGround ? 1.0f : 0.0f},
      {{clouds.shade, 1 / clouds.size, cloudsCame.x}, cloudsCame.y},
  }};
  _shotBuffer.Fill(block);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, _shotBuffer.GetName());
}

// Lays the instances of all batches end to end in one buffer, whose size is added up beforehand.
// The starts are kept in the order of the batches, and DrawInstances relies on that to find them
// by index.
void ScenePainter::UploadInstances() {
  size_t count = 0;
  for (const auto& batch : _list->Batches()) count += batch.instances.size();
  _instanceBuffer.Begin(count * sizeof(Instance));
  _batchStarts.clear();
  for (const auto& batch : _list->Batches()) {
    _batchStarts.push_back(_instanceBuffer.Write(std::as_bytes(std::span(batch.instances))));
  }
}

// The key holds views, not strings, so the names passed in must outlive the painter, as literals
// and the shader table do. The pointer stays good when more programs are added, since a map
// doesn't move its entries.
gl::ShaderProgram* ScenePainter::Use(std::string_view file, std::string_view variant, bool isTextured) {
  auto [known, isNew] = _programs.try_emplace({file, variant, isTextured});
  std::optional<gl::ShaderProgram>& program = known->second;
  if (isNew) {
    // If this fails, the entry stays in the map without a program. Later calls then return null at
    // once instead of compiling again in each frame.
    Guard("shader", [&] {
      program.emplace(std::vector<std::string>{"world.glsl", std::string(file) + ".glsl"},
                      std::string(variant) + (isTextured ? " TEXTURED" : ""));
    });
  }
  if (!program) return nullptr;
  program->Use();
  return &*program;
}

void ScenePainter::BindTexture(int unit, const Texture& texture, gl::Wrap wrap) {
  _samplers.Bind(unit, gl::OnCard(texture, gl::Filter::Reducing), gl::Filter::Reducing, wrap);
}

// The program must be in use already, which PaintStep sees to.
void ScenePainter::SetMaterial(gl::ShaderProgram& program, const Material& material) {
  const bool isPatch = !material.repeats && (material.shader == Shader::Ground || material.shader == Shader::Sea);
  if (material.texture && isPatch) {
    // A piece of land is painted for the distance that it is seen from, and needs no smaller copies.
    _samplers.Bind(0, gl::OnCard(*material.texture, gl::Filter::Linear), gl::Filter::Linear, gl::Wrap::Clamp);
  } else if (material.texture) {
    BindTexture(0, *material.texture, material.repeats ? gl::Wrap::Repeat : gl::Wrap::Clamp);
  }
  // The times are subtracted as doubles before the result becomes a float, so a clock that has run
  // for long still flows smoothly. A flow of 0.5 after 3 seconds shifts the texture by 1.5.
  const Vec2 offset = material.textureOffset + material.textureFlow * float(_shot->time - material.startTime);
  program.Set("uvScaleAndOffset", material.textureScale.x, material.textureScale.y, offset.x, offset.y);
  if (material.shader == Shader::Ground || material.shader == Shader::Sea) {
    BindTexture(1, material.detail ? *material.detail : _noise, gl::Wrap::Repeat);
    program.Set("detailScale", 1 / material.detailSize, 1 / material.detailSize);
  }
  if (material.shader == Shader::Arrow) {
    program.Set("arrow", material.bodyLength, material.currTime, material.playTime, material.stayTime);
  }
}

// Needs a program in use. The mesh may differ from the batch's own, as for shadows, but the batch
// must be the very element of the list and no copy, because its index is worked out from its
// address.
void ScenePainter::DrawInstances(const Mesh& mesh, const DrawList::Batch& batch, size_t first, size_t count) {
  constexpr GLuint AT = MeshOnCard::FIRST_INSTANCE_ATTRIBUTE;
  // This comes first, so that the pointers below join the mesh's own attributes. They are set for
  // each draw, as one mesh can serve several batches.
  MeshOnCard::Of(mesh).Bind(mesh);
  _instanceBuffer.Bind();
  // An instanced draw starts at instance 0, so `first` is reached by moving the pointers ahead by
  // that many instances.
  gl::PointTo({{AT, 4, GL_FLOAT, offsetof(Instance, position)},
               {AT + 1, 4, GL_FLOAT, offsetof(Instance, rotation)},
               {AT + 2, 3, GL_FLOAT, offsetof(Instance, scale)},
               {AT + 3, 4, GL_FLOAT, offsetof(Instance, color)},
               {AT + 4, 4, GL_FLOAT, offsetof(Instance, tintColor)},
               {AT + 5, 4, GL_FLOAT, offsetof(Instance, highlight)}},
              sizeof(Instance), _batchStarts[&batch - _list->Batches().data()] + first * sizeof(Instance));
  glFrontFace(batch.isMirrored ? GL_CW : GL_CCW);  // upside down, clockwise is the other way round
  // Leftover indices that make no whole triangle are dropped: 10 indices give 3 triangles and draw
  // 9.
  const size_t triangles = mesh.triangles.size() / 3;
  glDrawElementsInstanced(GL_TRIANGLES, GLsizei(triangles * 3), GL_UNSIGNED_INT, nullptr, GLsizei(count));
  Count(triangles * count);
}

void ScenePainter::Count(size_t triangles) {
  gl::Context& context = gl::Context::Current();
  ++context.drawCalls;
  _triangles += triangles;
  // In software this thread works out the vertices, and others fill in the pixels once they are handed over. Doing so
  // now and then lets both work at the same time.
  constexpr size_t HANDFUL = 40'000;
  // True when the sum has passed a multiple of HANDFUL: going from 39,000 to 41,000 flushes, going
  // on to 79,000 doesn't.
  if (context.isSoftware && _triangles / HANDFUL != (_triangles - triangles) / HANDFUL) glFlush();
}

void ScenePainter::PaintStep(const DrawList::Step& step) {
  if (!step.batch) return PaintCorners(step);
  const Material& material = *step.batch->material;
  const ShaderTraits& traits = TraitsOf(material.shader);
  gl::ShaderProgram* program = Use(traits.file, traits.variant, material.texture != nullptr);
  if (!program) return;
  // The material can only add two-sidedness, not take it from a shader that has it.
  SetSurface(traits.flags | (material.isTwoSided ? ShaderTraits::TwoSided : 0), step.queue);
  SetMaterial(*program, material);
  DrawInstances(*step.batch->mesh, *step.batch, step.first, step.count);
}

void ScenePainter::PaintCorners(const DrawList::Step& step) {
  if (!Use("particles", "", true)) return;
  SetSurface(ShaderTraits::Blends | ShaderTraits::TwoSided | ShaderTraits::Lies, step.queue);
  // Without a picture of its own a step gets the puff, whose white middle also serves for plain
  // lines.
  BindTexture(0, step.texture ? *step.texture : _puff, gl::Wrap::Clamp);
  glBindVertexArray(_cornerLayout);
  glDrawArrays(GL_TRIANGLES, GLint(step.first), GLsizei(step.count));
  Count(step.count / 3);
}

void ScenePainter::PaintShadows() {
  // Blended, without a depth test and without writing depth, so shadows leave no trace that could
  // hide the models drawn after them.
  SetSurface(ShaderTraits::Blends | ShaderTraits::TwoSided, Material::Overlay);
  for (const auto& batch : _list->Batches()) {
    if (batch.shadow == Shadow::None) continue;
    gl::ShaderProgram* program = Use("shadow", batch.shadow == Shadow::Flying ? "FLYING" : "", true);
    if (!program) return;
    MeshOnCard& onCard = MeshOnCard::Of(*batch.mesh);
    // The names follow the order of the members in Silhouette. Batches with known right angles get
    // the shadow that the sun casts, the others the view from above.
    const auto& [texture, area, height, lean] =
        batch.quarterTurns ? onCard.CastShadow(*batch.mesh, *batch.quarterTurns, _shot->scenery.daylight.toSun)
                           : onCard.SilhouetteFor(*batch.mesh, batch.shadow);
    _samplers.Bind(0, texture, gl::Filter::Linear, gl::Wrap::Clamp);
    program->Set("area", area.Center().x, area.Center().y, area.width, area.height);
    program->Set("heightAndGround", height, _shot->scenery.groundLevel - _shot->view.eye.y);
    // One square is drawn for each instance of the batch, whatever steps it is split into.
    DrawInstances(*Mesh::Square(), batch, 0, batch.instances.size());
  }
}

// The shape is drawn in one colour a little to each side, and then covered by the model itself.
void ScenePainter::PaintRims() {
  constexpr float RIM_OF_SCREEN = 1.0f / 450;  // of its height
  // No depth is written, so the model can still cover the middle and leave just the border.
  SetSurface(0, Material::Overlay);
  for (const auto& batch : _list->Batches()) {
    if (!(TraitsOf(batch.material->shader).flags & ShaderTraits::HasRim)) continue;
    gl::ShaderProgram* program = Use("rim", "", false);
    if (!program) return;
    // At a height of 900 pixels this is 2, and below 450 it stays at 1 so that the rim doesn't
    // vanish.
    const float pixels = std::max(1.0f, _shot->pixels.Height() * RIM_OF_SCREEN);
    for (const Vec2 side : {Vec2{-1, -1}, {1, -1}, {-1, 1}, {1, 1}}) {
      // The target is 2 units wide in clip space, so 2 pixels of 1600 are a shift of 0.0025.
      program->Set("shift", side.x * pixels * 2 / _shot->pixels.Width(), side.y * pixels * 2 / _shot->pixels.Height());
      DrawInstances(*batch.mesh, batch, 0, batch.instances.size());
    }
  }
}

}  // namespace engine
