/*
 * Gathers a model's renderers once, then tints, outlines or hides them on demand. Initilize must
 * come first, since it fills the lists and sets the presenter that DrawSelected reads.
 * SetTintColor keeps the plain and the selected colour of the relation, so that DrawSelected can
 * colour the circle without being told the relation again.
 */
#include "battlefield/presenters/PresenterColorHelper.hpp"

#include "battlefield/actors/Actor.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "engine/space/particles.hpp"
#include "ui/relation_colors.hpp"

namespace kx {
namespace {

constexpr Color ICON_HIGHLIGHT{0.1f, 0.1f, 0.1f, 1};

}  // namespace

void PresenterColorHelper::Initilize(BasePresenter& presenter, const Ref<MeshRenderer>& circle, const Ref<Object>& icon,
                                     const Object& model) {
  _presenter = &presenter;
  _circle = circle;
  _icon = icon ? icon->Get<MeshRenderer>() : nullptr;
  for (const Ref<ParticleSystem>& particles : model.AllBelow<ParticleSystem>(true)) _allRenderers.push_back(particles);
  for (const Ref<MeshRenderer>& renderer : model.AllBelow<MeshRenderer>(true)) {
    _allRenderers.push_back(renderer);
    const MaterialPtr& material = renderer->SharedMaterial();
    // Whether it is an icon is noted now, before DrawSelected changes the shader, because that
    // method needs it to put the right one back.
    if (material && material->HasProperty("_TintColor"))
      _highlightRenderers.push_back({renderer, material->shader == Shader::Icon});
  }
}

// Own materials that differ in their colours alone are still drawn together, so that icons need no shared ones.
void PresenterColorHelper::SetTintColor(DiplomacyType type, bool isBuilding) {
  _tintColor = relation_colors::MODEL[type];
  _tintSelectedColor = relation_colors::SELECTED[type];
  const Color& highlight = relation_colors::MODEL_HIGHLIGHT[type];
  for (const Painted& part : _highlightRenderers) {
    Material& material = part.renderer->OwnMaterial();
    // A building is tinted in its relation's colour and gets the highlight separately; a troop
    // gets the highlight colour as its tint, and its own highlight field stays as it was.
    material.tintColor = isBuilding ? _tintColor : highlight;
    if (isBuilding) material.highlight = part.renderer == _icon ? ICON_HIGHLIGHT : highlight;
  }
  // DrawSelected switches the circle's object on and off, so its state tells whether the actor is
  // selected now. A new owner's colour thus doesn't undo a selection.
  if (_circle) _circle->SetColor(_circle->GetObject().IsActiveSelf() ? _tintSelectedColor : _tintColor);
  // This follows the loop because the icon may be among the painted parts, and its own colour has
  // to win.
  if (_icon) _icon->OwnMaterial().tintColor = relation_colors::MODEL_ICON[type];
}

void PresenterColorHelper::DrawSelected(bool bSelected, bool isBuilding) {
  if (_circle) {
    _circle->GetObject().SetActive(bSelected);
    if (bSelected) _circle->SetColor(_tintSelectedColor);
  }
  // A spawning unit wears the transparent shader, which the loop below would replace. Its circle
  // is still switched above.
  if (_presenter->actor() && _presenter->actor()->IsSpawn()) return;
  const Shader outlined = isBuilding ? Shader::BuildingOutline : Shader::TroopOutline;
  const Shader plain = isBuilding ? Shader::Building : Shader::Troop;
  for (const Painted& part : _highlightRenderers)
    part.renderer->OwnMaterial().shader = bSelected ? outlined : part.isIcon ? Shader::Icon : plain;
}

void PresenterColorHelper::ShowAll(bool bShow) {
  for (const Ref<Component>& renderer : _allRenderers) {
    if (renderer) renderer->SetEnabled(bShow);
  }
}

// The former shaders are not kept; a later DrawSelected sets them again from `isIcon` and the kind
// of actor.
void PresenterColorHelper::ReplaceHightLight(Shader shader, const Color& color) {
  for (const Painted& part : _highlightRenderers) {
    part.renderer->OwnMaterial().shader = shader;
    part.renderer->SetColor(color);
  }
}

}  // namespace kx
