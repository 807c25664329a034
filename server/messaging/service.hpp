#pragma once

#include <map>
#include <memory>
#include <set>

#include "net/hub/connection.hpp"
#include "server/feature.hpp"
#include "server/messaging/kept.hpp"

namespace server {
class Desk;
class World;
struct Role;
}  // namespace server

namespace server::messaging {

/// The messaging service's port: rooms with their history, and private messages that wait for those who are away
/// (protocol/messaging.hpp). Only a role with a session in the lobby can sign in, and only as itself.
class Service {
 public:
  explicit Service(Desk& desk);

  /// What the lobby tells clients: the service's address as the application's key, and its secret.
  std::string AppId() const;

  /// Hands out what the operators have announced. Whoever calls it holds the desk's lock.
  void Work();

 private:
  struct Seat {
    std::shared_ptr<kxio::Connection> connection;
    int64_t userId = 0;  ///< 0 until he has signed in
    std::set<int64_t> rooms = {};

    template <class Record>
    void Send(const Record& record) const {
      connection->Send({Record::ID, kxio::Encode(record).GetBytes()});
    }
  };

  kxio::Connection::Events Greet(std::shared_ptr<kxio::Connection> connection);
  void Hear(int32_t number, const kxio::Frame& frame);
  /// False when the connection has to end.
  bool Admit(Seat& seat, const SignIn& ask);
  template <class... Asks>
  bool AnswerAnyOf(Seat& seat, const kxio::Frame& frame);

  void Answer(Seat& seat, const Join& ask);
  void Answer(Seat& seat, const Leave& ask);
  void Answer(Seat& seat, const Post& ask);
  void Answer(Seat& seat, const AskConversation& ask);
  void Answer(Seat& seat, const AskRoomHistory& ask);
  void Answer(Seat& seat, const AskContacts& ask);
  void Answer(Seat& seat, const KeepHistory& ask);
  void Answer(Seat& seat, const DeleteHistory& ask);
  void Answer(Seat& seat, const DeleteConversation& ask);
  void Answer(Seat& seat, const AskProfile& ask);
  void Answer(Seat& seat, const Profile& profile);
  void Answer(Seat& seat, const AskForbidden& ask);

  bool MayJoin(const Seat& seat, int64_t room) const;
  bool IsIn(const Seat& seat, int64_t room) const;
  /// A `Result`.
  int32_t Check(const Seat& seat, const Post& ask) const;
  void TellRoom(const Message& message);
  void KeepConversation(const Message& message);
  void TellUser(const Message& message);
  User& UserOf(int64_t id) const;
  int64_t Now() const;

  Desk& _desk;
  World& _world;
  const std::string _secret;
  std::map<int32_t, Seat> _seats;
  int32_t _lastSeat = 0;
  kxio::Listener _listener;  // last: it must be gone before the rest is
};

/// A role wants into the room of an alliance or of a battle's lobby. Who knows that it belongs there sets the flag.
inline constinit Occasion<World&, Role&, int64_t, bool&> Knocking;

/// Has the service itself say something in a room.
void Announce(World& world, int64_t room, const std::string& text);

}  // namespace server::messaging
