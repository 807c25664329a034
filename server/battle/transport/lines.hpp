#pragma once

#include "server/battle/commander.hpp"

/// Transport lines carry goods from the stock of a city with a trade office to that of another, once or again and
/// again. Nothing of them is seen on the map.
namespace server {

/// Results; the texts stand in assets/texts/transport.txt.
enum TransportCode : int32_t { NoTradeOffice = 1700, NoFreeLine, TooHeavy, BadDestination, NoSuchLine };

struct TransportLine {
  enum Status : int32_t { OnItsWay = 1, LacksGoods, Waiting };

  int32_t number = 0;
  int64_t sender = 0;  ///< the commander who opened it
  MapObjId from, to;   ///< cities
  int32_t hours = 0;   ///< from one departure to the next; below 1: it runs once
  Amounts goods;

  int32_t status = OnItsWay;
  int64_t departure = 0, arrival = 0;  ///< the last ones, on the battle's clock

  MapObjId Id() const { return {from.owner, number}; }
  /// When it next arrives or leaves.
  int64_t Due() const;
};

/// `battle.State<TransportLines>()`.
struct TransportLines {
  kxio::List<TransportLine> lines;
  int32_t lastNumber = 0;
};

/// The best one at work in a city or its districts; null when there is none. An alliance's city is its own office.
const Unit* TransportOfficeOf(const Unit& city);
int32_t MostLines(const Commander& commander, const Unit& office);
int32_t LinesFrom(const Unit& city);
int32_t MostWeight(const Unit& office);
int32_t TravelSeconds(const Unit& from, const Unit& to);
bool MayReceive(const Commander& sender, const Unit& city);

/// Takes the fee and the first load.
void OpenLine(Commander& commander, Unit& from, const Unit& to, const Amounts& goods, int32_t hours);
/// What is on its way still arrives.
void CloseLine(Battle& battle, TransportLine& line);

}  // namespace server
