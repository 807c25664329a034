/*
 * Turns written JSON into finished frames once, while it is constructed, and then hands them out
 * by request number. The protocol's registry gives the number and data type for each name; the
 * JSON fills a record of that type, and the marshalled bytes are kept.
 */
#include "server/written_replies.hpp"

#include <fmt/format.h>

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

#include "net/json.hpp"
#include "net/shared_record.hpp"
#include "protocol/registry.hpp"

namespace server {
namespace {

// Loaded at the first use and kept from then on, so references to its items stay valid.
const std::vector<kxio::ProtocolItem>& Messages() {
  static const std::vector<kxio::ProtocolItem> messages = [] {
    std::vector<kxio::ProtocolItem> all;
    kxio::ProtocolConfig::LoadPrococols(all);
    return all;
  }();
  return messages;
}

const kxio::ProtocolItem& FindMessage(const std::string& name) {
  const auto found = std::ranges::find(Messages(), name, &kxio::ProtocolItem::name);
  if (found == Messages().end()) throw std::invalid_argument("there is no message " + name);
  return *found;
}

}  // namespace

WrittenReplies::WrittenReplies(const std::string& folder) {
  std::error_code missing;
  // With the error code, a folder that can't be opened counts as empty instead of throwing.
  for (const auto& entry : std::filesystem::directory_iterator(folder, missing)) {
    std::ifstream file(entry.path());
    // The flags make broken JSON throw and let the files contain comments.
    const auto requests = nlohmann::ordered_json::parse(file, nullptr, true, true);
    for (const auto& [request, replies] : requests.items()) {
      // Just the first reply under a request is used.
      const kxio::ProtocolItem& reply = FindMessage(replies.items().begin().key());
      const kxio::SharedRecord record(reply.p->DataType());
      kxio::ReadJson(record.GetType(), record.Get(), replies.front());
      // A request that is written down again replaces the earlier reply. The order of files in a
      // folder is unspecified, so between files either may win.
      _replies[FindMessage(request).id] = {reply.id, reply.p->Marshal(record).GetBytes()};
    }
  }
}

std::optional<kxio::Frame> WrittenReplies::Find(int32_t request) const {
  const auto found = _replies.find(request);
  if (found == _replies.end()) return {};
  return found->second;
}

std::string NameOf(int32_t message) {
  const auto found = std::ranges::find(Messages(), message, &kxio::ProtocolItem::id);
  return found == Messages().end() ? fmt::format("message {:#x}", message) : found->name;
}

}  // namespace server
