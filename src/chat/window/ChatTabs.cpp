#include "chat/window/ChatTabs.hpp"

#include <span>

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
  _titleLabel->SetText(channel.GetTitle());
  _icon->SetSprite(ICONS[static_cast<size_t>(channel.chanelType)]);
  _top->SetActive(channel.chanelType <= ChatChannel::CHAT_CHANNEL_GANG2);
  _unreadMsgObj->SetActive(chat.HasNewMsg(_channelId));
  GetObject().Get<Button>()->SetSkin(_channelId == chat.CurChannelID() ? "chat.tab.on" : "chat.tab");
}

void PanelNewChat_Channel::OnToggleChanged() { GetObject().Above<PanelNewChat>()->OnChooseChannelClick(_channelId); }

COMPONENT(ChatTabs) {
  Bind<&Self::_tabGrid, &Self::_tabItem, &Self::_pager, &Self::_pageLabel, &Self::UpClick, &Self::DownClick,
       &Self::OnDrag>(type);
}

void ChatTabs::TurnTo(int page) {
  _curTabPage = std::clamp(page, 0, _maxTabPage - 1);
  Refresh();
}

void ChatTabs::OnDrag(Vec2 delta) {
  constexpr double TURN_SECONDS = 0.5;
  const double now = World::Current().GameTime();
  if (now - _turnTime < TURN_SECONDS) return;
  _turnTime = now;
  delta.y < 0 ? UpClick() : DownClick();
}

void ChatTabs::Late() {
  if (!std::exchange(_isStale, false)) return;
  const std::vector<const ChannelInfoBean*> channels = ChatManager::Instance()->GetSortChannelInfoList();
  if (channels.empty()) return;
  _maxTabPage = static_cast<int>((channels.size() - 1) / TABS_A_PAGE + 1);
  _curTabPage = std::min(_curTabPage, _maxTabPage - 1);
  const auto rest = std::span(channels).subspan(static_cast<size_t>(_curTabPage) * TABS_A_PAGE);
  FillRows<PanelNewChat_Channel>(_tabGrid, _tabItem, rest.first(std::min(rest.size(), TABS_A_PAGE)),
                                 [](PanelNewChat_Channel& tab, const ChannelInfoBean* channel) { tab.Show(*channel); });
  _pager->SetActive(_maxTabPage > 1);
  _pageLabel->SetText(Format("{0}/{1}", _curTabPage + 1, _maxTabPage));
}

}  // namespace kx
