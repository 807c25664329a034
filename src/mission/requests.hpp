#pragma once

#include "ui/Request.hpp"

namespace kx {

/// Asks, and leaves the reply, with its error, to those who listen for it: the managers and windows of missions all
/// follow the same replies, whoever has asked.
template <class Req, class Rep, class Owner>
Answer<Owner, Rep> RequestForListeners(Owner* owner, typename Req::Data data, RequestOptions options = {}) {
  return Request<Req, Rep>(owner, std::move(data), options).Always([](const typename Rep::Data&) {});
}

}  // namespace kx
