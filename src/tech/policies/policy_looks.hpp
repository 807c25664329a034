#pragma once

#include <vector>

#include "app/kx.hpp"
#include "config/tech.hpp"
#include "engine/draw/texture.hpp"

/// What all lists of policies share.
namespace kx {

using PolicyRows = std::vector<const path::Policy*>;

/// All levels of the policies that players see, in the order in which they are shown.
PolicyRows ListedPolicies();
/// The last group may be smaller.
std::vector<PolicyRows> GroupsOfThree(const PolicyRows& policies);

TexturePtr PictureOfPolicy(const path::Policy& policy);
/// That of its card; 1 for a policy without one.
int32_t QualityOfPolicy(int32_t policyId);
/// In the colour of that quality.
std::string ColouredNameOfPolicy(const path::Policy& policy);
/// Fills a `<PolicyFacts>`, which stands somewhere in `card`.
void ShowPolicyFacts(Object& card, const path::Policy& policy);

}  // namespace kx
