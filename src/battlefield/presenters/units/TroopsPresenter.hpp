#pragma once

#include <vector>

#include "battlefield/presenters/StatefulPresenter.hpp"
#include "battlefield/presenters/units/Quarry.hpp"

namespace kx {

class FixForward;
class SoldierPresenter;

/// Draws infantry and guns as a formation, with a `SoldierPresenter` in each place below its child "troop". The
/// children "wall" and "building" show that it has dug in or is setting up.
class TroopsPresenter : public StatefulPresenter {
  COMPONENT_CLASS(TroopsPresenter);

 public:
  void Reset() override;
  void PlayIdle() override;
  void PlayMoving() override;
  void PlayShooting(const Vec3& logicTarget) override;
  void PlayShooting(const Ref<Actor>& target) override;
  void PlayDying() override;
  void Check() override;

  /// Turns the soldiers, each on his spot.
  void SetTransformRot(const Quaternion& rotation);

  void PlaySetup() { ShowLook(MapObjectState2::Middle); }
  void EnterPostition() { ShowLook(MapObjectState2::Special1); }
  void LeavePostition() { ShowLook(MapObjectState2::Normal); }
  void EnterCannonade();

 private:
  enum class MapObjectState2 { Normal, Special1, Special2, Middle };

  void Wake() override;
  void SetUpSoldiers();
  void ShowLook(MapObjectState2 look);
  template <class Target>
  void Attack(const Target& target);
  Task ProcessDying();

  Ref<Object> _model;                ///< the template of its soldiers
  std::vector<Ref<Object>> _models;  ///< others for its first places

  Ref<Object> _troopMode, _buildingMode, _wallMode;
  Ref<FixForward> _fixForward;
  std::vector<Ref<SoldierPresenter>> _subPresenters;
  MapObjectState2 _curState2 = MapObjectState2::Normal;
  Quarry _quarry;
  bool _hasBombarded = false;  ///< since it last idled
};

}  // namespace kx
