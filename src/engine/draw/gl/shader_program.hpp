#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/gl/context.hpp"

namespace engine::gl {

/// A vertex and a fragment shader, ready for use.
///
/// Both are made of the same files, one after the other, with VERTEX or FRAGMENT defined. `VARYING` is `out` in the one
/// and `in` in the other. The samplers `picture` and `second` read the texture units 0 and 1.
class ShaderProgram {
 public:
  /// `files` are looked for in `Folder`; `macros` are names with spaces between them.
  /// Throws with file and line when they don't compile.
  ShaderProgram(const std::vector<std::string>& files, std::string_view macros);

  static inline std::filesystem::path Folder = "assets/shaders";

  void Use() const { glUseProgram(_name); }
  /// These set uniforms of the program in use. One that it doesn't have is passed over.
  void Set(const char* uniform, float x, float y) { glUniform2f(Find(uniform), x, y); }
  void Set(const char* uniform, float x, float y, float z, float w) { glUniform4f(Find(uniform), x, y, z, w); }

 private:
  GLint Find(const char* uniform);

  Name _name{Name::Program};
  std::vector<std::pair<const char*, GLint>> _uniforms;  // by the address of the literal
};

}  // namespace engine::gl
