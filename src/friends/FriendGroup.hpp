#pragma once

#include "app/kx.hpp"
#include "protocol/lobby/social.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// A header with a list of players that folds out below it. Of the groups in one column only one is open, and it takes
/// all the room that the headers leave. The piece `FriendGroup` has all of it.
class FriendGroup : public Component {
  COMPONENT_CLASS(FriendGroup);

 public:
  using Player = lobby::protocol::social::LobbyFriendResume;
  /// What a row tells of where its player is.
  enum class Presence { Hidden, Status, LastSeen };

  void Show(const List<Player>& players, Presence presence);
  /// The header counts all, or those who are online among all.
  void ShowCount();
  void ShowOnlineCount();
  void OnShowGroup();

  /// Whom a row of any group shows.
  static const Player& PlayerOf(const Ref<Object>& row) { return row->Above<FriendGroup>()->_players.Of(row); }

 private:
  void Wake() override;
  void Frame() override;
  std::vector<Ref<FriendGroup>> Column() const { return GetObject().Parent()->AllBelow<FriendGroup>(); }
  void Fill(const Ref<Object>& row, const Player& player) const;

  Ref<Widget> _header, _area;
  Ref<Object> _arrow, _none;
  Ref<Label> _count;
  Ref<PanelScrollView> _list;

  ShownList<Player> _players;
  Presence _presence = Presence::Hidden;
  bool _isOpen = false;
  float _opening = 0;  ///< from 0, closed, to 1
};

/// The members of an alliance, as a group lists them.
List<FriendGroup::Player> AsPlayers(const List<lobby::protocol::social::Contact>& members, const Text& gangName);

}  // namespace kx
