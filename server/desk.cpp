/*
 * Takes a request in two steps: Read decodes it into a Question without the desk's lock, and
 * Answer runs that on the shared world while the caller holds the lock. TroubleWith looks up what
 * was ordered for the request; its code reaches the question as the asker's refusal.
 */
#include "server/desk.hpp"

#include <fmt/format.h>

#include <algorithm>

#include "base/log.hpp"
#include "protocol/registry.hpp"

namespace server {

/// A message's name, or its number when nobody knows it.
static std::string NameOf(int32_t message) {
  static const auto messages = [] {
    std::vector<kxio::ProtocolItem> all;
    kxio::ProtocolConfig::LoadPrococols(all);
    return all;
  }();
  const auto found = std::ranges::find(messages, message, &kxio::ProtocolItem::id);
  return found == messages.end() ? fmt::format("message {:#x}", message) : found->name;
}

Question Desk::Read(const kxio::Frame& ask) {
  RequestComes();
  if (const Handler* handler = FindHandler(ask.id)) return handler->read(ask.body);
  // _unknown is touched in here and not in Read itself, because the question runs under the lock.
  // The set limits the warning to one for each number.
  return [this, id = ask.id](Asker& asker) {
    if (_unknown.insert(id).second) base::Log::Warning("practice server: nobody answers {}", NameOf(id));
    return MakeResult(id, asker.refusal != 0 ? asker.refusal : int32_t(UnknownRequest));
  };
}

std::optional<kxio::Frame> Desk::Answer(const Question& ask, const Trouble& trouble, Link* link) {
  Asker asker{world, link, trouble.code};
  return ask(asker);
}

Trouble Desk::TroubleWith(int32_t request) const {
  return troubles.empty() && !troublemaker ? Trouble() : TroubleWith(NameOf(request));
}

Trouble Desk::TroubleWith(const std::string& request) const {
  const auto found = troubles.find(request);
  if (found != troubles.end()) return found->second;
  return troublemaker ? troublemaker(request) : Trouble();
}

}  // namespace server
