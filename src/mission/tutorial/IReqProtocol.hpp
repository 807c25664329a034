#pragma once

#include <span>

#include "app/kx.hpp"
#include "net/shared_record.hpp"

namespace kx {

/// A handler, which plays a part of the servers in the tutorial. All handlers are components of one object.
class ISynProtocol : public Component {
 public:
  /// Loads the state from a seed or a save, which is the wire form of the handler's record.
  virtual void SetData(std::span<const uint8_t>) {}
  /// The record to be saved, if it has one.
  virtual SharedRecord SaveData() { return {}; }

 protected:
  template <class Handler>
  Handler& Fellow() const {
    return *GetObject().Get<Handler>();
  }
};

/// A handler that answers a request, by `TeachBattleManager::SendProtocol`, at once or in a later frame.
class IReqProtocol : public ISynProtocol {
 public:
  virtual void ProcessRequestProtocol(const SharedRecord& request) = 0;
};

}  // namespace kx
