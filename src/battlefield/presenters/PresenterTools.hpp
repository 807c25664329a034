#pragma once

#include <string>

#include "app/kx.hpp"

namespace kx {

class Actor;
struct ShootingParams;

/// What presenters do alike.
struct PresenterTools {
  /// Logs the muzzles and settings that a set lacks.
  static void CheckShootingParams(const ShootingParams& sp, const std::string& troopName);
  /// A copy of the template in the owner's colour, which goes after five seconds.
  static void CreateCorpse(const Ref<Object>& actorTransform, const Ref<Object>& corpse, const Color& clr);
  /// Puts one object where another is, and turns it alike.
  static void CoincideTransform(Object& modified, Object& referance, bool asChild);
  /// A copy at the parent's own place and scale; a root without a parent, and none without a template.
  static Ref<Object> AddChild(const Ref<Object>& parent, const Ref<Object>& original);
  /// A red ghost while it spawns, and then its owner's colours again.
  static void ShowSpawnSate(const Actor& actor, bool isSpawn);
};

}  // namespace kx
