/*
 * Shows the channels as tabs, TABS_A_PAGE to a page, in an area that slides. Refresh only sets a
 * flag; Late then puts the channels in order, counts the pages, chooses one, fills the rows and
 * sets the unread marks. The arrows and a drag go through TurnTo, which starts the slide and asks
 * for a refresh. A pressed tab hands its channel to the window above it.
 */
#include "chat/window/ChatTabs.hpp"

#include "base/format.hpp"
#include "chat/ChatManager.hpp"
#include "chat/window/PanelNewChat.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelNewChat_Channel) {
  Bind<&Self::_titleLabel, &Self::_icon, &Self::_unreadMsgObj, &Self::_top, &Self::OnToggleChanged>(type);
}

void PanelNewChat_Channel::Show(const ChannelInfoBean& channel) {
  constexpr const char* ICONS[] = {"globe", "battle", "alliance", "flag", "person", "friends"};  // by kind
  const ChatManager& chat = *ChatManager::Instance();
  _channelId = channel.channelId;
  StandFor(GetObject(), _channelId);
  _titleLabel->SetText(channel.GetTitle());
  // The kind is the index, so ICONS must keep the order of ChatChannel and have an entry for each
  // kind that gets a tab.
  _icon->SetSprite(ICONS[static_cast<size_t>(channel.chanelType)]);
  _top->SetActive(channel.chanelType <= ChatChannel::CHAT_CHANNEL_GANG2);
  _unreadMsgObj->SetActive(chat.HasNewMsg(_channelId));
  GetObject().Get<Button>()->SetSkin(_channelId == chat.CurChannelID() ? "chat.tab.on" : "chat.tab");
}

void PanelNewChat_Channel::OnToggleChanged() { GetObject().Above<PanelNewChat>()->OnChooseChannelClick(_channelId); }

COMPONENT(ChatTabs) {
  Bind<&Self::_area, &Self::_tabGrid, &Self::_tabItem, &Self::_pager, &Self::_pageLabel, &Self::UpClick,
       &Self::DownClick, &Self::OnDrag>(type);
}

void ChatTabs::KeepPlaces(std::vector<const ChannelInfoBean*>& channels) {
  // New channels all get the same key, one past the old places, and the stable sort keeps their
  // given order. With places A, B, C the list C, D, A becomes A, C, D.
  std::ranges::stable_sort(channels, {}, [this](const ChannelInfoBean* channel) {
    const bool isFixed = channel->chanelType <= ChatChannel::CHAT_CHANNEL_GANG2;  // another alliance takes its place
    return isFixed ? -1 : std::ranges::find(_places, channel->channelId) - _places.begin();
  });
  // Only now, since the sort reads the old places.
  _places.clear();
  for (const ChannelInfoBean* channel : channels) _places.push_back(channel->channelId);
}

int ChatTabs::PageOf(int64_t channelId) const {
  // A channel without a place counts as one after the last, which may give a page too many;
  // ShowPage brings it back into range.
  return static_cast<int>(std::ranges::find(_places, channelId) - _places.begin()) / TABS_A_PAGE;
}

void ChatTabs::ShowPage(int page) {
  page = std::min(page, _maxTabPage - 1);
  // TurnTo has set `_curTabPage` already, so the refresh that it asks for ends here and doesn't
  // cut its slide short.
  if (std::exchange(_curTabPage, page) == page) return;
  _area->ResetPosition();
  _area->Move({0, static_cast<float>(page) * TABS_A_PAGE * _tabGrid->cellHeight});
}

void ChatTabs::TurnTo(int page) {
  constexpr float SPRING = 12;
  // The target is reckoned from where the area is now. A turn begun in the middle of a slide would
  // come to rest between two pages.
  if (page < 0 || page >= _maxTabPage || _area->IsSpringing()) return;
  const auto way = static_cast<float>(page - std::exchange(_curTabPage, page));
  _area->SpringTo(_area->GetObject().Position() + Vec3{0, way * TABS_A_PAGE * _tabGrid->cellHeight, 0}, SPRING);
  Refresh();
}

void ChatTabs::OnDrag(Vec2 delta) { delta.y < 0 ? UpClick() : DownClick(); }

void ChatTabs::Late() {
  if (!std::exchange(_isStale, false)) return;
  const ChatManager& chat = *ChatManager::Instance();
  std::vector<const ChannelInfoBean*> channels = chat.GetSortChannelInfoList();
  if (channels.empty()) return;
  KeepPlaces(channels);
  // Rounds up: 8 channels make 1 page, 9 make 2.
  _maxTabPage = (static_cast<int>(channels.size()) - 1) / TABS_A_PAGE + 1;
  const int64_t shown = chat.CurChannelID();
  // The page follows the channel only when that has changed. Otherwise the player stays on the
  // page that he turned to, or on the last one if there are fewer now.
  ShowPage(std::exchange(_shownChannel, shown) == shown ? _curTabPage : PageOf(shown));
  FillRows<PanelNewChat_Channel>(_tabGrid, _tabItem, channels,
                                 [](PanelNewChat_Channel& tab, const ChannelInfoBean* channel) { tab.Show(*channel); });
  _pager->SetActive(_maxTabPage > 1);
  _pageLabel->SetText(Format("{0}/{1}", _curTabPage + 1, _maxTabPage));
  ShowNewsElsewhere();
}

void ChatTabs::ShowNewsElsewhere() {
  bool isAbove = false, isBelow = false;
  for (const int64_t channel : _places) {
    if (!ChatManager::Instance()->HasNewMsg(channel)) continue;
    isAbove |= PageOf(channel) < _curTabPage;
    isBelow |= PageOf(channel) > _curTabPage;
  }
  _pager->Find("Up/Unread")->SetActive(isAbove);
  _pager->Find("Down/Unread")->SetActive(isBelow);
}

}  // namespace kx
