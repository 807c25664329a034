#pragma once

#include <array>

#include "engine/core.hpp"
#include "engine/core/tinted.hpp"
#include "engine/space/material.hpp"
#include "engine/space/mesh.hpp"

namespace engine {

/// Where the soft shadow of a mesh falls. It has the shape of the mesh as seen from above.
enum class Shadow : uint8_t {
  None,
  Standing,  ///< around its foot, at the height of its object
  Flying     ///< on the scenery's `groundLevel`, however high above that it is
};
inline auto NamesOf(Shadow) {
  return std::array{std::pair{std::string_view("none"), Shadow::None},
                    std::pair{std::string_view("standing"), Shadow::Standing},
                    std::pair{std::string_view("flying"), Shadow::Flying}};
}

/// Shows a mesh where its object is, while it is enabled.
///
///     auto hull = object->Add<MeshRenderer>();
///     hull->SetMesh(mesh);
///     hull->SetSharedMaterial(paint);
///     hull->SetShadow(Shadow::Standing);
class MeshRenderer : public Component, public Tinted {
  COMPONENT_CLASS(MeshRenderer);

 public:
  const MeshPtr& GetMesh() const { return _mesh; }
  void SetMesh(MeshPtr mesh);

  /// The material that it shares with others, which all change with it. Without one nothing is drawn.
  const MaterialPtr& SharedMaterial() const { return _material; }
  void SetSharedMaterial(MaterialPtr material);
  /// Its own: a copy of the shared one, made when first asked for. Other colours in it cost no draw call.
  Material& OwnMaterial();

  Color GetColor() const override { return _material ? _material->color : Color(); }
  void SetColor(const Color& color) override { OwnMaterial().color = color; }

  Shadow GetShadow() const { return _shadow; }
  void SetShadow(Shadow shadow);

 private:
  friend class RendererList;
  friend class DrawList;
  static constexpr uint32_t Unlisted = ~0u;

  void Shown() override;
  void Hidden() override;

  MeshPtr _mesh;
  MaterialPtr _material;
  uint32_t _listIndex = Unlisted;
  mutable uint32_t _lastBatch = 0;  // where it was drawn the last time, and most likely will be again
  Shadow _shadow = Shadow::None;
  bool _isOwn = false;
};

}  // namespace engine
