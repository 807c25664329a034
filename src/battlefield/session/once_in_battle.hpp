#pragma once

#include <functional>

namespace kx {

/// Calls as soon as the battle's server knows the player: at once, or when he has come in, since it takes nothing from
/// him before. What he does in the lobby or in a store may be answered on his way. Without a battle it does nothing.
///
///     OnceInBattle([] { Tell<UpdateGemReq>({}); });
void OnceInBattle(std::function<void()> call);

}  // namespace kx
