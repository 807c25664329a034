/*
 * Works out a formula in one pass, computing each value as soon as its text is read. Calculate
 * makes a Formula for a single call, and Whole starts the descent: Comparison asks Sum, Sum asks
 * Product and Product asks Factor, so that the tighter operators are done first. They share _rest,
 * the text not yet read, and take what they understand off its front.
 */
#include "engine/models/formula.hpp"

#include <cctype>
#include <charconv>
#include <cmath>
#include <numbers>
#include <stdexcept>
#include <string>

namespace engine {
namespace {

class Formula {
 public:
  Formula(std::string_view text, const std::function<double(std::string_view)>& valueOf)
      : _rest(text), _valueOf(valueOf) {}

  double Whole() {
    const double value = Comparison();
    // Comparison takes at most one > or =, so "1>2>3" stops before the second > and is refused
    // here.
    if (!_rest.empty()) Fail();
    // Dividing by 0 isn't caught on the way, but an infinite or undefined end result is.
    if (!std::isfinite(value)) throw std::invalid_argument("gives no number");
    return value;
  }

 private:
  [[noreturn]] void Fail() const {
    throw std::invalid_argument(_rest.empty() ? "ends too early"
                                              : "makes no sense from \"" + std::string(_rest) + "\" on");
  }

  // Skips spaces even when the sign isn't there. Number relies on that, since from_chars doesn't
  // skip them, and so does Whole for spaces at the end.
  bool Take(char sign) {
    while (_rest.starts_with(' ')) _rest.remove_prefix(1);
    if (!_rest.starts_with(sign)) return false;
    _rest.remove_prefix(1);
    return true;
  }

  double Comparison() {
    const double left = Sum();
    if (Take('>')) return left > Sum();
    if (Take('=')) return left == Sum();
    return left;
  }

  double Sum() {
    // The loop works from left to right: 7-2-1 gives 4, not 6.
    for (double value = Product();;) {
      if (Take('+')) {
        value += Product();
      } else if (Take('-')) {
        value -= Product();
      } else {
        return value;
      }
    }
  }

  double Product() {
    for (double value = Factor();;) {
      if (Take('*')) {
        value *= Factor();
      } else if (Take('/')) {
        value /= Factor();
      } else if (Take('%')) {
        value = std::fmod(value, Factor());
      } else {
        return value;
      }
    }
  }

  double Factor() {
    if (Take('-')) return -Factor();
    if (Take('(')) return Closed(Comparison());
    size_t length = 0;
    while (length < _rest.size() && std::isalpha(static_cast<unsigned char>(_rest[length]))) ++length;
    if (length == 0) return Number();
    const std::string_view name = _rest.substr(0, length);
    _rest.remove_prefix(length);
    return Take('(') ? Closed(Call(name)) : _valueOf(name);
  }

  double Closed(double value) {
    if (!Take(')')) Fail();
    return value;
  }

  double Number() {
    double value = 0;
    const auto [end, error] = std::from_chars(_rest.data(), _rest.data() + _rest.size(), value);
    if (error != std::errc()) Fail();
    _rest.remove_prefix(end - _rest.data());
    return value;
  }

  double Call(std::string_view name) {
    constexpr double DEGREE = std::numbers::pi / 180;
    const double first = Comparison();
    if (name == "sin") return std::sin(first * DEGREE);
    if (name == "cos") return std::cos(first * DEGREE);
    // Without the absolute value, fmod could give a negative remainder.
    if (name == "rand") return std::fmod(std::abs(std::sin(first * 12.9898 + 4.1414)) * 43758.5453, 1);
    if (name != "min" && name != "max") throw std::invalid_argument("there is no function " + std::string(name));
    if (!Take(',')) Fail();
    const double second = Comparison();
    return name == "min" ? std::min(first, second) : std::max(first, second);
  }

  std::string_view _rest;
  const std::function<double(std::string_view)>& _valueOf;
};

}  // namespace

double Calculate(std::string_view formula, const std::function<double(std::string_view)>& valueOf) {
  return Formula(formula, valueOf).Whole();
}

}  // namespace engine
