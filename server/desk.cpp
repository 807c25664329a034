#include "server/desk.hpp"

#include "base/log.hpp"
#include "server/handlers.hpp"

namespace server {

std::optional<kxio::Frame> Desk::Answer(const kxio::Frame& ask, const Trouble& trouble, Link* link) {
  Asker asker{world, link, trouble.code};
  if (const Handler* handler = FindHandler(ask.id)) return handler->answer(asker, ask.body);
  if (auto written = _written.Find(ask.id); written && trouble.code == 0) return written;
  if (_missing.insert(ask.id).second) base::Log::Warning("practice server: nothing answers {} yet", NameOf(ask.id));
  return MakeResult(ask.id, trouble.code != 0 ? trouble.code : int32_t(NotBuiltYet));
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
