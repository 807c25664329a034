#pragma once

#include <optional>

#include "battlefield/presenters/AnimatedPresenter.hpp"
#include "engine/space/camera.hpp"

namespace kx {

class CityProtectTime;

/// The general presenter, which cities and buildings have: ruins and scaffolds in place of the model, the shield, the
/// white flag, and the icons of the far map. It also shows the numbers of fights, over actors of any kind.
class Presenter : public AnimatedPresenter {
  COMPONENT_CLASS(Presenter);

 public:
  enum class StateModelType { Normal, Ruin, SubBuildRuin, RuinMiracle, Construction, ConstructionBig, Pacify };

  void Reset() override;
  /// Puts a state's model in the place of its own. A ruin or a pacified city raises its capture flag as soon as none
  /// of its sub-buildings stands.
  void SetModel(StateModelType type);
  StateModelType GetModel() const { return _stateModelType; }

  void SetIconScale(float scale);
  /// Whether the ray hits the badge that stands for it on the far map.
  bool IsBadgeHit(const Ray& ray) const;
  /// `show`: it is protected, for `lifetime` seconds from `lastUpdateTime` on. `showEffect`: the camera is near.
  void ShowGodEffect(bool show, bool showEffect, int64_t lifetime, float lastUpdateTime);
  void ShowSurrenderEffect(bool showIcon, bool showEffect);
  void ShowSpecialNPCCityState(bool showNormal, bool showSpecial);
  /// From afar no ruin is to be seen: its badge tells it, another's only once all of the place can be captured.
  void ShowRuinIcon(bool isRuined);

  /// Whose capture flag the ray hits.
  static Ref<Actor> Pick(const Ray& pickRay);
  /// The damage, and what the player gains by it.
  static void ShowHurt(const std::optional<MapObjId>& attackerId, const Actor& defender, int32_t hurt, bool aoe);
  /// The units that a troop has more now.
  static void ShowTreat(const Actor& actor, int32_t curNum);

 protected:
  void Wake() override;
  void RefreshRenderers() override;

 private:
  void RefreshMarks();
  void RefreshIcon();
  Ref<Object> AddMark(const Ref<Object>& parent, std::string_view name);
  Task CheckCanCapture();
  Task CheckBadge();
  Task PulseShield();

  StateModelType _stateModelType = StateModelType::Normal;
  Ref<Object> _stateModel;
  Task _checkCanCapture;

  Ref<MeshRenderer> _ren_icon;
  bool _showsNormalIcon = true;
  Ref<Object> _icon2;    ///< of a special city
  Ref<Object> _iconGod;  ///< while it is protected
  Ref<Object> _iconSurrender, _surrenderEffect, _iconRuin;
  bool _isRuined = false;
  Task _checkBadge;

  Ref<Object> _godEffect, _godEffect_subTrans;  ///< the shield, and its pulsing part
  Ref<CityProtectTime> _cpt;
  bool _hasShield = false, _hasWhiteFlag = false, _hasSurrenderIcon = false;
  Task _pulse;
};

}  // namespace kx
