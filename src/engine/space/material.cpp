/*
 * Reads and writes a material's colours and numbers by the names that shaders give them. Two
 * lookups turn a name into a pointer to a member, and the getters and setters apply that to the
 * material at hand. They don't ask whether its shader takes the property; `HasProperty` answers
 * that.
 */
#include "engine/space/material.hpp"

#include <stdexcept>

#include "engine/space/painter/shaders.hpp"

namespace engine {
namespace {

// The pointer to a member names a field and not a value, so one lookup serves both reading and
// writing.
Color Material::*ColorNamed(std::string_view property) {
  if (property == "_Color") return &Material::color;
  if (property == "_TintColor") return &Material::tintColor;
  if (property == "_Highlight") return &Material::highlight;
  throw std::invalid_argument("no shader has a colour \"" + std::string(property) + "\"");
}

float Material::*FloatNamed(std::string_view property) {
  if (property == "_Light") return &Material::light;
  if (property == "_StartTime") return &Material::startTime;
  if (property == "_BodyLength") return &Material::bodyLength;
  if (property == "_CurrTime") return &Material::currTime;
  if (property == "_PlayTime") return &Material::playTime;
  if (property == "_StayTime") return &Material::stayTime;
  throw std::invalid_argument("no shader has a number \"" + std::string(property) + "\"");
}

}  // namespace

bool Material::HasProperty(std::string_view property) const {
  for (std::string_view rest = TraitsOf(shader).properties; !rest.empty();) {
    const size_t end = rest.find(' ');
    if (rest.substr(0, end) == property) return true;
    rest.remove_prefix(end + 1);
  }
  return property == "_Color";
}

Color Material::GetColor(std::string_view property) const { return this->*ColorNamed(property); }
// The lookup throws for an unknown name, which leaves the material as it was.
void Material::SetColor(std::string_view property, const Color& value) { this->*ColorNamed(property) = value; }
float Material::GetFloat(std::string_view property) const { return this->*FloatNamed(property); }
void Material::SetFloat(std::string_view property, float value) { this->*FloatNamed(property) = value; }

}  // namespace engine
