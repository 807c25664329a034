#pragma once

#include <string>
#include <string_view>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/common.hpp"

namespace kx {

class PanelPart_Rank;
class UIGangFlag;

/// What every list of alliances to join tells of one. A list puts its own columns into the piece `GangRow`.
class GangRow : public Component {
  COMPONENT_CLASS(GangRow);

 public:
  static constexpr int32_t APPLIED = 1;  ///< the `applyState` of those that the role has applied to

  struct Facts {
    int32_t place = 0;  ///< below 1: none
    protocol::common::GangFlagBean flag;
    Text name, leader;
    int32_t members = 0, mostMembers = 0;
    int32_t rule = 0;
    int32_t leastHonour = -1;  ///< negative: none is asked for
    bool hasApplied = false;
  };
  void Show(const Facts& gang);

 private:
  Ref<PanelPart_Rank> _place;
  Ref<UIGangFlag> _badge;
  Ref<Label> _name, _leader, _members, _state, _threshold;
};

/// What every list of members or applicants tells of one. A list puts its own columns and buttons into the piece
/// `CommanderRow`.
class CommanderRow : public Component {
  COMPONENT_CLASS(CommanderRow);

 public:
  struct Facts {
    int32_t place = 0;  ///< below 1: none
    Text head;          ///< empty: the list has no portraits
    Text name;
    std::string note;  ///< below the name
    int32_t level = 0, honour = 0;
    bool isOwn = false;
  };
  void Show(const Facts& commander);

 private:
  Ref<PanelPart_Rank> _place;
  Ref<TextureWidget> _head;
  Ref<Label> _name, _note, _rank, _honour;
  Ref<SpriteWidget> _rankIcon, _honourIcon;
  Ref<Object> _highlight, _portrait;
};

/// The button of an alliance that the role has applied to already.
void ShowAsApplied(const Ref<Object>& button);

/// "12/20", marked as full when they are equal.
std::string MemberCountText(int32_t members, int32_t limit);

/// "3 hours ago" for a moment of the server's clock; at least a minute.
std::string OfflineText(int64_t since);
/// Whether a member is online, and since when he isn't, where that is known.
std::string PresenceText(bool isOnline, const int64_t* offlineSince);

}  // namespace kx
