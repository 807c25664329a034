/*
 * Ties a behaviour's virtual Recheck to both changes of the record and changes of the model.
 */
#include "battlefield/behaviours/IActorBehaviour.hpp"

#include "battlefield/actors/Actor.hpp"

namespace kx {

void ActorBehaviour::RecheckOnChangeAndModel() {
  _actor->OnChanged.Add(this, &ActorBehaviour::Recheck);
  _actor->OnModelChange.Add(this, &ActorBehaviour::OnOtherModel);
}

}  // namespace kx
