/*
 * Reads the line-based index of packages, and reads and writes their sizes as JSON. The index
 * parser holds one open package at a time: its head line opens it, asset and dependency lines fill
 * it, and the closing mark moves it to the result. Faults are thrown without a place, and the loop
 * over the lines adds the number.
 */
#include "resources/ResourceIndex.hpp"

#include <charconv>
#include <optional>

#include <fmt/format.h>

#include "base/text.hpp"
#include "base/utf.hpp"
#include "engine/data/json.hpp"
#include "net/reflection.hpp"

template struct kxio::Describe<kx::resouceloader::ResourceIndex>;

namespace kx::resouceloader {
namespace {

// Line ends are missing here because the text is already split at them.
constexpr std::string_view BLANKS = " \t\f\v";

/// What follows `mark` at the beginning of a line; none when it begins otherwise or nothing follows.
std::optional<std::string_view> Behind(std::string_view line, std::string_view mark) {
  if (!line.starts_with(mark)) return {};
  line.remove_prefix(mark.size());
  const size_t start = line.find_first_not_of(BLANKS);
  // At 0 the mark runs on into other text, as in "-main.xml", which is no "-m" line. With npos
  // only blanks follow.
  if (start == 0 || start == line.npos) return {};
  return line.substr(start);
}

uint32_t ParseVersion(std::string_view digits) {
  uint32_t version = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), version);
  // from_chars stops quietly at the first character that is no digit, so "12a" is caught by
  // comparing the end. A sign, an empty text and anything above 4294967295 give an error.
  if (error != std::errc() || end != digits.data() + digits.size())
    throw std::invalid_argument("is no version of a package");
  return version;
}

}  // namespace

List<ResourcePackageInfo> ParseIndexData(std::string_view text) {
  List<ResourcePackageInfo> packages;
  std::optional<ResourcePackageInfo> open;
  const auto require = [](bool isSound, const char* fault) {
    if (!isSound) throw std::invalid_argument(fault);
  };
  int number = 0;
  // The pair becomes a single character first, so that the split can't take it for two line ends
  // and upset the numbering.
  for (const std::string& whole : base::Split(base::Replace(base::WithoutByteOrderMark(text), "\r\n", "\n"), "\r\n")) {
    ++number;
    // A blank line gives npos, for which substr would throw; the minimum makes it an empty view.
    const std::string_view line =
        std::string_view(whole).substr(std::min(whole.find_first_not_of(BLANKS), whole.size()));
    try {
      // Lines that fit none of the four marks are skipped without a fault, and so is a "-m" or
      // "-d" with no name behind it.
      if (const auto package = Behind(line, "#Package")) {
        require(!open, "opens a package within another");
        const std::string_view words = base::Trim(*package);
        // The last blank divides name and version, so a name may have blanks itself: "Old Panels
        // 12" is "Old Panels" in version 12.
        const size_t blank = words.find_last_of(BLANKS);
        require(blank != words.npos, "has no version");
        open.emplace();
        // The 32 bits are kept but may read as negative: 3735928559 becomes -559038737. Anything
        // compared with it needs the same conversion.
        open->version = static_cast<int32_t>(ParseVersion(words.substr(blank + 1)));
        open->packageName = base::Trim(words.substr(0, blank));
      } else if (const auto asset = Behind(line, "-m")) {
        require(open.has_value(), "stands outside of a package");
        open->assetsName.Add(std::string(*asset));
      } else if (const auto dependency = Behind(line, "-d")) {
        require(open.has_value(), "stands outside of a package");
        open->dependPackage.Add(std::string(*dependency));
      } else if (line.starts_with("##")) {
        require(open.has_value(), "closes a package that isn't open");
        // Takes the package out and leaves none open, so the next head line is accepted.
        packages.Add(*std::exchange(open, std::nullopt));
      }
    } catch (const std::invalid_argument& fault) {
      throw std::invalid_argument(fmt::format("line {} of the index {}", number, fault.what()));
    }
  }
  return packages;  // without one that is still open
}

std::vector<PackageSizeInfo> ParseSizeData(std::string_view text) {
  const engine::Json json = engine::ParseJson(base::WithoutByteOrderMark(text));
  if (!json.is_array()) return {};
  std::vector<PackageSizeInfo> sizes;
  for (const auto& package : json) {
    // An entry without a name or size is still listed, with an empty name or 0 bytes.
    sizes.push_back({engine::FindJson<std::string>(package, "packageName").value_or(""),
                     engine::FindJson<int64_t>(package, "size").value_or(0)});
  }
  return sizes;
}

std::string WriteSizeData(const std::vector<PackageSizeInfo>& sizes) {
  engine::Json json = engine::Json::array();
  for (const PackageSizeInfo& package : sizes)
    json.push_back({{"packageName", package.packageName}, {"size", package.size}});
  // ParseSizeData drops this mark again before it parses.
  return std::string(base::BYTE_ORDER_MARK) + engine::WriteJson(json);
}

}  // namespace kx::resouceloader
