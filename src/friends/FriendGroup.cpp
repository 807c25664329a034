/*
 * Shows a foldable group of players in a column of such groups. Show stores the presence mode and
 * updates the list, which calls Fill for its rows. A tap on a header goes through OnShowGroup,
 * which sets _isOpen across the column, and Frame moves each group towards that state. The groups
 * share the height of their parent, so one open group takes what the headers leave.
 */
#include "friends/FriendGroup.hpp"

#include "base/clock.hpp"
#include "base/format.hpp"
#include "engine/draw/style.hpp"
#include "resources/Localization.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {
namespace {

constexpr float FOLDING_SECONDS = 0.2f;

std::string LastSeen(const FriendGroup::Player& player) {
  if (player.lastLoginTime <= 0) return "";     // never
  constexpr int64_t LEEWAY = 10 * 365 * 86400;  // the device's clock may be behind the lobby's
  const int64_t now = ToUnixMilliseconds(Clock::UtcNow()) / 1000;
  const int64_t last = player.LastLogin(now + LEEWAY);
  // A login later than the device's clock counts as now: with now at 1000 and a login at 1030, the
  // clamp gives 1000 and the difference is 0, not -30.
  return UtilityTools::TimeParseToDayOrHourOrMinuteBefore(now - std::clamp<int64_t>(last, 0, now));
}

}  // namespace

COMPONENT(FriendGroup) {
  Bind<&Self::_header, &Self::_area, &Self::_arrow, &Self::_none, &Self::_count, &Self::_list, &Self::_isOpen,
       &Self::OnShowGroup>(type);
}

void FriendGroup::Wake() {
  _players.Bind(_list, [this](const Ref<Object>& row, const Player& player) { Fill(row, player); });
}

/// Where somebody is being picked, nobody moves up or down as others come and go.
void FriendGroup::Show(const List<Player>& players, Presence presence) {
  // Stored before the list is updated, because Fill reads it for each row.
  _presence = presence;
  presence == Presence::LastSeen ? _players.Update(players) : _players.UpdateBelow(players, &Player::roleId);
  _none->SetActive(players.IsEmpty());
}

void FriendGroup::ShowCount() { _count->SetText(Format("[{0}]", _players.Items().Size())); }

void FriendGroup::ShowOnlineCount() {
  const auto& all = _players.Items();
  _count->SetText(Format("[{0}/{1}]", std::ranges::count_if(all, &Player::online), all.Size()));
}

void FriendGroup::OnShowGroup() {
  // Opening one group closes the others. A tap on the group that is already open changes nothing.
  for (const auto& group : Column()) group->_isOpen = group == this;
}

void FriendGroup::Frame() {
  const float step = World::Current().FrameTime() / FOLDING_SECONDS;
  // A frame of 0.05 seconds moves the fold by a quarter. As one group opens, the other closes by
  // the same step, at 0.25 and 0.75 for instance, so together they still fill the room.
  _opening = std::clamp(_opening + (_isOpen ? step : -step), 0.0f, 1.0f);
  float room = GetObject().Parent()->Get<Widget>()->Height();
  // Each active group takes one header's height, measured by this group's own, so the headers must
  // be equally high. A parent of 600 with three headers of 40 leaves 480, and half open the area
  // is 240 high.
  GetObject().Parent()->EachChild([&](const Object& group) { room -= group.IsActiveSelf() ? _header->Height() : 0; });
  _area->SetSize({_header->Width(), room * _opening});
  // Fully folded areas are switched off.
  _area->GetObject().SetActive(_opening > 0);
  _arrow->SetEulerAngles({0, 0, -90 * _opening});
}

void FriendGroup::Fill(const Ref<Object>& row, const Player& player) const {
  // Where presence is hidden nobody counts as away, so offline players aren't greyed and their
  // state isn't given away.
  const bool isAway = _presence != Presence::Hidden && !player.online;
  const auto write = [&](std::string_view name, const std::string& text, const char* color) {
    const auto label = WriteIn(row, name, text);
    label->SetColor(Style::GetColor(isAway ? "text-faint" : color));
    // Empty labels are switched off and the others on again, since the row may have shown another
    // player.
    label->GetObject().SetActive(!text.empty());
  };
  const auto head = row->FindDeep("spr_head")->Get<TextureWidget>();
  head->SetTexture(IconBundleManager::Get(IconBundleType::icon_hero, player.head.Stored()));
  // Both cases name a shader, or a row would stay grey after it passes to a player who is online.
  head->shader = isAway ? "QRB/Gray" : "Unlit/Transparent Colored";
  write("lbl_playerName", player.name.Verbatim(), "text");
  write("lbl_gangName", player.gangName.IsEmpty() ? "--" : Format("<{0}>", player.gangName.Verbatim()), "text-dim");
  const std::string status = Localization::Get(player.online ? "Friends_Online" : "Friends_Offline");
  write("lbl_onlineStatus", _presence == Presence::Hidden ? "" : status, "good");
  write("lbl_offlineTime", isAway && _presence == Presence::LastSeen ? LastSeen(player) : "", "text-dim");
}

List<FriendGroup::Player> AsPlayers(const List<lobby::protocol::social::Contact>& members, const Text& gangName) {
  List<FriendGroup::Player> players;
  // The binding must name each member of Contact, so a new field there has to be added here. The
  // duty isn't carried over, and lastLoginTime keeps its default.
  for (const auto& [roleId, name, head, online, duty] : members) {
    players.Add({.roleId = roleId, .name = name, .head = head, .gangName = gangName, .online = online});
  }
  return players;
}

}  // namespace kx
