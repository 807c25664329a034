#pragma once

#include <optional>

#include "app/Callback.hpp"
#include "battlefield/command/PickInfo.hpp"
#include "engine/ui.hpp"

namespace kx {

namespace path {
struct RecommendTroops;
}

class CannotWinItem;

/// Warns a newcomer who sends too few against a garrison, and tells him what it would take.
class panelCannotWin : public Component {
  COMPONENT_CLASS(panelCannotWin);

 public:
  enum class UIType { CannotWin, CannotEasyWin };

  /// Compares `pis` with those around `actor`. Calls `sureFunc` when the player goes ahead or needs no warning, and
  /// `closeFunc` when he turns back.
  static Ref<panelCannotWin> AutoOpenUI(const Picks& pis, const Ref<Actor>& actor, const path::RecommendTroops& info,
                                        Callback<> closeFunc, Callback<> sureFunc);
  static Ref<panelCannotWin> OpenUI(UIType uitype, const path::RecommendTroops& info, Callback<> closeFunc,
                                    Callback<> sureFunc);
  /// Compares two strengths by the rules of this battlefield; none when no warning is due.
  static std::optional<UIType> Judge(float own, float enemy);

 private:
  void Fresh(UIType uitype, const path::RecommendTroops& info);
  void OnSureClicked();
  void OnCancerClicked();

  Ref<Label> _target;              ///< where the garrison is
  Ref<Object> _hopeless, _costly;  ///< the two headings
  Ref<CannotWinItem> _leftItem, _rightItem;
  Callback<> _cancerFunc, _sureFunc;
};

}  // namespace kx
