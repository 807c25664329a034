#pragma once

#include <vector>

#include "net/protocol.hpp"
#include "net/reflection.hpp"

namespace kxio {

/// Takes the messages of the domains. Only the source files that register messages include this.
class ProtocolRows {
 public:
  explicit ProtocolRows(std::vector<ProtocolItem>& list) : _list(list) {}

  template <class Message>
  void Add() {
    Add<Message>(Message::PROTOCOL_TYPE);
  }
  /// For a message that several services know by the same number.
  template <class Message>
  void Add(int32_t id) {
    Add(id, typeid(Message), TypeOf<typename Message::Data>());
  }

 private:
  void Add(int32_t id, const std::type_info& message, const Type& data);

  std::vector<ProtocolItem>& _list;
};

}  // namespace kxio
