/*
 * Fills a card with a policy's picture, quality, level and coloured name, while Start plays the
 * sound and schedules the object's destruction, so the caller has nothing to close.
 */
#include "tech/casting/PanelPolicyAnim.hpp"

#include "app/device/AudioManager.hpp"
#include "tech/policies/policy_looks.hpp"

namespace kx {

COMPONENT(PanelPolicyAnim) { Bind<&Self::_face, &Self::_nameLabel, &Self::_duration, &Self::_sound>(type); }

void PanelPolicyAnim::Set(const path::Policy& policy) {
  _face->Show(PictureOfPolicy(policy), QualityOfPolicy(policy.id), policy.level);
  _nameLabel->SetText(ColouredNameOfPolicy(policy));
}

void PanelPolicyAnim::Start() {
  AudioManager::Play(_sound);
  GetObject().DestroyAfter(_duration);
}

}  // namespace kx
