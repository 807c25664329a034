#pragma once

#include "server/battle/commanders/relations.hpp"
#include "server/feature.hpp"

/// How relations change between two parties, which are both roles or both alliances. A war is declared, and begins
/// after a delay; a pact is ended at once; pacts and peace are offered, and need the other's consent.
namespace server {

/// The texts stand in assets/texts/diplomacy.txt.
struct DiplomacyCode {
  enum : int32_t {
    NoSuchParty = 1950,
    StandsSoAlready = 1951,
    WarIsComing = 1952,
    OfferWaits = 1953,
    OfferLapsed = 1954,
    AlliancesDecide = 1955,
  };
};

/// A change that one party wants.
struct Overture {
  int64_t from = 0, to = 0;
  int32_t former = 0, wanted = 0;  ///< relations
  int64_t time = 0;                ///< server time
  int64_t due = 0;                 ///< on the battle's clock: when the war begins, or the offer lapses

  bool IsOffer() const { return wanted != Relation::Enemy; }
};

enum class DiplomaticNews { WarDeclared, WarBegun, PactEnded, Offered, Accepted, Refused, Lapsed, LeftAlliance };
inline constinit Occasion<Battle&, const Overture&, DiplomaticNews> DiplomacyMoves;

/// Who deals with `other` for him: his alliance when both have one, otherwise he himself.
int64_t PartyOf(const Commander& commander, const Commander& other);

/// Refuses what stands or is under way already.
void SeekRelation(Battle& battle, int64_t from, int64_t to, int32_t wanted);
/// A role has lost the alliance that made it and `ally`, another role or the alliance itself, friends. Where that makes
/// them enemies, it does so only after the time that a declared war gives.
void PartFromAlly(Battle& battle, int64_t role, int64_t ally);
/// Refuses unless this very offer waits.
void AnswerOffer(Battle& battle, int64_t from, int64_t to, int32_t wanted, bool isAccepted);
/// The wars that have yet to begin, and the offers that wait.
const kxio::List<Overture>& OverturesIn(const Battle& battle);

}  // namespace server
