#pragma once

#include "battlefield/behaviours/IActorBehaviour.hpp"

namespace kx {

class PanelActorHead;

/// Shows whose an actor is: its colours, its selection circle, its overhead widget, and the marks of cities that have
/// surrendered or are special.
class BhSymbol : public ActorBehaviour {
 public:
  void Begin() override { UpdateTintColor(); }

 private:
  void Listen() override;
  void HandleOnChanged();
  void HandleOnDiplomacyChange();
  void HandleOnVisible(bool) { CheckNamePanel(); }
  void HandleOnSelect(bool selected);
  void HandleOnDie();
  void OnModelChanged(const Ref<BasePresenter>& old, const Ref<BasePresenter>& model);
  void OnLayerChange();

  void UpdateTintColor();
  void UpdateBuildingSurrenderState();
  void CheckNamePanel();
  bool MayHaveNamePanel() const;
  bool HasSomethingToTell() const;
  void DetachNamePanel();

  Ref<PanelActorHead> _namePanel;
  int64_t _oldGangId = 0;  ///< what the colours were chosen for
  bool _hasDied = false;
};

}  // namespace kx
