#pragma once

#include <span>

#include "protocol/client.hpp"

// The world of the tutorial battle is saved in an older layout of the map's objects, which lacks a few of their fields.

namespace kx {

/// Reads a saved world. Throws MarshalException where the bytes end early.
client::protocol::MoveToEnter::Data UnmarshalMoveToEnterOld(std::span<const uint8_t> bytes);

/// The world as it is saved. Texts are saved as they read now.
Octets MarshalMoveToEnterOld(const client::protocol::MoveToEnter::Data& data);

}  // namespace kx
