/*
 * Collects triangles in one vertex and one index list and draws them in the order they came.
 * Neighbours with equal brushes share a stroke, which is a range of indices drawn by one call.
 * `Flush` uploads both lists once, then sets up the brush of each stroke and draws its range. A
 * change of target or a full atlas forces a flush first, because waiting strokes still depend on
 * the old state.
 */
#include "engine/draw/gl/flat_painter.hpp"

#include <cstddef>

namespace engine::gl {

// Red 1, green 0.5, blue 0 and alpha 0.5 give an `alpha` of 127.5 and the bytes 128, 64, 0, 128.
// Values are held to 0 to 1, and the comparison also turns NaN into 0.
Pixel Premultiplied(const Color& color) {
  const auto unit = [](float value) { return value > 0 ? std::min(value, 1.0f) : 0; };
  const float alpha = unit(color.a) * 255;
  const auto part = [&](float value) { return uint8_t(unit(value) * alpha + 0.5f); };
  return {part(color.r), part(color.g), part(color.b), part(1)};
}

// The vertex array remembers the attributes and their buffer, so `Flush` only has to bind
// `_layout`.
FlatPainter::FlatPainter() {
  glBindVertexArray(_layout);
  _vertexBuffer.Bind();
  PointTo({{0, 4, GL_FLOAT, offsetof(FlatVertex, at)},
           {1, 4, GL_UNSIGNED_SHORT, offsetof(FlatVertex, source)},
           {2, 4, GL_UNSIGNED_BYTE, offsetof(FlatVertex, color)},
           {3, 1, GL_FLOAT, offsetof(FlatVertex, grey)}},
          sizeof(FlatVertex));
  ProgramFor({.texture = _atlas.Texture()});  // a fault in the shader shows at once
}

void FlatPainter::Aim(const std::shared_ptr<Target>& target) {
  if (target == _target) return;
  // Has to run while `_target` is still the old one, since that is where it draws.
  Flush();
  _target = target;
}

// Drops the waiting triangles undrawn, as the clear would cover them. `Target::Bind` turns the
// scissor off, which would otherwise limit the clear.
void FlatPainter::Clear(const Color& color) {
  _strokes.clear();
  _vertices.clear();
  _indices.clear();
  _target->Bind();
  glClearColor(color.r, color.g, color.b, 1);
  glClear(GL_COLOR_BUFFER_BIT);
}

// Must run before the new indices are added, as the stroke starts at the present end of the list.
// Only the last stroke is compared, to keep the order: brushes A, B, A make three strokes.
void FlatPainter::Take(const Brush& brush) {
  if (_strokes.empty() || _strokes.back().brush != brush) _strokes.push_back({brush, _indices.size()});
}

void FlatPainter::AddQuad(const Brush& brush, const std::array<FlatVertex, 4>& corners) {
  Take(brush);
  const auto a = uint32_t(_vertices.size());
  _vertices.insert(_vertices.end(), corners.begin(), corners.end());
  // Two triangles along the diagonal from the first corner to the third. After 8 vertices the
  // indices are 8, 9, 10, 8, 10, 11.
  _indices.insert(_indices.end(), {a, a + 1, a + 2, a, a + 2, a + 3});
}

void FlatPainter::Add(const Brush& brush, std::span<const FlatVertex> vertices, std::span<const uint32_t> indices) {
  Take(brush);
  // Indices count from the caller's first vertex, so they are shifted by the vertices already
  // here. This must happen before the new ones are inserted.
  for (const uint32_t index : indices) _indices.push_back(uint32_t(_vertices.size()) + index);
  _vertices.insert(_vertices.end(), vertices.begin(), vertices.end());
}

bool FlatPainter::Place(int width, int height, const Pixel* pixels, AtlasPlace& place) {
  if (std::max(width, height) > _atlas.Side() / 2) return false;
  if (_atlas.Add(width, height, pixels, place)) return true;
  // Waiting strokes may still read pixels from the atlas, so they are drawn before it is emptied.
  Flush();
  _atlas.Empty();
  return _atlas.Add(width, height, pixels, place);
}

ShaderProgram& FlatPainter::ProgramFor(const Brush& brush) {
  const std::pair<bool, const char*> features[] = {{brush.texture != 0, "TEXTURED "},
                                                   {brush.wrap == Wrap::Repeat, "REPEATING "},
                                                   {!brush.fades[0].box.IsEmpty(), "FADING "},
                                                   {brush.mask != 0, "MASKED "}};
  size_t index = 0;
  // Builds a number from 0 to 15 with one bit a feature, the first one highest: textured and
  // masked gives 8 + 1 = 9. Each variant is compiled when first needed.
  for (const auto& [isThere, macro] : features) index = index * 2 + isThere;
  if (!_programs[index]) {
    std::string macros;
    for (const auto& [isThere, macro] : features) macros += isThere ? macro : "";
    _programs[index].emplace(std::vector<std::string>{"canvas.glsl"}, macros);
  }
  return *_programs[index];
}

void FlatPainter::Apply(const Brush& brush) {
  const Samplers& samplers = Context::Current().Shared<Samplers>();
  ShaderProgram& program = ProgramFor(brush);
  program.Use();
  program.Set("targetSize", float(_target->Box().x1), float(_target->Box().y1));
  if (brush.texture) {
    samplers.Bind(0, brush.texture, brush.filter, brush.wrap);
    program.Set("pictureSize", brush.textureSize.x, brush.textureSize.y);
  }
  if (brush.mask) {
    const auto& [a, b, c, d, x0, y0] = brush.toMask;
    samplers.Bind(1, brush.mask, Filter::Linear, Wrap::Clamp);
    program.Set("maskAxes", a, b, c, d);
    program.Set("maskOrigin", x0, y0);
  }
  if (const SoftEdges& inner = brush.fades[0]; !inner.box.IsEmpty()) {
    const auto set = [&](const char* box, const char* softness, const SoftEdges& fade) {
      program.Set(box, float(fade.box.x0), float(fade.box.y0), float(fade.box.x1), float(fade.box.y1));
      // A softness of 4 pixels gives 0.25. The lower bound avoids a division by zero and makes 0 a
      // steepness of 100, practically a hard edge.
      program.Set(softness, 1 / std::max(fade.softness.x, 0.01f), 1 / std::max(fade.softness.y, 0.01f));
    };
    set("innerBox", "innerSteepness", inner);
    set("outerBox", "outerSteepness", brush.fades[1].box.IsEmpty() ? SoftEdges{inner.box} : brush.fades[1]);
  }
  (brush.isOpaque ? glDisable : glEnable)(GL_BLEND);
  (brush.scissor.IsEmpty() ? glDisable : glEnable)(GL_SCISSOR_TEST);
  glScissor(brush.scissor.x0, brush.scissor.y0, brush.scissor.Width(), brush.scissor.Height());
}

void FlatPainter::Flush() {
  if (!_strokes.empty()) {
    _target->Bind();
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    // Comes before the index buffer is filled, because the vertex array records which index buffer
    // is bound.
    glBindVertexArray(_layout);
    _vertexBuffer.Fill(_vertices);
    _indexBuffer.Fill(_indices);
    for (size_t i = 0; i < _strokes.size(); ++i) {
      const size_t first = _strokes[i].firstIndex;
      // Strokes starting at 0, 6 and 18 with 24 indices in all draw 6, 12 and 6 of them.
      const size_t end = i + 1 < _strokes.size() ? _strokes[i + 1].firstIndex : _indices.size();
      Apply(_strokes[i].brush);
      glDrawElements(GL_TRIANGLES, GLsizei(end - first), GL_UNSIGNED_INT,
                     reinterpret_cast<const void*>(first * sizeof(uint32_t)));
    }
    Context::Current().drawCalls += _strokes.size();
  }
  _strokes.clear();
  _vertices.clear();
  _indices.clear();
}

}  // namespace engine::gl
