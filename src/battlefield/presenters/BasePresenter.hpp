#pragma once

#include "battlefield/presenters/IPresenter.hpp"
#include "battlefield/presenters/PresenterColorHelper.hpp"

namespace kx {

/// What all presenters share: the actor, the colours, the selection circle and the place of the overhead widget. It
/// stands on the root of a model, and is ready for use when it has woken.
class BasePresenter : public Component, public IPresenter {
  COMPONENT_CLASS(BasePresenter);

 public:
  const Ref<Actor>& actor() const { return _actor; }

  void Init(const Ref<Actor>& actor) override { _actor = actor; }
  void ShowModel(bool bShow) override;
  void SetTintColor(DiplomacyType type) override { _colorHelper.SetTintColor(type, _isBuilding); }
  void DrawSelected(bool bSelected) override { _colorHelper.DrawSelected(bSelected, _isBuilding); }
  /// The model's root where the template names no place.
  Ref<Object> GetHUDTrans() const override { return _hudTrans ? _hudTrans : Ref<Object>(&GetObject()); }
  /// Lets go of its actor, and takes off the selection and the look of spawning.
  void ClearLook();

 protected:
  /// Takes the renderers that are in the model now: a class that adds parts to it calls this last.
  void Wake() override;
  /// Shows or hides the model as `_show` says.
  virtual void RefreshRenderers() { _colorHelper.ShowAll(_show); }

  // From the template.
  bool _isBuilding = false;
  Ref<MeshRenderer> _circleRenderer;
  Ref<Object> _hudTrans;

  Ref<Actor> _actor;
  Ref<Object> _icon;  ///< what stands for a building on the far map
  bool _show = true;
  PresenterColorHelper _colorHelper;
};

}  // namespace kx
