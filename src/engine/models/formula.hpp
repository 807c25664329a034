#pragma once

#include <functional>
#include <string_view>

namespace engine {

/// Works out a formula such as "length/2 + 3*(level>1)". It knows + - * / %, the comparisons > and =, which give 1 or
/// 0, and sin and cos of degrees, min, max, and rand, which gives the same number from 0 to 1 for the same argument.
/// Throws std::invalid_argument with the reason when it makes no sense.
double Calculate(std::string_view formula, const std::function<double(std::string_view name)>& valueOf);

}  // namespace engine
