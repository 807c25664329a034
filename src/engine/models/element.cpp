/*
 * Turns the attributes of one XML element into text, flags, numbers, vectors and a transform, and
 * throws ModelError at the first that doesn't fit. The readers all come down to `Text`, which
 * notes each name it finds; numbers pass through `Numbers`, and those of a fixed count through
 * `Spread`. `ExpectNoMore` holds the element's attributes against these notes, so it belongs after
 * the last read.
 */
#include "engine/models/element.hpp"

#include <algorithm>
#include <charconv>

#include <fmt/format.h>

#include "engine/models/model_library.hpp"

namespace engine {

// `Place` counts as asked from the start, since only `Refuse` reads it, past `Text`.
ModelElement::ModelElement(pugi::xml_node node) : _node(node), _asked{ModelLibrary::Place} {}

void ModelElement::Refuse(std::string_view what) const {
  throw ModelError(_node.attribute(ModelLibrary::Place).as_string("a model"), what);
}

// `Has` leaves no note: an attribute that was merely tested for is still refused.
void ModelElement::ExpectNoMore() const {
  for (const pugi::xml_attribute attribute : _node.attributes()) {
    if (std::ranges::find(_asked, attribute.name()) != _asked.end()) continue;
    Refuse(fmt::format("\"{}\" means nothing here", attribute.name()));
  }
}

// The notes are views, so `name` must outlive this object, as a literal does.
std::string_view ModelElement::Text(const char* name, std::string_view otherwise) {
  const pugi::xml_attribute attribute = _node.attribute(name);
  if (!attribute) return otherwise;
  _asked.push_back(name);
  return attribute.value();
}

bool ModelElement::Flag(const char* name, bool otherwise) {
  const std::string_view text = Text(name, otherwise ? "true" : "false");
  if (text != "true" && text != "false") Refuse(fmt::format("{} is neither true nor false", name));
  return text == "true";
}

std::vector<float> ModelElement::Numbers(const char* name) {
  if (!Has(name)) Refuse(fmt::format("a {} needs \"{}\"", Kind(), name));
  const std::string_view text = Text(name);
  std::vector<float> numbers;
  for (size_t at = 0; (at = text.find_first_not_of(" ,", at)) != text.npos;) {
    const auto [end, error] = std::from_chars(text.data() + at, text.data() + text.size(), numbers.emplace_back());
    // `from_chars` reads "inf" and "nan" without an error, hence the second test.
    if (error != std::errc() || !std::isfinite(numbers.back())) {
      Refuse(fmt::format("{}=\"{}\" holds what is no number", name, text));
    }
    at = end - text.data();
  }
  return numbers;
}

// "2" with a count of 3 gives 2, 2, 2; an empty attribute gives no numbers and is refused.
std::vector<float> ModelElement::Spread(const char* name, size_t count) {
  std::vector<float> numbers = Numbers(name);
  if (numbers.size() == 1) numbers.resize(count, numbers.front());
  if (numbers.size() != count) Refuse(fmt::format("{} has {} numbers in place of {}", name, numbers.size(), count));
  return numbers;
}

float ModelElement::Number(const char* name) { return Spread(name, 1)[0]; }

// `otherwise` must lie within the limits too, or a missing attribute is refused.
int ModelElement::Count(const char* name, int otherwise, int least, int most) {
  const float count = Number(name, static_cast<float>(otherwise));
  if (count < static_cast<float>(least) || count > static_cast<float>(most)) {
    Refuse(fmt::format("{} goes from {} to {}", name, least, most));
  }
  return static_cast<int>(count);
}

Vec2 ModelElement::Pair(const char* name, Vec2 otherwise) {
  if (!Has(name)) return otherwise;
  const std::vector<float> numbers = Spread(name, 2);
  return {numbers[0], numbers[1]};
}

Vec3 ModelElement::Triple(const char* name, Vec3 otherwise) {
  if (!Has(name)) return otherwise;
  const std::vector<float> numbers = Spread(name, 3);
  return {numbers[0], numbers[1], numbers[2]};
}

// `width` must not be 0. With a width of 3 and at least 2 rows, 6 or 9 numbers pass, 3 or 7 don't.
std::vector<float> ModelElement::Rows(const char* name, size_t width, size_t least) {
  std::vector<float> numbers = Numbers(name);
  if (numbers.size() % width != 0 || numbers.size() < width * least) {
    Refuse(fmt::format("{} needs at least {} rows of {} numbers", name, least, width));
  }
  return numbers;
}

Axes ModelElement::Placement() {
  // One number turns about the upright axis.
  const bool isYaw = Has("turn") && Numbers("turn").size() == 1;
  // `Triple` alone would spread "90" to 90, 90, 90 instead of 0, 90, 0.
  const Vec3 turn = isYaw ? Vec3{0, Number("turn"), 0} : Triple("turn");
  return Axes::Of(Triple("at"), Quaternion::Euler(turn), Triple("scale", {1, 1, 1}));
}

}  // namespace engine
