#pragma once

#include <map>
#include <vector>

#include "app/kx.hpp"
#include "protocol/common.hpp"

namespace kx {

/// Tells the player why troops don't do what he has ordered. An order to several is one request for each; their answers
/// come one after the other, and where only some refuse, it names them.
class OrderRefusals : public Component {
  COMPONENT_CLASS(OrderRefusals);

 private:
  void Start() override;
  template <class... Messages>
  void Listen();
  template <class Data>
  void OnReply(const Data& reply);
  void Tell();

  std::map<int32_t, std::vector<MapObjId>> _refusals;  ///< of the last moment, by result code
};

}  // namespace kx
