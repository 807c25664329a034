#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Whether the name in this field can be used. Otherwise the player is told why, what is forbidden in it is taken out,
/// and he can type on.
///
///     if (!HoldsName(_input)) return;
///     Request<LobbySaveNameReq, LobbySaveNameRep>(this, wish).Else([this](int32_t) { TypeAgain(_input); });
bool HoldsName(const Ref<TextInput>& field);

/// Gives the field the cursor back, which Enter or a button has taken away, after a server has refused the name. While
/// a box lies above, which may offer what was lacking, Enter is for that: the field gets it once nothing does any more.
void TypeAgain(const Ref<TextInput>& field);

}  // namespace kx
