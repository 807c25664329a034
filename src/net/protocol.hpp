#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <type_traits>

#include "base/delegate.hpp"
#include "net/record.hpp"

namespace kxio {

/// A message's record on its way through the client, shared by all who keep it. It turns into its own type where
/// that is asked for; any other type throws.
class SharedRecord {
 public:
  SharedRecord() = default;
  SharedRecord(const Type& type, std::shared_ptr<void> record) : _type(&type), _record(std::move(record)) {}
  template <Record R>
  SharedRecord(std::shared_ptr<R> record) : _type(&TypeOf<R>()), _record(std::move(record)) {}
  template <Record R>
  SharedRecord(R record) : SharedRecord(std::make_shared<R>(std::move(record))) {}

  template <Record R>
  std::shared_ptr<R> As() const {
    Check(typeid(R));
    return std::static_pointer_cast<R>(_record);
  }
  template <Record R>
  operator std::shared_ptr<R>() const {
    return As<std::remove_const_t<R>>();
  }
  template <Record R>
  operator const R&() const {
    Check(typeid(R));
    return *static_cast<const R*>(_record.get());
  }

  explicit operator bool() const { return _record != nullptr; }
  const Type& GetType() const { return *_type; }
  const void* Get() const { return _record.get(); }
  std::string ToString() const;

  /// Throws unless the record is there and of this type.
  void Check(const std::type_info& wanted) const;

 private:
  const Type* _type = nullptr;
  std::shared_ptr<void> _record;
};

/// A listener of one kind of message: an object and its method, which takes the message's record in any of these
/// forms: `const AuthRep::Data&`, `std::shared_ptr<AuthRep::Data>` (to keep it) or `const SharedRecord&`.
using ProtocolDelegate = base::Delegate<const SharedRecord&>;

/// One kind of message: its listeners, and the way of its records to bytes and back.
class IProtocol {
 public:
  explicit IProtocol(const Type& data) : _data(data) {}

  void AddReciveListener(const ProtocolDelegate& listener) { _onReciveEvent.Add(listener); }
  /// Takes out the latest one equal to `listener`.
  void RemoveReciveListener(const ProtocolDelegate& listener) { _onReciveEvent.Remove(listener); }
  /// Calls the listeners in order. An exception of one ends the call.
  void Process(const SharedRecord& data) const { _onReciveEvent.Call(data); }

  Octets Marshal(const SharedRecord& data) const;
  SharedRecord Unmarshal(std::span<const uint8_t> bytes) const;

  /// What describes this kind's records.
  const Type& DataType() const { return _data; }

 private:
  const Type& _data;
  base::Listeners<const SharedRecord&> _onReciveEvent;
};

/// A row of the message registry.
struct ProtocolItem {
  int32_t id;
  std::string name;  ///< the message's, without its namespace
  std::unique_ptr<IProtocol> p;
};

}  // namespace kxio
