#include "protocol/registry.hpp"

#include "net/registry.hpp"

namespace kxio {

void ProtocolConfig::LoadPrococols(std::vector<ProtocolItem>& list) {
  [[maybe_unused]] ProtocolRows rows(list);
  // One line a domain: kx::ls::protocol::army::Register(rows);
}

}  // namespace kxio
