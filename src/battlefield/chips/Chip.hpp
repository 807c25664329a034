#pragma once

#include "app/kx.hpp"
#include "battlefield/command/PickInfo.hpp"
#include "engine/space/mesh_renderer.hpp"

namespace kx {

enum class ChipSize { S, M, L, XL, XXL };

/// The token that stands for a troop on the far map. Its setters do nothing when nothing changes, since every chip is
/// brought up to date again and again.
class Chip {
 public:
  static constexpr int32_t NO_PILE = -1;
  /// A level below 1 has the smallest.
  static ChipSize GetChipSizeByLevel(int32_t level);

  /// Copies the template, which has the children "border" and "logo", and a sphere collider.
  Chip(ChipSize size, const Ref<Object>& original, const Ref<Object>& parent);

  /// Shows it where the actor stands.
  void Show(const Actor& actor);
  void Hide();
  /// Takes the actor's place and state.
  void Follow(const Actor& actor, const Vec3& scale);
  void SetBorder(const MaterialPtr& material);
  /// Only the topmost chip of a pile shows it. None for one without a picture.
  void SetLogo(const MaterialPtr& material);
  /// Tells whether it has to glide there.
  bool JoinPile(int32_t pileId, const Vec3& position, bool top);
  /// Moves this part of the way to its place in the pile. Returns false once it is there.
  bool Glide(float part);

  ChipSize Size() const { return _size; }
  int32_t PileId() const { return _pileId; }
  /// Where its troop was last seen, on the ground of the world.
  const Vec3& ActorPosition() const { return _actorPosition; }
  int32_t ArmyType() const { return _armyType; }
  const Ref<Object>& GetObject() const { return _chipTransform; }
  const MaterialPtr& PlainLogo() const { return _plainLogo; }
  PickInfo Pick(const MapObjId& id) const;

  int32_t _diplomacyValue = -1;  ///< of two chips of one size the higher lies on top

 private:
  bool _top = false, _hasLogo = false;
  ChipSize _size;
  int32_t _pileId = NO_PILE;
  Vec3 _pilePosition, _actorPosition;
  Ref<Object> _chipTransform;
  Ref<MeshRenderer> _rendererBorder, _rendererLogo;
  MaterialPtr _plainLogo;  ///< the template's

  int32_t _armyType = 0, _weaponType = 0, _campId = 0, _state = 0;
  int64_t _gangId = 0;
};

}  // namespace kx
