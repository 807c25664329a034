/*
 * Instantiates the reflection of the client's tables and finds the level for a function.
 */
#include "config/client.hpp"

#include "base/numbers.hpp"
#include "net/reflection.hpp"

template struct kxio::Describe<kx::path::TLogTemplate, kx::path::TForbiddenPhrase, kx::path::TInputLoadingtip,
                               kx::path::TPushSwitch, kx::path::TFunctionOpenLimit, kx::path::TClientConfig,
                               kx::path::TDeviceUnsupported>;

namespace kx::path {

// `usual` serves twice: for a function without a row, and as the fallback when its value is
// parsed.
int32_t TFunctionOpenLimit::LevelFor(int32_t function, int32_t usual) const {
  const FunctionOpenLimit* limit = Get(function);
  return limit ? base::ParseOr(limit->value.Stored(), usual) : usual;
}

}  // namespace kx::path
