#include "net/protocol.hpp"

#include "net/registry.hpp"

namespace kxio {

std::string SharedRecord::ToString() const { return _record ? Show(*_type, _record.get()) : "none"; }

void SharedRecord::Check(const std::type_info& wanted) const {
  if (!_record) throw std::invalid_argument("no record where one is wanted");
  if (*_type->id != wanted) throw std::bad_cast();
}

Octets IProtocol::Marshal(const SharedRecord& data) const {
  data.Check(*_data.id);
  Octets body;
  Write(_data, data.Get(), body);
  return body;
}

SharedRecord IProtocol::Unmarshal(std::span<const uint8_t> bytes) const {
  void* place = ::operator new(_data.size);
  _data.create(place, 1);
  std::shared_ptr<void> record(place, [type = &_data](void* place) {
    type->destroy(place, 1);
    ::operator delete(place);
  });
  Read(_data, place, bytes);
  return SharedRecord(_data, std::move(record));
}

void ProtocolRows::Add(int32_t id, const std::type_info& message, const Type& data) {
  _list.push_back({id, base::TypeName(message), std::make_unique<IProtocol>(data)});
}

}  // namespace kxio
