#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "base/delegate.hpp"
#include "net/shared_record.hpp"

namespace kxio {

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
