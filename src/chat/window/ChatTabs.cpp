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
  _titleLabel->SetText(channel.GetTitle());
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

void ChatTabs::ShowFirstPage() {
  _curTabPage = 0;
  _area->ResetPosition();
  Refresh();
}

void ChatTabs::TurnTo(int page) {
  constexpr float SPRING = 12;
  if (page < 0 || page >= _maxTabPage || _area->IsSpringing()) return;
  const auto way = static_cast<float>(page - std::exchange(_curTabPage, page));
  _area->SpringTo(_area->GetObject().Position() + Vec3{0, way * TABS_A_PAGE * _tabGrid->cellHeight, 0}, SPRING);
  Refresh();
}

void ChatTabs::OnDrag(Vec2 delta) { delta.y < 0 ? UpClick() : DownClick(); }

void ChatTabs::Late() {
  if (!std::exchange(_isStale, false)) return;
  const std::vector<const ChannelInfoBean*> channels = ChatManager::Instance()->GetSortChannelInfoList();
  if (channels.empty()) return;
  _maxTabPage = static_cast<int>((channels.size() - 1) / TABS_A_PAGE + 1);
  FillRows<PanelNewChat_Channel>(_tabGrid, _tabItem, channels,
                                 [](PanelNewChat_Channel& tab, const ChannelInfoBean* channel) { tab.Show(*channel); });
  _pager->SetActive(_maxTabPage > 1);
  _pageLabel->SetText(Format("{0}/{1}", _curTabPage + 1, _maxTabPage));
}

}  // namespace kx
