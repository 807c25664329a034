#include "config/client.hpp"

#include "net/reflection.hpp"

template struct kxio::Describe<kx::path::TLogTemplate, kx::path::TForbiddenPhrase, kx::path::TInputLoadingtip,
                               kx::path::TPushSwitch, kx::path::TFunctionOpenLimit, kx::path::TClientConfig,
                               kx::path::TDeviceUnsupported>;
