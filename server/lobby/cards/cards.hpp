#pragma once

#include "config/cards.hpp"
#include "protocol/lobby/role.hpp"
#include "server/world.hpp"

/// A role's technology and policy cards. Battles read them from the role, so a step counts there at once.
///
///   if (UsableLevel(world, role, CardKind::Tech, weaponId) == 0) throw Refusal(CardLocked);
namespace server {

using kx::Card;
using kx::CardKind;

/// What cards refuse with. The texts stand in assets/texts/cards.txt.
enum CardCode : int32_t {
  NoSuchCard = 1550,
  CardAtItsHighest = 1551,
  NotEnoughCards = 1552,
  CardOwnedAlready = 1553,
  CardLocked = 1554,
  NoTechPoint = 1555,
};

/// Levels by card, of those that the role owns: what it has unlocked, and what every role has from the start.
kxio::Map<int32_t, int32_t> OwnedCards(const World& world, const Role& role, CardKind kind);
/// 0 for a card that is locked.
int32_t OwnedLevel(const World& world, const Role& role, CardKind kind, int32_t id);
/// The same, but a locked card has the level of its free period while that runs.
int32_t UsableLevel(const World& world, const Role& role, CardKind kind, int32_t id);
/// Without any price. Refuses a card that the tables don't know.
void SetCardLevel(World& world, Role& role, CardKind kind, int32_t id, int32_t level);

/// What is offered to a role now, by card. Cards that it owns by now stay in it until the offers change.
struct CardOffers {
  kxio::Map<int32_t, kx::lobby::protocol::role::PTData> free, sales;
};
CardOffers OffersFor(const World& world, const Role& role, CardKind kind);
/// All of them, as the lobby tells them.
kx::lobby::protocol::role::LobbyRoleFreeLimitOrDiscountRep::Data AllOffersFor(const World& world, const Role& role);

/// A role has unlocked a card or raised it.
inline constinit Occasion<World&, Role&, const Card&> CardRaised;

}  // namespace server
