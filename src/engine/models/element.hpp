#pragma once

#include <pugixml.hpp>
#include <string_view>
#include <vector>

#include "engine/core/math.hpp"
#include "engine/models/shapes.hpp"

namespace engine {

/// An element of a model that is written out, with its attributes as values. What doesn't fit throws ModelError.
class ModelElement {
 public:
  explicit ModelElement(pugi::xml_node node);

  pugi::xml_node Node() const { return _node; }
  std::string_view Kind() const { return _node.name(); }
  bool Has(const char* name) const { return _node.attribute(name); }

  std::string_view Text(const char* name, std::string_view otherwise = "");
  bool Flag(const char* name, bool otherwise);
  float Number(const char* name);
  float Number(const char* name, float otherwise) { return Has(name) ? Number(name) : otherwise; }
  /// A whole number within limits.
  int Count(const char* name, int otherwise, int least, int most);
  /// Two or three numbers; one stands for all of them.
  Vec2 Pair(const char* name, Vec2 otherwise = {});
  Vec3 Triple(const char* name, Vec3 otherwise = {});
  /// At least `least` rows of `width` numbers each, one row after the other.
  std::vector<float> Rows(const char* name, size_t width, size_t least);
  /// "at", "turn" and "scale".
  Axes Placement();

  /// Refuses attributes that nobody has asked for.
  void ExpectNoMore() const;
  [[noreturn]] void Refuse(std::string_view what) const;

 private:
  std::vector<float> Numbers(const char* name);
  std::vector<float> Spread(const char* name, size_t count);

  pugi::xml_node _node;
  std::vector<std::string_view> _asked;
};

}  // namespace engine
