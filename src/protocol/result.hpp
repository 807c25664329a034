#pragma once

#include <cstdint>
#include <type_traits>

namespace kx {

/// Where a reply tells its result: 0, or an error code. Null when its record has no such field.
template <class Data>
auto* ResultIn(Data& reply) {
  using Result = std::conditional_t<std::is_const_v<Data>, const int32_t, int32_t>;
  const auto number = [](auto& field) -> Result* {
    if constexpr (std::is_same_v<std::remove_cvref_t<decltype(field)>, int32_t>) return &field;
    return nullptr;
  };
  if constexpr (requires { reply.retCode; })
    return number(reply.retCode);
  else if constexpr (requires { reply.ret; })
    return number(reply.ret);
  else if constexpr (requires { reply.code; })
    return number(reply.code);
  else if constexpr (requires { reply.errorCode; })
    return number(reply.errorCode);
  else if constexpr (requires { reply.errCode; })
    return number(reply.errCode);
  else if constexpr (requires { reply.resultCode; })
    return number(reply.resultCode);
  else if constexpr (requires { reply.resCode; })
    return number(reply.resCode);
  else if constexpr (requires { reply.authCode; })
    return number(reply.authCode);
  else if constexpr (
      requires { reply.result; } && !requires { reply.duration; })  // not how a battle has ended
    return number(reply.result);
  else
    return static_cast<Result*>(nullptr);
}

}  // namespace kx
