#pragma once

#include "base/ordered.hpp"
#include "protocol/common.hpp"

namespace kx {

/// A map object's id as the key of maps that are asked thousands of times a frame: records hash by reflection, this one
/// by arithmetic.
struct ActorKey : MapObjId {
  ActorKey(const MapObjId& id) : MapObjId(id) {}
};

}  // namespace kx

template <>
struct base::KeyOf<kx::ActorKey> {
  using View = const kx::MapObjId&;

  static uint32_t Hash(View id) { return KeyOf<kx::MapObjId>::Hash(id); }
  static bool Equal(View a, View b) { return a == b; }
};
