/*
 * Makes a record readable for a log. ToJson writes it, the text is parsed into a tree, and Shorten
 * walks the tree to cut lists and mask strings before it is dumped on one line. The record itself
 * is not changed.
 */
#include "net/hub/trace.hpp"

#include <algorithm>
#include <cctype>

#include <nlohmann/json.hpp>

#include "net/json.hpp"

namespace kxio {
namespace {

using Json = nlohmann::ordered_json;

constexpr size_t LONGEST_LIST = 20;

/// Who knows these can act as the player. A guest signs in with his `wid` alone.
bool IsSecret(std::string name) {
  static constexpr const char* SECRETS[] = {"password", "token", "sessionid", "ticket",      "code",     "cdkey",
                                            "wid",      "aliid", "account",   "accountname", "accountid"};
  // The list is in lower case, so names are compared that way. New entries must be lower case too.
  std::transform(name.begin(), name.end(), name.begin(), [](unsigned char letter) { return std::tolower(letter); });
  return std::find(std::begin(SECRETS), std::end(SECRETS), name) != std::end(SECRETS);
}

void Shorten(Json& json) {
  // Of 25 items the first 20 stay, followed by "5 more". Cutting comes before the walk, which
  // spares the dropped items.
  if (json.is_array() && json.size() > LONGEST_LIST) {
    const size_t left = json.size() - LONGEST_LIST;
    json.erase(json.begin() + LONGEST_LIST, json.end());
    json.push_back(std::to_string(left) + " more");
  }
  for (const auto& [name, part] : json.items()) {
    if (part.is_string() && part != "" && IsSecret(name)) part = "***";
    if (part.is_structured()) Shorten(part);
  }
}

}  // namespace

std::string Trace(const SharedRecord& record) {
  Json json = Json::parse(ToJson(record.GetType(), record.Get()));
  Shorten(json);
  // Bytes that aren't UTF-8 are replaced, where the default would throw.
  return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}

}  // namespace kxio
