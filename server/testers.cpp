/*
 * Takes a tester's line apart from the front: each call consumes what it returns, and throws
 * Misfit when only blanks are left.
 */
#include "server/testers.hpp"

#include "base/numbers.hpp"
#include "server/clock.hpp"

namespace server {

std::string Arguments::Word() {
  const std::string rest = Rest();
  const size_t end = std::min(rest.find(' '), rest.size());
  _rest = rest.substr(end);
  return rest.substr(0, end);
}

int32_t Arguments::Number() {
  // Text that is no number becomes -1, so it is refused together with negative numbers.
  const int32_t number = base::ParseOr<int32_t>(Word(), -1);
  if (number < 0) throw Misfit();
  return number;
}

int64_t Arguments::Duration() {
  static const std::map<char, int64_t> UNITS = {{'s', SECOND}, {'m', MINUTE}, {'h', HOUR}, {'d', DAY}};
  std::string word = Word();
  // "15m" gives 15 * MINUTE; "90" ends in a digit, matches no unit and counts as seconds.
  const auto unit = UNITS.find(word.back());
  if (unit != UNITS.end()) word.pop_back();
  return Arguments(word).Number() * (unit == UNITS.end() ? SECOND : unit->second);
}

std::string Arguments::Rest() {
  if (IsEmpty()) throw Misfit();
  const size_t first = _rest.find_first_not_of(' ');
  return std::exchange(_rest, {}).substr(first);
}

}  // namespace server
