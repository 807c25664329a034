#pragma once

#include "net/record.hpp"

namespace kx::ls::protocol::common {

/// The result of a request that has no answer of its own.
struct RequestRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 111);
  struct Data {
    int32_t reqType = 0;  ///< the request's id
    int32_t ret = 0;      ///< 0, or an error code
    Map<Text, Text> paramMap;
    Text msgFormat;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::common
