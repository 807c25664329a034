#include "battlefield/presenters/PresenterColorHelper.hpp"

#include "battlefield/actors/Actor.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "engine/space/particles.hpp"

namespace kx {
namespace {

constexpr Color Rgb(float r, float g, float b) { return {r / 255, g / 255, b / 255, 1}; }

struct RelationColors {
  Color tint, selected, highlight, icon;
};

const RelationColors& ColorsOf(DiplomacyType type) {
  static constexpr RelationColors BLUE{Rgb(26, 85, 255), Rgb(186, 212, 255), Rgb(0, 15, 124), Rgb(0, 53, 206)};
  static constexpr RelationColors RED{Rgb(189, 43, 43), Rgb(255, 181, 181), Rgb(111, 0, 0), Rgb(148, 0, 0)};
  static constexpr RelationColors GREEN{Rgb(14, 178, 36), Rgb(192, 255, 179), Rgb(2, 66, 12), Rgb(0, 148, 44)};
  static constexpr RelationColors YELLOW{Rgb(241, 255, 0), Rgb(255, 239, 171), Rgb(38, 18, 9), Rgb(231, 196, 0)};
  switch (type) {
    case DiplomacyType::Owner:
      return BLUE;
    case DiplomacyType::Enemy:
    case DiplomacyType::Surrender:
      return RED;
    case DiplomacyType::Friend:
      return GREEN;
    default:
      return YELLOW;
  }
}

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
    if (material && material->HasProperty("_TintColor"))
      _highlightRenderers.push_back({renderer, material->shader == Shader::Icon});
  }
}

// Own materials that differ in their colours alone are still drawn together, so that icons need no shared ones.
void PresenterColorHelper::SetTintColor(DiplomacyType type, bool isBuilding) {
  const RelationColors& colors = ColorsOf(type);
  _tintColor = colors.tint;
  _tintSelectedColor = colors.selected;
  for (const Painted& part : _highlightRenderers) {
    Material& material = part.renderer->OwnMaterial();
    material.tintColor = isBuilding ? colors.tint : colors.highlight;
    if (isBuilding) material.highlight = part.renderer == _icon ? ICON_HIGHLIGHT : colors.highlight;
  }
  if (_circle) _circle->SetColor(_circle->GetObject().IsActiveSelf() ? _tintSelectedColor : _tintColor);
  if (_icon) _icon->OwnMaterial().tintColor = colors.icon;
}

void PresenterColorHelper::DrawSelected(bool bSelected, bool isBuilding) {
  if (_circle) {
    _circle->GetObject().SetActive(bSelected);
    if (bSelected) _circle->SetColor(_tintSelectedColor);
  }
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

void PresenterColorHelper::ReplaceHightLight(Shader shader, const Color& color) {
  for (const Painted& part : _highlightRenderers) {
    part.renderer->OwnMaterial().shader = shader;
    part.renderer->SetColor(color);
  }
}

}  // namespace kx
