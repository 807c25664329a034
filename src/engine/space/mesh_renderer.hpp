#pragma once

#include "engine/core.hpp"
#include "engine/core/tinted.hpp"
#include "engine/space/material.hpp"
#include "engine/space/mesh.hpp"

namespace engine {

/// Shows a mesh where its object is, while it is enabled.
class MeshRenderer : public Component, public Tinted {
  COMPONENT_CLASS(MeshRenderer);

 public:
  const MeshPtr& GetMesh() const { return _mesh; }
  void SetMesh(MeshPtr mesh);

  /// The material that it shares with others, which all change with it.
  const MaterialPtr& SharedMaterial() const { return _material; }
  void SetSharedMaterial(MaterialPtr material);
  /// Its own: a copy of the shared one, made when first asked for.
  Material& OwnMaterial();

  Color GetColor() const override { return _material ? _material->GetColor() : Color(); }
  void SetColor(const Color& color) override { OwnMaterial().colors["_Color"] = color; }

  float Radius() const { return _radius; }

 private:
  void Shown() override;

  MeshPtr _mesh;
  float _radius = 0;
  MaterialPtr _material;
  bool _isOwn = false;
};

}  // namespace engine
