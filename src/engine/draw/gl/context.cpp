/*
 * Keeps the program's one OpenGL context and tracks what was made in it. `Context::Current`
 * returns the adopted context, or first makes one on an EGL display without a surface. A `Name`
 * stores the number of its context, and `End` raises that number, so names from an ended context
 * read as 0. A `Name` that dies while its context lives is put on a shared list, and `Sweep` later
 * deletes the object itself.
 */
#include "engine/draw/gl/context.hpp"

#define EGL_NO_X11
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <fmt/format.h>
#include <malloc.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include <string_view>
#include <thread>
#include <vector>

namespace engine::gl {
namespace {

struct Contexts {
  std::unique_ptr<Context> current;
  uint32_t number = 1;  // of the current one, or the next
  EGLDisplay display = EGL_NO_DISPLAY;
  EGLContext unseen = EGL_NO_CONTEXT;
  std::vector<std::pair<Name::Kind, GLuint>> orphans;
};

// Lives as long as the program: textures in static objects may outlast any order of destruction.
Contexts& TheContexts() {
  // No destructor ever runs for it, so `~Name` can still add to `orphans` while static objects are
  // torn down.
  static Contexts& contexts = *new Contexts;
  return contexts;
}

void MakeUnseenContext() {
  Contexts& all = TheContexts();
  // Mesa's driver that draws nothing, for measuring, loses the memory of every buffer when it runs on a thread.
  if (std::getenv("GALLIUM_NOOP")) setenv("GALLIUM_THREAD", "0", 0);
  all.display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
  if (!eglInitialize(all.display, nullptr, nullptr)) FailWithoutGl("EGL finds no driver that works without a display");
  const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
  // Must come before `eglCreateContext`, which makes a context for whichever API is bound.
  eglBindAPI(EGL_OPENGL_ES_API);
  all.unseen = eglCreateContext(all.display, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, version);
  if (!all.unseen || !eglMakeCurrent(all.display, EGL_NO_SURFACE, EGL_NO_SURFACE, all.unseen)) {
    FailWithoutGl(fmt::format("EGL gives no context, error {:#x}", eglGetError()).c_str());
  }
}

/// Drivers take and free megabytes in every frame. Handing them back to the system each time makes drawing in software
/// up to four times as slow.
void KeepFreedMemory() {
  mallopt(M_TRIM_THRESHOLD, 128 << 20);
  // Blocks below 32 MiB come from the heap instead of a mapping of their own, which would go back
  // to the system at every free.
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
}

}  // namespace

void FailWithoutGl(const char* reason) {
  throw std::runtime_error(
      fmt::format("There is no OpenGL ES 3 to draw with ({}). Install the graphics card's driver, or the Debian "
                  "packages libegl1, libgles2 and libgl1-mesa-dri, which draw without a card.",
                  reason));
}

// Needs a current OpenGL context. The state set here is set once and holds until the context ends.
Context::Context() {
  const auto* renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  if (!renderer) FailWithoutGl("the driver doesn't answer");
  for (const char* name : {"llvmpipe", "softpipe", "SwiftShader"}) {
    isSoftware |= std::string_view(renderer).find(name) != std::string_view::npos;
  }
  KeepFreedMemory();
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largestTexture);
  // Rows are uploaded without padding. With the default of 4, a picture 5 wide with one byte a
  // pixel would be read as 8 bytes a row.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glDisable(GL_DITHER);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);  // alpha is multiplied in everywhere
  glDepthFunc(GL_LEQUAL);
}

Context& Context::Current() {
  if (!Exists()) {
    MakeUnseenContext();
    Adopt();
  }
  return *TheContexts().current;
}

bool Context::Exists() { return TheContexts().current != nullptr; }

// The number stays as it is, so `End` has to come between two contexts. Otherwise names from the
// first would pass as valid in the second.
void Context::Adopt() { TheContexts().current.reset(new Context); }

void Context::End() {
  Contexts& all = TheContexts();
  if (all.current) glFinish();
  // Raised before the shared objects go, so that their names already read as 0 and aren't queued
  // for deletion in a later context.
  ++all.number;
  all.current.reset();
  all.orphans.clear();
  // A window's context belongs to the window; only the one made here is destroyed here.
  if (!all.unseen) return;
  eglMakeCurrent(all.display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
  eglDestroyContext(all.display, std::exchange(all.unseen, EGL_NO_CONTEXT));
}

// 16 processors give 4 threads, 2 give 2. The last argument 0 lets a value that is already in the
// environment win.
void Context::SpareTheProcessor() {
  constexpr unsigned MOST_THREADS = 4;
  setenv("LP_NUM_THREADS", std::to_string(std::min(std::thread::hardware_concurrency(), MOST_THREADS)).c_str(), 0);
}

Name::Name(Kind kind) : _kind(kind), _context(TheContexts().number) {
  switch (kind) {
    case Texture:
      glGenTextures(1, &_name);
      break;
    case Buffer:
      glGenBuffers(1, &_name);
      break;
    case VertexArray:
      glGenVertexArrays(1, &_name);
      break;
    case Framebuffer:
      glGenFramebuffers(1, &_name);
      break;
    case Renderbuffer:
      glGenRenderbuffers(1, &_name);
      break;
    case Sampler:
      glGenSamplers(1, &_name);
      break;
    case Program:
      _name = glCreateProgram();
      break;
  }
}

// Swapping hands the old object to `other`, whose destructor queues it. The move constructor
// relies on this too, starting from an empty name.
Name& Name::operator=(Name&& other) noexcept {
  std::swap(_kind, other._kind);
  std::swap(_name, other._name);
  std::swap(_context, other._context);
  return *this;
}

// Makes no OpenGL call. Empty names and those of an ended context convert to 0 and are left out.
Name::~Name() {
  if (*this) TheContexts().orphans.emplace_back(_kind, _name);
}

Name::operator GLuint() const { return _context == TheContexts().number ? _name : 0; }

void Name::Sweep() {
  using Delete = void (*)(GLsizei, const GLuint*);
  // Indexed by `Name::Kind`, so the order must match that enum.
  static const Delete byKind[] = {glDeleteTextures,
                                  glDeleteBuffers,
                                  glDeleteVertexArrays,
                                  glDeleteFramebuffers,
                                  glDeleteRenderbuffers,
                                  glDeleteSamplers,
                                  [](GLsizei, const GLuint* name) { glDeleteProgram(*name); }};
  for (const auto& [kind, name] : std::exchange(TheContexts().orphans, {})) byKind[kind](1, &name);
}

void Stream::Begin(size_t bytes) {
  Bind();
  _written = 0;
  // A quarter is added when it grows: asking for 1000 bytes at first makes room for 1250, and a
  // later 1200 fits without a change of size.
  if (bytes > _room) _room = bytes + bytes / 4;
  // Passing no data gives the buffer fresh storage, while draws still under way keep the old one.
  glBufferData(_target, static_cast<GLsizeiptr>(_room), nullptr, GL_STREAM_DRAW);
}

// Writes of 100 and then 40 bytes return 0 and 100. The buffer must still be bound, and the sum
// must stay within what `Begin` was asked for.
size_t Stream::Write(std::span<const std::byte> bytes) {
  glBufferSubData(_target, static_cast<GLintptr>(_written), static_cast<GLsizeiptr>(bytes.size()), bytes.data());
  return std::exchange(_written, _written + bytes.size());
}

// Works on the bound vertex array and `GL_ARRAY_BUFFER`. Bytes are normalised, so 255 arrives as
// 1.0, while an unsigned short of 300 arrives as 300.0.
void PointTo(std::initializer_list<Attribute> attributes, GLsizei stride, size_t start) {
  for (const auto& [location, count, type, offset] : attributes) {
    glEnableVertexAttribArray(location);
    glVertexAttribPointer(location, count, type, type == GL_BYTE || type == GL_UNSIGNED_BYTE, stride,
                          reinterpret_cast<const void*>(start + offset));
  }
}

}  // namespace engine::gl
