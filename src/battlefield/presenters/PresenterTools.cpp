/*
 * Helpers that hang copies of templates on actors, report gaps in a model's guns and switch a
 * unit's look while it spawns. CreateCorpse and AddChild both copy a template and let
 * CoincideTransform bring the copy to its parent's place. They keep no state of their own.
 */
#include "battlefield/presenters/PresenterTools.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/presenters/ShootingParams.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "ui/relation_colors.hpp"

namespace kx {

void PresenterTools::CheckShootingParams(const ShootingParams& sp, const std::string& troopName) {
  // A set without muzzles passes without a message, even if it has no gun either.
  if (sp._muzzles.empty()) return;
  for (size_t i = 0; i < sp._muzzles.size(); ++i) {
    if (!sp._muzzles[i]) Log::Error("shooting muzzle[{}] is null,troopName is {}", i, troopName);
  }
  if (!sp._shooting) Log::Error("shooting presenterShootingParams is null,troopName is {}", troopName);
}

void PresenterTools::CreateCorpse(const Ref<Object>& actorTransform, const Ref<Object>& corpse, const Color& clr) {
  if (!actorTransform || !corpse) return;
  const Ref<Object> wreck = Object::Copy(corpse, actorTransform);
  CoincideTransform(*wreck, *actorTransform, true);
  for (const Ref<MeshRenderer>& renderer : wreck->AllBelow<MeshRenderer>()) {
    const MaterialPtr& material = renderer->SharedMaterial();
    // The tint goes to the renderer's own material, so that other wrecks from the same template
    // keep their colours.
    if (material && material->HasProperty("_TintColor")) renderer->OwnMaterial().tintColor = clr;
  }
  // The wreck removes itself after this time, so no caller has to keep hold of it.
  wreck->DestroyAfter(Common::ACTOR_CORPSE_TIME);
}

// As a child it is moved under the reference and its local pose cleared; otherwise only the world
// pose is copied and the parent stays. The scale is left alone in both cases.
void PresenterTools::CoincideTransform(Object& modified, Object& referance, bool asChild) {
  if (asChild) {
    if (modified.Parent() != &referance) modified.SetParent(&referance);
    modified.SetPosition({});
    modified.SetRotation({});
  } else {
    modified.SetWorldPosition(referance.WorldPosition());
    modified.SetWorldRotation(referance.WorldRotation());
  }
}

Ref<Object> PresenterTools::AddChild(const Ref<Object>& parent, const Ref<Object>& original) {
  if (!original) return {};
  const Ref<Object> copy = Object::Copy(original, parent);
  // Without a parent there is nothing to align with, so the copy keeps the pose and scale it was
  // made with.
  if (!copy || !parent) return copy;
  CoincideTransform(*copy, *parent, true);
  copy->SetScale({1, 1, 1});
  return copy;
}

void PresenterTools::ShowSpawnSate(const Actor& actor, bool isSpawn) {
  for (const Ref<MeshRenderer>& renderer : actor.GetObject().AllBelow<MeshRenderer>(true)) {
    const Shader shader = renderer->SharedMaterial() ? renderer->SharedMaterial()->shader : Shader::Lit;
    // Both shaders are let through, so that the call can be repeated or taken back; parts with
    // others, or with no material, keep their look.
    if (shader != Shader::Troop && shader != Shader::TroopTransparent) continue;
    Material& material = renderer->OwnMaterial();
    material.shader = isSpawn ? Shader::TroopTransparent : Shader::Troop;
    // On the way back only the shader is restored here, and the presenter repaints the colours
    // below.
    if (!isSpawn) continue;
    material.tintColor = relation_colors::MODEL[actor.Relation()];  // red would be an enemy's
    material.tintColor.a = 0.5f;
    material.light = 0.1f;
  }
  if (isSpawn || !actor.CurrentPresenter()) return;
  actor.CurrentPresenter()->SetTintColor(actor.Relation());
  actor.CurrentPresenter()->DrawSelected(actor.IsSelected());  // it may have been selected meanwhile
}

}  // namespace kx
