#pragma once

namespace server {

/// Around a centre: who comes within them defends, storms or threatens it.
constexpr float SURROUNDINGS = 230;
/// Around an armed building: troops that only pass keep out of it.
constexpr float SIGHT_OF_GUNS = 210;

}  // namespace server
