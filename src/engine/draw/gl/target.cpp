/*
 * Holds an off-screen picture whose framebuffers and buffers are made when first bound. The flat
 * and the deep framebuffer share one colour buffer, while the smooth one has its own, which
 * `Resolve` copies over. After a context ends the names read as 0, so the next binding makes
 * everything anew.
 */
#include "engine/draw/gl/target.hpp"

#include <fmt/format.h>

#include <stdexcept>

namespace engine::gl {
namespace {

constexpr int SAMPLES = 4;  // every card with OpenGL ES 3 has that many

void ClearToBlack() {
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
}

}  // namespace

// Attaches to the framebuffer that is bound, so bind that first. On a throw the caller's member
// stays empty, and the next binding tries again.
Name Target::Attach(GLenum attachment, GLenum format, int samples) const {
  Name buffer(Name::Renderbuffer);
  glBindRenderbuffer(GL_RENDERBUFFER, buffer);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, _box.x1, _box.y1);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
    throw std::runtime_error(fmt::format(
        "The graphics card has no room for a picture of {} × {} pixels. Choose a smaller size.", _box.x1, _box.y1));
  }
  return buffer;
}

void Target::Bind(GLuint framebuffer) const {
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glViewport(0, 0, _box.x1, _box.y1);
  // Clears and blits obey the scissor too, and one left on would cut them off.
  glDisable(GL_SCISSOR_TEST);
}

void Target::Bind() {
  if (_color) return Bind(_flat);
  Bind(_flat = Name(Name::Framebuffer));
  _color = Attach(GL_COLOR_ATTACHMENT0, GL_RGBA8, 0);
  ClearToBlack();
}

void Target::BindDeep() {
  if (_depth) return Bind(_deep);
  // Makes sure that the colour buffer exists before the deep framebuffer shares it.
  Bind();
  Bind(_deep = Name(Name::Framebuffer));
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _color);
  _depth = Attach(GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT24, 0);
}

void Target::BindSmooth() {
  if (!_smoothDepth) {
    Bind(_smooth = Name(Name::Framebuffer));
    _smoothColor = Attach(GL_COLOR_ATTACHMENT0, GL_RGBA8, SAMPLES);
    _smoothDepth = Attach(GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT24, SAMPLES);
  }
  Bind(_smooth);
  // Clears the colour at every call, but not the depth.
  ClearToBlack();
}

void Target::Resolve() {
  Bind();
  // `Bind` set the flat framebuffer for both reading and drawing; only reading moves to the smooth
  // one.
  glBindFramebuffer(GL_READ_FRAMEBUFFER, _smooth);
  glBlitFramebuffer(0, 0, _box.x1, _box.y1, 0, 0, _box.x1, _box.y1, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void Target::ShowAt(int x, int y) {
  Bind();
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  ClearToBlack();
  // The target rows run from `y + _box.y1` down to `y`, which flips the picture: row 0 lands at
  // the top.
  glBlitFramebuffer(0, 0, _box.x1, _box.y1, x, y + _box.y1, x + _box.x1, y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

Image Target::Read() {
  Bind();
  Image image(_box.x1, _box.y1);
  // Row 0 is already the top one, so the rows need no flipping.
  glReadPixels(0, 0, _box.x1, _box.y1, GL_RGBA, GL_UNSIGNED_BYTE, image.Pixels().data());
  for (Pixel& pixel : image.Pixels()) pixel.a = 255;
  return image;
}

}  // namespace engine::gl
