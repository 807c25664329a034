#pragma once

#include "battlefield/behaviours/IActorBehaviour.hpp"

namespace kx {

/// Puts the presenter of one kind of unit into the pose that the actor's state asks for. It remembers nothing.
class PoseBehaviour : public ActorBehaviour {
 public:
  void Begin() override { Recheck(); }

 private:
  void Listen() override { RecheckOnChangeAndModel(); }
};

/// Aircraft guard and strafe.
class BhPlane : public PoseBehaviour {
  void Recheck() override;
};

/// Ships guard.
class BhShip : public PoseBehaviour {
  void Recheck() override;
};

/// Armour has its special move.
class BhTanks : public PoseBehaviour {
  void Recheck() override;
};

/// Infantry and guns set themselves up and dig in.
class BhSoldier : public PoseBehaviour {
  void Recheck() override;
};

/// Transports drop supplies.
class BhAirSupply : public PoseBehaviour {
 public:
  void Begin() override {}

 private:
  void Recheck() override;
};

/// No state of a scout car has a pose.
class BhScoutCar : public ActorBehaviour {
 public:
  void Begin() override {}
};

}  // namespace kx
