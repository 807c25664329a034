#pragma once

#include <cstdint>
#include <exception>

namespace server {

/// Results of requests. Clients show their texts, which stand in assets/texts/errors.txt.
enum Code : int32_t {
  Success = 0,
  NameTaken = 3,
  RoleExists = 5,
  NoWay = 19,
  NoAlliance = 111,
  CannotCapture = 131,
  SessionOver = 154,  ///< sends the client back to its start
  NotEnoughGems = 168,
  NotJoinable = 178,
  CannotMove = 194,
  CannotAttack = 196,
  CarriesTroops = 208,
  NoHorns = 212,
  AlreadyQueued = 243,
  NoBattle = 326,
  TroopIsFull = 523,
  Renamed = 557,  ///< a success

  UnknownRequest = 900,  ///< of a client that is newer, or older, than the server
  NoAccount = 901,
  WrongPassword = 902,
  NoRole = 903,
  BadName = 904,
  NotYours = 905,
  NoTarget = 906,
  NotEnoughCrystals = 907,

  GiftReceived = 920,
  NoSuchGift = 921,
  GiftUsed = 922,
  OwnGift = 923,

  NotEnoughMoney = 930,
  NotEnoughGoods = 931,
  TooManyGoods = 932,
  BadGoods = 933,  ///< unknown ones, or a count below zero
  NoMail = 934,
  NoPush = 935,
  HonourTooLow = 936,
  NotQueued = 937,  ///< the battle has begun, or he has left already

  // Of achievements, portraits and accounts; the texts stand in assets/texts/profile.txt and account.txt.
  StepNotReached = 1650,
  MedalNotEarned = 1651,
  TooManyMedals = 1652,
  HeadLocked = 1653,
  BadMailAddress = 1660,
  BadPhoneNumber = 1661,
  CodeTooSoon = 1662,
  WrongCode = 1663,
  CodeIsOver = 1664,
  WrongMailOrPassword = 1665,
  MailTaken = 1666,
  MailUnknown = 1667,
  PhoneTaken = 1668,
  BoundAlready = 1669,
  AccountTaken = 1670,
  NotSignedIn = 1671,

  // Of battles; the texts stand in assets/texts/battle_orders.txt.
  NoSuchThing = 950,
  NotPossible = 951,
  Busy = 952,
  QueueFull = 953,
  Protected = 954,
  StillDefended = 955,
  NotEnoughLeadership = 956,
  NotEnoughStock = 957,
  TooManyTroops = 958,
  CannotEnter = 959,
  NoRoomAboard = 960,
  NothingAboard = 961,
  NoShore = 962,
  NoForest = 963,
  OutOfRange = 964,
  TooManyMarks = 965,
  TooManyOfficers = 966,
  TooSoon = 967,
  ShipOffShore = 968,
  ShipOutOfReach = 969,  ///< for the troops that were to attack it
  TroopIsGone = 970,
  NoSeaway = 971,        ///< for ships
  CityTooStrong = 972,   ///< a warning: the troops are on their way. It takes one and a half times as many
  CarrierFull = 973,     ///< not even a part of the troop finds room
  WorkIsOver = 974,      ///< done, or undone
  QueueEnded = 975,      ///< by an order that nothing can follow
  InRuinsAlready = 976,  ///< what was to be attacked: it can be captured
  RoughGround = 977,     ///< where only infantry can go
  CityTwiceAsStrong = 978,
  CityThriceAsStrong = 979,
  CityFarTooStrong = 980,    ///< it takes four times as many troops, or more
  EntersNavalBase = 981,     ///< a word to who may have meant a ship beside it
  ArmyComesToAid = 982,      ///< a warning: the troops are on their way to an outpost of a stronger commander
  OutworksStand = 983,       ///< of a place whose centre has fallen
  FirstWaitForOthers = 984,  ///< a word on troops that were sent against a place together
  TransportsStay = 985,      ///< out of an attack

  /// And so many more: a word on troops that are on their way. The texts stand in assets/texts/travel_times.txt.
  ArrivesInMinutes = 1800,

  // Of production and supply; the texts stand in assets/texts/troops.txt.
  NotAtWork = 1300,  ///< a ruin, or not yet built
  QueueHasMoved = 1301,
  BadOrderSize = 1302,
  WeaponLocked = 1303,
  UnlockedAlready = 1304,
  WrongBase = 1305,
  NoRoomInTroop = 1306,
  NotInBase = 1307,
  TroopIsQueued = 1308,
  NoSupplies = 1309,
  NobodyInNeed = 1310,

  // Of friends and mail; the texts stand in assets/texts/friends.txt.
  FriendAsked = 1100,  ///< a success
  NoSuchPlayer = 1101,
  NotOneself = 1102,
  AlreadyFriends = 1103,
  AlreadyAsked = 1104,
  TooManyContacts = 1105,
  Unwelcome = 1106,  ///< the other one has him on his black list
  MailTooLong = 1107,

  // Of events and the stores of battles; the texts stand in assets/texts/events.txt.
  CollectedAlready = 1150,
  NotEarnedYet = 1151,
  OfferIsOver = 1152,
  BoughtAlready = 1153,
  PriceHasChanged = 1154,
  NoRefreshLeft = 1155,
  NoMarketHere = 1156,
  NoCityToStore = 1157,

  // Of areas; the texts stand in assets/texts/areas.txt.
  AreaIsFull = 1400,
};

/// Thrown by whoever answers a request: ends it with this result.
struct Refusal : std::exception {
  explicit Refusal(int32_t code) : code(code) {}
  const char* what() const noexcept override { return "refused"; }

  const int32_t code;
};

/// Does `work`. Gives its result, for replies that say more than a refusal.
template <class Work>
Code ResultOf(const Work& work) {
  try {
    work();
    return Success;
  } catch (const Refusal& refusal) {
    return Code(refusal.code);
  }
}

}  // namespace server
