/*
 * Takes over the camera's x and z at once and only its height with a delay. With a damp of 2, a
 * frame of 0.1 seconds closes a fifth of the gap; the cap at 1 prevents overshooting.
 */
#include "battlefield/effects/FollowSmooth.hpp"

#include "battlefield/camera/TerrainCamera.hpp"
#include "engine/space/camera.hpp"

namespace kx {

COMPONENT(FollowSmooth) { Bind<&Self::damp>(type); }

void FollowSmooth::Late() {
  if (!TerrainCamera::Instance()) return;
  const Vec3 eye = TerrainCamera::Instance()->RawCamera()->GetObject().WorldPosition();
  const float height = Lerp(GetObject().WorldPosition().y, eye.y, std::min(World::Current().FrameTime() * damp, 1.0f));
  GetObject().SetWorldPosition({eye.x, height, eye.z});
}

}  // namespace kx
