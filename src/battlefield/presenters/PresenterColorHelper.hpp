#pragma once

#include <vector>

#include "app/kx.hpp"
#include "protocol/diplomacy_type.hpp"

namespace engine {
class MeshRenderer;
enum class Shader : uint8_t;
}  // namespace engine

namespace kx {

class BasePresenter;

/// Paints a model in the colours of its owner's relation, and draws its selection.
class PresenterColorHelper {
 public:
  /// The circle and the icon may be none.
  void Initilize(BasePresenter& presenter, const Ref<MeshRenderer>& circle, const Ref<Object>& icon,
                 const Object& model);

  void SetTintColor(DiplomacyType type, bool isBuilding);
  void DrawSelected(bool bSelected, bool isBuilding);
  void ShowAll(bool bShow);
  /// Gives all painted parts another shader and main colour.
  void ReplaceHightLight(Shader shader, const Color& color);
  const Color& TintColor() const { return _tintColor; }

 private:
  struct Painted {
    Ref<MeshRenderer> renderer;
    bool isIcon;  ///< on the far map; its shader is its own
  };

  BasePresenter* _presenter = nullptr;
  std::vector<Ref<Component>> _allRenderers;
  std::vector<Painted> _highlightRenderers;  ///< those whose material has "_TintColor"
  Ref<MeshRenderer> _circle, _icon;
  Color _tintColor, _tintSelectedColor;
};

}  // namespace kx
