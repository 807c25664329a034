#pragma once

#include <GLES3/gl3.h>

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <typeindex>
#include <utility>
#include <vector>

// OpenGL ES 3.0. Only the canvas, the window and the scenery's painter read the headers of this folder.

namespace engine::gl {

/// The one context of the program, on the main thread: the window's, or else one without a display.
/// When one ends, all that lay on the card goes with it, and is made anew from memory in the next.
class Context {
 public:
  /// Without a window, makes one when first asked. Throws with advice where there is no OpenGL ES 3.
  static Context& Current();
  static bool Exists();
  /// Takes on the one that a window has just made current.
  static void Adopt();
  /// Before a window makes its own, and before it deletes it.
  static void End();
  /// Keeps drawing in software to a few threads, for programs that run side by side. Call it before others start.
  static void SpareTheProcessor();

  /// The one T of this context, made when first asked for.
  template <class T>
  T& Shared() {
    auto& shared = _shared[typeid(T)];
    if (!shared) shared = std::make_shared<T>();
    return *static_cast<T*>(shared.get());
  }

  bool isSoftware = false;  ///< there is no card: the processor draws
  int largestTexture = 0;   ///< pixels a side
  size_t drawCalls = 0;     ///< since it began

 private:
  Context();

  std::map<std::type_index, std::shared_ptr<void>> _shared;
};

/// The text for whoever has no OpenGL ES 3.
[[noreturn]] void FailWithoutGl(const char* reason);

/// Owns something on the card. It reads as none once its context has ended.
class Name {
 public:
  enum Kind { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer, Sampler, Program };

  Name() = default;
  explicit Name(Kind kind);
  Name(Name&& other) noexcept { *this = std::move(other); }
  Name& operator=(Name&& other) noexcept;
  ~Name();

  operator GLuint() const;

  /// Deletes what has lost its owner. That is put off until here, since what waits to be drawn may still need it.
  static void Sweep();

 private:
  Kind _kind = Texture;
  GLuint _name = 0;
  uint32_t _context = 0;
};

/// Where a value lies in the bound vertex buffer. Bytes count as parts of 1.
struct Attribute {
  GLuint location;
  GLint count;
  GLenum type;
  size_t offset;
};
void PointTo(std::initializer_list<Attribute> attributes, GLsizei stride, size_t start = 0);

/// A buffer with contents that stay, which is left bound.
template <class T>
Name MakeBuffer(GLenum target, const std::vector<T>& values) {
  Name buffer(Name::Buffer);
  glBindBuffer(target, buffer);
  glBufferData(target, static_cast<GLsizeiptr>(values.size() * sizeof(T)), values.data(), GL_STATIC_DRAW);
  return buffer;
}

/// A buffer that is filled anew for every picture, without waiting for what is being drawn from it. Its size seldom
/// changes, so that the driver can use the same memory again.
class Stream {
 public:
  explicit Stream(GLenum target) : _target(target) {}

  void Bind() const { glBindBuffer(_target, _name); }
  /// Binds it, with room for so many bytes.
  void Begin(size_t bytes);
  /// Adds to what was written since `Begin`, and tells where that starts.
  size_t Write(std::span<const std::byte> bytes);
  template <class Values>
  void Fill(const Values& values) {
    const auto bytes = std::as_bytes(std::span(values));
    Begin(bytes.size());
    Write(bytes);
  }
  GLuint GetName() const { return _name; }

 private:
  GLenum _target;
  Name _name{Name::Buffer};
  size_t _room = 0, _written = 0;
};

}  // namespace engine::gl
