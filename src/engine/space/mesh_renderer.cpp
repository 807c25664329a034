#include "engine/space/mesh_renderer.hpp"

#include "engine/space/renderer_list.hpp"
#include "engine/space/scenery.hpp"

namespace engine {

COMPONENT(MeshRenderer) {
  type.Carry(&Self::_mesh);
  type.Field("shadow", &Self::_shadow);
  type.Carry(&Self::_material);  // a copy shares it until one of them wants its own
}

void MeshRenderer::Shown() { World::Current().Service<Scenery>().Renderers().Add(*this); }
void MeshRenderer::Hidden() { World::Current().Service<Scenery>().Renderers().Remove(*this); }

void MeshRenderer::SetMesh(MeshPtr mesh) {
  _mesh = std::move(mesh);
  if (_listIndex != Unlisted) World::Current().Service<Scenery>().Renderers().Changed(*this);
}

void MeshRenderer::SetShadow(Shadow shadow) {
  _shadow = shadow;
  if (_listIndex != Unlisted) World::Current().Service<Scenery>().Renderers().Changed(*this);
}

void MeshRenderer::SetSharedMaterial(MaterialPtr material) {
  _material = std::move(material);
  _isOwn = false;
}

Material& MeshRenderer::OwnMaterial() {
  if (!_material) _material = std::make_shared<Material>();
  // A copy of this object may have taken the own one along.
  if (!_isOwn || _material.use_count() > 1) _material = std::make_shared<Material>(*_material);
  _isOwn = true;
  return *_material;
}

}  // namespace engine
