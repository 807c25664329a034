/*
 * Tints an alliance's centre as the base presenter does, then puts its owner's badge on the logo
 * of the city sign, if it has an actor.
 */
#include "battlefield/presenters/GangCenterPresenter.hpp"

#include "battlefield/actors/Actor.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

COMPONENT(GangCenterPresenter) { type.Extends<Presenter>(); }

void GangCenterPresenter::SetTintColor(DiplomacyType type) {
  Presenter::SetTintColor(type);
  if (!_actor) return;
  const Ref<Object> sign = GetObject().FindDeep("city_logo");
  const Ref<Object> logo = sign ? sign->Find("logo") : nullptr;
  if (!logo) return Log::Error("can't find city_logo/logo,gameobject:{}", GetObject().name);
  // A camp's badge is named by its id, so that camp 3 loads "camp3"; another owner's comes from
  // the icon in the actor's attributes.
  const std::string badge =
      Actor::IsCampId(_actor->PlayerId()) ? "camp" + std::to_string(_actor->CampId()) : _actor->Attr().gangIcon.Get();
  logo->Get<MeshRenderer>()->OwnMaterial().texture = ResourceLoader::LoadTexture("icon_badge", badge);
}

}  // namespace kx
