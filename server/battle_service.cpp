#include "server/battle_service.hpp"

#include <algorithm>

#include "base/clock.hpp"
#include "protocol/gate.hpp"
#include "server/battle/battle.hpp"
#include "server/desk.hpp"

namespace server {

using namespace kx::gate::protocol::gate;

constexpr double KEEP_ALIVE_PERIOD = 15;  ///< seconds
/// Bytes of a request, many times what the longest list of troops takes.
constexpr int32_t REQUEST_LIMIT = 64 << 10;
/// Connections that may stand without having entered a battle: those that have said nothing yet, and those that have
/// asked something. When there are more of a kind, its oldest has to go, so that nobody keeps the others out.
constexpr int64_t MOST_SILENT = 150, MOST_STRANGERS = 50;

BattleService::BattleService(Desk& desk)
    : _desk(desk),
      _listener([this](std::shared_ptr<kxio::Connection> connection) { return Greet(connection); }, 0, REQUEST_LIMIT) {}

kxio::Connection::Events BattleService::Greet(std::shared_ptr<kxio::Connection> connection) {
  std::lock_guard hold(_desk.lock);
  const int32_t seat = ++_lastSeat;
  Link link{_desk.world, [target = connection.get()](kxio::Frame frame) { target->Send(std::move(frame)); }};
  link.Send<Challenge>({.nonce = MakeToken(), .version = 1});
  _seats.emplace(seat, Seat{connection, link});
  Thin(false, MOST_SILENT);
  Thin(true, MOST_STRANGERS);
  return {.onFrame = [this, seat](kxio::Frame ask) { Answer(seat, ask); },
          .onTrouble =
              [this, seat](kxio::Connection::Trouble, const kxio::NetError&) {
                std::lock_guard hold(_desk.lock);
                if (const auto found = _seats.find(seat); found != _seats.end()) found->second.link.isOver = true;
                CloseSeats();
              }};
}

void BattleService::Thin(bool hasAsked, int64_t most) {
  const auto isMeant = [hasAsked](const auto& other) {
    return !other.second.link.commander && other.second.hasAsked == hasAsked;
  };
  if (std::ranges::count_if(_seats, isMeant) <= most) return;
  std::ranges::find_if(_seats, isMeant)->second.link.isOver = true;
  CloseSeats();
}

void BattleService::Answer(int32_t seat, const kxio::Frame& ask) {
  std::unique_lock hold(_desk.lock, std::defer_lock);
  const Question question = _desk.Read(ask);
  hold.lock();
  const auto found = _seats.find(seat);
  if (found == _seats.end()) return;  // it was closed a moment ago
  found->second.hasAsked = true;
  Link& link = found->second.link;
  const Trouble trouble = _desk.TroubleWith(ask.id);
  if (trouble.loss == Trouble::Loss::Request) return;
  std::optional<kxio::Frame> reply = _desk.Answer(question, trouble, &link);
  if (link.commander) link.commander->battle.TellChanges();
  if (trouble.isCut) link.isOver = true;
  const bool isLost = trouble.isCut || trouble.isSilent || trouble.loss != Trouble::Loss::None;
  if (reply && !isLost) {
    bool isAtOnce = trouble.delay.count() == 0;
    double time = base::Clock::RealTime() + trouble.delay.count() / 1000.0;
    for (const Late& ahead : _late) {
      if (ahead.seat != seat) continue;
      isAtOnce = false;
      time = std::max(time, ahead.time);
    }
    isAtOnce ? link.send(std::move(*reply)) : _late.push_back({time, seat, std::move(*reply)});
  }
  CloseSeats();
}

void BattleService::Work() {
  for (auto& [id, battle] : _desk.world.battles) battle->TellChanges();  // also while the clock stands still
  const double now = base::Clock::RealTime();
  std::erase_if(_late, [&](Late& late) {
    if (late.time > now) return false;
    if (const auto found = _seats.find(late.seat); found != _seats.end())
      found->second.link.send(std::move(late.frame));
    return true;
  });
  if (now >= _nextKeepAlive) {
    _nextKeepAlive = now + KEEP_ALIVE_PERIOD;
    for (auto& [number, seat] : _seats) seat.link.Send<KeepAlive>({_desk.world.clock.Now()});
  }
  CloseSeats();
}

void BattleService::CloseSeats() {
  for (auto seat = _seats.begin(); seat != _seats.end();) {
    const Link& link = seat->second.link;
    if (!link.isOver) {
      ++seat;
      continue;
    }
    if (link.commander) link.commander->Leave();
    seat = _seats.erase(seat);  // what was sent before still gets out
  }
}

}  // namespace server
