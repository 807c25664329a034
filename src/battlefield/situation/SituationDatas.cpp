/*
 * Instantiates the `Describe` template for `SituationDatas`, with the reflection header at hand.
 */
#include "battlefield/situation/SituationDatas.hpp"

#include "net/reflection.hpp"

template struct kxio::Describe<kx::client::SituationDatas>;
