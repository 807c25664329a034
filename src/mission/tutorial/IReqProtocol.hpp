#pragma once

#include <span>

#include "app/kx.hpp"
#include "net/shared_record.hpp"

namespace kx {

/// One of those who stand in for the servers in the tutorial. They are all components of one object.
class ISynProtocol : public Component {
 public:
  /// Takes its state from a seed or a save: the wire form of its record.
  virtual void SetData(std::span<const uint8_t>) {}
  /// The record to be saved, if it has one.
  virtual SharedRecord SaveData() { return {}; }

 protected:
  template <class Handler>
  Handler& Fellow() const {
    return *GetObject().Get<Handler>();
  }
};

/// One that answers a request, by `TeachBattleManager::SendProtocol`, at once or in later frames.
class IReqProtocol : public ISynProtocol {
 public:
  virtual void ProcessRequestProtocol(const SharedRecord& request) = 0;
};

}  // namespace kx
