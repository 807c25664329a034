#pragma once

#include <array>
#include <map>
#include <set>
#include <vector>

#include "battlefield/actors/ActorKey.hpp"
#include "battlefield/chips/Chip.hpp"
#include "engine/space/collider.hpp"
#include "protocol/diplomacy_type.hpp"

namespace kx {

/// Draws the exposed troops as chips while the camera is far, and stacks those that stand close together into piles.
/// It also fits the models to the zoom layer.
class ChipManager : public SceneSingleton<ChipManager> {
  COMPONENT_CLASS(ChipManager);

 public:
  struct LayerParam {
    Vec3 _chipScale{1, 1, 1};  ///< its x also widens the piles
    float _chipThickness = 4;  ///< from one chip of a pile to the next
  };

  /// Of troops and their corpses: they are drawn larger as the camera moves away.
  static Vec3 ModelScale();
  static constexpr float SCALE_SECONDS = 0.5f;  ///< in which they take another
  /// Gives an actor's model the scale and the level of detail of the camera's layer.
  static void ProcessActorLOD(const Actor& actor);

  /// All troops of the pile that the ray hits.
  Picks Pick(const Ray& ray) const;
  const OrderedMap<ActorKey, Chip>& Chips() const { return _chips; }

  void ChangeToLayer(int32_t layerNew);
  void StartBuild();
  void StopBuild();

 private:
  static constexpr size_t SIZES = static_cast<size_t>(ChipSize::XXL) + 1;

  /// A chip that is in no pile of this round yet.
  struct Loose {
    Vec3 position;
    float radius;
    Chip* chip;
  };

  void Start() override { Run(BringUp()); }
  void Frame() override;
  Task BringUp();
  void LoadResource();
  void OnLayerChange(int32_t, int32_t layerNew) { ChangeToLayer(layerNew); }
  void OnSelectionChange();

  Task RebuildPiles();
  void ValidateChipsActor();
  void CreateChips();
  void OnActorExposed(Ref<Actor> actor);
  std::vector<Loose> CollectChips();
  void BuildPile(std::vector<Loose>& loose, int32_t pileId);
  float GetRadiusByChipSize(ChipSize size) const;

  Chip CreateChip(Actor& actor);
  void UpdateChipActor(Chip& chip, const Actor& actor);
  const MaterialPtr& LogoOf(const Chip& chip, const std::string& picture);
  void StackChip(Chip& chip);
  void RestoreToModel();
  std::vector<Chip>& GetPollByChipSize(ChipSize size) { return _chipPools[static_cast<size_t>(size)]; }

  /// For the first far layer, and for all beyond: a chip stays large enough for a finger.
  std::array<LayerParam, 2> _layerParams{{{{1.3f, 1.6f, 1.3f}, 11}, {{2.4f, 3, 2.4f}, 20}}};
  /// Two chips are stacked when the square of their distance is less than the sum of their radii, scaled.
  float _radiusSmall = 1500, _radiusMiddle = 1700, _radiusLarge = 2100;
  Color _clrSelected;

  std::array<Ref<Object>, SIZES> _templates;
  using BorderMaterials = std::array<MaterialPtr, static_cast<size_t>(DiplomacyType::COUNT) + 1>;
  BorderMaterials dipMats, _selectedMats;
  std::map<std::string, MaterialPtr> _logos;  ///< by badge or symbol; none for one without a picture

  LayerParam _currentLayerParam;
  OrderedMap<ActorKey, Chip> _chips;
  std::set<Chip*> _gliding;  ///< of these, which stay where they are in memory
  std::array<std::vector<Chip>, SIZES> _chipPools;
  Task _build;
  int32_t _lastPileId = 0;  ///< counts on from round to round, since the piles of two rounds stand side by side
};

}  // namespace kx
