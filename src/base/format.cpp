/*
 * Fills patterns with values and writes numbers by format. `Format` finds the places, `Fill` picks
 * the value for each, and `FormatValue::Print` hands it to the `Printer` overload for its type.
 * Numbers first become a `Decimal`, so that rounding, padding and grouping work on decimal digits.
 * `PrintNumber` then tries a standard format, next a picture, and last the short form. A format
 * that can't be read is no error: an empty optional leads to the next attempt or, in `Format`,
 * leaves the place as it stands.
 */
#include "base/format.hpp"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstdio>
#include <optional>

#include "base/numbers.hpp"

namespace base {
namespace {

// Numbers are written from their decimal digits, as many as the type is good for: 7 in single precision, 15 in double.
struct Decimal {
  bool isNegative = false;
  std::string digits;  // no zeros at either end; empty for zero
  // The value is 0.digits times ten to this power: 1234.5 is "12345" with 4, and 0.0025 is "25"
  // with -2.
  int point = 0;       // how many digits stand before the decimal point; may be negative

  void Shorten() {
    digits.erase(digits.find_last_not_of('0') + 1);
    // Resets the sign too, so that -0.04 rounded to one decimal prints as "0.0" without a minus.
    if (digits.empty()) *this = {};
  }

  /// Halves go away from zero.
  void Round(int decimals) {
    const int keep = point + decimals;
    if (keep >= static_cast<int>(digits.size())) return;
    // Even the first digit lies beyond the one that decides, so the value is less than half a
    // unit: 0.004 to one decimal. At exactly 0 that first digit still decides, and 0.06 becomes
    // 0.1.
    if (keep < 0) {
      *this = {};
      return;
    }
    const bool up = digits[keep] >= '5';
    digits.resize(keep);
    if (up) {
      // Nines at the end would turn into zeros, so they are dropped and the digit before them goes
      // up. If none is left, a new 1 leads: 9.96 to one decimal keeps "99", which becomes "1" with
      // `point` 2, that is 10.
      int i = keep - 1;
      while (i >= 0 && digits[i] == '9') --i;
      digits.resize(i + 1);
      if (i >= 0) {
        ++digits[i];
      } else {
        digits = "1";
        ++point;
      }
    }
    Shorten();
  }

  std::string Whole() const {
    if (point <= 0) return "";
    std::string whole = digits.substr(0, point);
    // Puts back the zeros that `Shorten` took: "12" with `point` 4 is 1200. Below one the result
    // is empty, and callers pad it where they want a 0.
    return whole.append(point - whole.size(), '0');
  }

  std::string Fraction() const {
    if (point >= static_cast<int>(digits.size())) return "";
    return point >= 0 ? digits.substr(point) : std::string(-point, '0') + digits;
  }
};

Decimal ToDecimal(int64_t value) {
  Decimal decimal;
  decimal.isNegative = value < 0;
  // Skips the minus in the text instead of negating the value, which would overflow for the lowest
  // int64_t.
  decimal.digits = std::to_string(value).substr(value < 0);
  decimal.point = static_cast<int>(decimal.digits.size());
  if (value == 0) return {};
  decimal.Shorten();
  return decimal;
}

Decimal ToDecimal(double value, int precision) {
  char text[40];
  // Rounds to `precision` digits, one of them before the point. NaN and infinity have no digits
  // and must be caught earlier, as `PrintReal` does.
  std::snprintf(text, sizeof(text), "%.*e", precision - 1, std::fabs(value));
  Decimal decimal;
  decimal.isNegative = value < 0;
  const std::string_view whole = text;
  const size_t e = whole.find('e');
  for (const char sign : whole.substr(0, e)) {
    if (std::isdigit(static_cast<unsigned char>(sign))) decimal.digits += sign;  // skips the point, whatever the locale
  }
  // The exponent counts from behind the first digit, hence one more: 1234.5 has the exponent 3 and
  // four digits before its point.
  decimal.point = ParseOr<int32_t>(whole.substr(e + 1), 0) + 1;
  if (value == 0) return {};
  decimal.Shorten();
  return decimal;
}

std::string Group(std::string whole) {
  // Goes from right to left, so that an inserted comma doesn't shift the places still to come.
  // Stopping above 0 keeps "123456" from starting with one.
  for (int i = static_cast<int>(whole.size()) - 3; i > 0; i -= 3) whole.insert(i, ",");
  return whole;
}

std::string PadLeft(std::string digits, size_t width) {
  return digits.size() < width ? std::string(width - digits.size(), '0') + digits : digits;
}

std::string Join(const Decimal& number, const std::string& whole, const std::string& fraction) {
  return (number.isNegative ? "-" : "") + whole + (fraction.empty() ? "" : "." + fraction);
}

std::string PrintShort(const Decimal& number, int precision) {
  // 0.0001 has `point` -3 and is written out; 0.00001 has -4 and becomes "1E-05". Integers come
  // with a precision of 19, the most digits an int64_t has, and so never get an exponent.
  if (number.point > precision || number.point <= -4) {  // 1E+20, 2.5E-07
    const int exponent = number.point - 1;
    return Join(number, number.digits.substr(0, 1), number.digits.substr(1)) + (exponent < 0 ? "E-" : "E+") +
           PadLeft(std::to_string(std::abs(exponent)), 2);
  }
  return Join(number, PadLeft(number.Whole(), 1), number.Fraction());
}

/// "D2", "F1", "N": a letter and how many digits.
std::optional<std::string> PrintStandard(Decimal number, std::string_view format) {
  // Needs a format that isn't empty; `PrintNumber` sees to that.
  const char kind = static_cast<char>(std::toupper(static_cast<unsigned char>(format[0])));
  const bool isWhole = kind == 'D';
  if (!isWhole && kind != 'F' && kind != 'N') return {};
  // Without a number, "D" means at least one digit, "F" and "N" two decimals: "N" makes 1234.5
  // "1,234.50".
  const int width = format.size() == 1 ? (isWhole ? 1 : 2) : ParseOr<int32_t>(format.substr(1), -1);
  if (width < 0 || width > 99) return {};
  number.Round(isWhole ? 0 : width);
  if (isWhole) return Join(number, PadLeft(number.Whole(), width), "");
  std::string fraction = number.Fraction();
  // After `Round` there are at most `width` decimals, so this adds zeros and never cuts.
  fraction.resize(width, '0');
  const std::string whole = PadLeft(number.Whole(), 1);
  return Join(number, kind == 'N' ? Group(whole) : whole, fraction);
}

/// A picture of the number: "0" a digit in any case, "#" one where needed, "," groups, "%" shows hundredths.
std::optional<std::string> PrintPicture(Decimal number, std::string_view format) {
  const size_t first = format.find_first_of("0#");
  if (first == format.npos) return {};
  // The picture is the first unbroken run of these signs; what stands before and after it is
  // printed unchanged.
  const size_t end = std::min(format.find_first_not_of("0#.,", first), format.size());
  const std::string_view picture = format.substr(first, end - first);
  const std::string_view whole = picture.substr(0, picture.find('.'));
  const std::string_view fraction = picture.substr(std::min(whole.size() + 1, picture.size()));

  // Moving the point multiplies by 100 exactly, and must precede the rounding: 0.256 by "0%" gives
  // "26%". Zero stays out, since without digits a `point` of 2 would print as "00".
  if (format.find('%') != format.npos && !number.digits.empty()) number.point += 2;
  number.Round(static_cast<int>(fraction.size()));

  // From the first "0" on, a "#" also demands its digit. "0,000" thus asks for four, and 42
  // becomes "0042", then "0,042". Without a "0" the width is 0, and a value below one shows
  // nothing before the point.
  const size_t firstZero = std::min(whole.find('0'), whole.size());
  const size_t wholeWidth =
      std::count(whole.begin() + firstZero, whole.end(), '#') + std::count(whole.begin() + firstZero, whole.end(), '0');
  std::string wholeText = PadLeft(number.Whole(), wholeWidth);
  if (whole.find(',') != whole.npos) wholeText = Group(wholeText);
  std::string fractionText = number.Fraction();
  // Decimals up to the last "0" are always shown, later ones only if they exist: "0.0#" gives
  // "2.0" and "1.25". Without a "0", `npos` + 1 wraps to 0.
  const size_t fractionWidth = fraction.find_last_of('0') + 1;
  if (fractionText.size() < fractionWidth) fractionText.resize(fractionWidth, '0');

  // The minus goes before the text in front of the picture, so it is taken from the number lest
  // `Join` write it again. Read after `Round`, which drops it from a value that became zero.
  const std::string sign = number.isNegative ? "-" : "";
  number.isNegative = false;
  return sign + std::string(format.substr(0, first)) + Join(number, wholeText, fractionText) +
         std::string(format.substr(end));
}

std::string PrintNumber(const Decimal& number, int precision, std::string_view format) {
  if (format.empty()) return PrintShort(number, precision);
  std::optional<std::string> printed = PrintStandard(number, format);
  if (!printed) printed = PrintPicture(number, format);
  return printed ? *printed : PrintShort(number, precision);
}

struct Printer {
  std::string_view format;

  std::string operator()(const std::string& text) const { return text; }
  std::string operator()(bool value) const { return value ? "True" : "False"; }
  std::string operator()(int64_t value) const { return PrintNumber(ToDecimal(value), 19, format); }
  // Seven digits hide what widening to double brings to light: 0.1f prints as "0.1".
  std::string operator()(float value) const { return PrintReal(value, 7); }
  std::string operator()(double value) const { return PrintReal(value, 15); }

  std::string PrintReal(double value, int precision) const {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
    return PrintNumber(ToDecimal(value, precision), precision, format);
  }
};

/// The inside of a place: "0" or "1:D2".
std::optional<std::string> Fill(std::string_view place, std::span<const FormatValue> values) {
  const size_t colon = std::min(place.find(':'), place.size());
  const int32_t index = ParseOr<int32_t>(place.substr(0, colon), -1);
  if (index < 0 || index >= static_cast<int32_t>(values.size())) return {};
  // Only the first colon separates; later ones belong to the format. Without a colon the format is
  // empty.
  return values[index].Print(place.substr(std::min(colon + 1, place.size())));
}

}  // namespace

std::string FormatValue::Print(std::string_view format) const { return std::visit(Printer{format}, _value); }

std::string Format(std::string_view pattern, std::span<const FormatValue> values) {
  std::string text;
  for (size_t at = 0; at < pattern.size();) {
    const char sign = pattern[at];
    if ((sign == '{' || sign == '}') && pattern.substr(at + 1).starts_with(sign)) {  // doubled braces stand for one
      text += sign;
      at += 2;
      continue;
    }
    const size_t end = sign == '{' ? pattern.find('}', at) : pattern.npos;
    const std::optional<std::string> filled =
        end == pattern.npos ? std::nullopt : Fill(pattern.substr(at + 1, end - at - 1), values);
    if (filled) {
      text += *filled;
      // Goes on behind the place, so braces within a filled-in value are not read as places.
      at = end + 1;
    } else {
      // Copies just this one sign and reads on right behind it, so a place further on is still
      // filled: "{a {0}" with 7 gives "{a 7".
      text += sign;
      ++at;
    }
  }
  return text;
}

}  // namespace base
