#pragma once

#include "ui/Request.hpp"

namespace kx {

/// Asks under the waiting mask, and leaves the reply, with its error, to those who listen for it: the managers and
/// windows of missions all follow the same replies, whoever has asked.
template <class Req, class Rep, class Owner>
Answer<Owner, Rep> RequestForListeners(Owner* owner, typename Req::Data data) {
  return Request<Req, Rep>(owner, std::move(data)).Always([](const typename Rep::Data&) {});
}

}  // namespace kx
