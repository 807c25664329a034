/*
 * Turns a message's record into bytes and back by the description its IProtocol holds, and adds
 * rows to the registry.
 */
#include "net/protocol.hpp"

#include "net/registry.hpp"

namespace kxio {

Octets IProtocol::Marshal(const SharedRecord& data) const {
  // Throws before Write could read another type's memory as this one.
  data.Check(_data);
  Octets body;
  Write(_data, data.Get(), body);
  return body;
}

SharedRecord IProtocol::Unmarshal(std::span<const uint8_t> bytes) const {
  SharedRecord record(_data);
  Read(_data, record.Get(), bytes);
  return record;
}

void ProtocolRows::Add(int32_t id, const std::type_info& message, const Type& data) {
  _list.push_back({id, base::TypeName(message), std::make_unique<IProtocol>(data)});
}

}  // namespace kxio
