/*
 * Builds an OpenGL program from shader files on disk. The files are joined into one text, which is
 * compiled twice, with a different head for the vertex and the fragment stage. Line numbers in
 * that text encode the file, so that an error log can be turned back into paths and lines before
 * it is thrown. Uniform locations are looked up once and then remembered.
 */
#include "engine/draw/gl/shader_program.hpp"

#include <fmt/format.h>

#include <cstdio>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace engine::gl {
namespace {

std::string PathOfShader(const std::string& file) { return (ShaderProgram::Folder / file).string(); }

/// Not all drivers tell the number of a source, so the lines of the first file count from 1001, and so on.
constexpr unsigned LINES_PER_FILE = 1000;

// The text doesn't start with `#version`, which must come first and is in the head of each stage.
std::string JoinSources(const std::vector<std::string>& files, std::string_view macros) {
  std::string text = "precision highp float;\n";
  std::istringstream names{std::string(macros)};
  for (std::string name; names >> name;) text += fmt::format("#define {}\n", name);
  for (size_t i = 0; i < files.size(); ++i) {
    const std::ifstream stream(PathOfShader(files[i]));
    if (!stream) {
      throw std::runtime_error(
          fmt::format("The shader {} can't be read. Restore it, or install the game anew.", PathOfShader(files[i])));
    }
    text += fmt::format("#line {}\n{}\n", (i + 1) * LINES_PER_FILE + 1, (std::ostringstream() << stream.rdbuf()).str());
  }
  return text;
}

/// Drivers begin their lines with "0:2014(5)", "ERROR: 0:2014" or "0(2014)".
std::string WithFileNames(const std::string& log, const std::vector<std::string>& files) {
  std::string named;
  std::istringstream lines(log);
  for (std::string line; std::getline(lines, line);) {
    const size_t start = line.starts_with("ERROR: ") ? 7 : 0;
    unsigned row = 0;
    int end = 0;
    // Skips the source number and the `:` or `(`, reads the line and notes where it ended.
    // "0:2014(5): error" gives row 2014 and end 6, so it becomes the second file's path followed
    // by ":14(5): error".
    std::sscanf(line.c_str() + start, "%*u%*[:(]%u%n", &row, &end);
    // Rows below 1000, or a line without a number, wrap around to a huge value and leave the text
    // as it is.
    if (const unsigned file = row / LINES_PER_FILE - 1; file < files.size()) {
      line = fmt::format("{}:{}{}", PathOfShader(files[file]), row % LINES_PER_FILE, line.substr(start + end));
    }
    named += "\n" + line;
  }
  return named;
}

[[noreturn]] void FailToCompile(const std::string& log, const std::vector<std::string>& files) {
  throw std::runtime_error(
      fmt::format("The shader {} doesn't compile. Mend it, or if it is unchanged, update the graphics driver.{}",
                  PathOfShader(files.back()), WithFileNames(log, files)));
}

}  // namespace

ShaderProgram::ShaderProgram(const std::vector<std::string>& files, std::string_view macros) {
  constexpr std::pair<GLenum, const char*> STAGES[] = {
      {GL_VERTEX_SHADER, "#version 300 es\n#define VERTEX\n#define VARYING out\n"},
      {GL_FRAGMENT_SHADER, "#version 300 es\n#define FRAGMENT\n#define VARYING in\n"}};
  const std::string source = JoinSources(files, macros);
  char log[2048] = "";
  GLint isSound = 0;
  for (const auto& [stage, head] : STAGES) {
    const GLuint shader = glCreateShader(stage);
    const char* texts[] = {head, source.c_str()};
    glShaderSource(shader, 2, texts, nullptr);
    glCompileShader(shader);
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isSound);
    glGetShaderInfoLog(shader, sizeof(log), nullptr, log);
    glAttachShader(_name, shader);
    glDeleteShader(shader);  // goes with the program
    // When this throws, `_name` is still destroyed and queues the program for `Name::Sweep`.
    if (!isSound) FailToCompile(log, files);
  }
  glLinkProgram(_name);
  glGetProgramiv(_name, GL_LINK_STATUS, &isSound);
  glGetProgramInfoLog(_name, sizeof(log), nullptr, log);
  if (!isSound) FailToCompile(log, files);
  // `glUniform1i` acts on the program in use. `picture` needs no such call, since samplers start
  // at unit 0.
  Use();
  glUniform1i(Find("second"), 1);
}

// Compares addresses, not text, so callers must pass literals: a reused buffer would get the
// location of its earlier name. A uniform that isn't there is remembered as -1, which OpenGL
// ignores when it is set.
GLint ShaderProgram::Find(const char* uniform) {
  for (const auto& [name, location] : _uniforms) {
    if (name == uniform) return location;
  }
  return _uniforms.emplace_back(uniform, glGetUniformLocation(_name, uniform)).second;
}

}  // namespace engine::gl
