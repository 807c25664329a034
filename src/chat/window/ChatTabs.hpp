#pragma once

#include "app/kx.hpp"
#include "chat/ChatChannel.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The tab of a channel.
class PanelNewChat_Channel : public Component {
  COMPONENT_CLASS(PanelNewChat_Channel);

 public:
  void Show(const ChannelInfoBean& channel);

 private:
  void OnToggleChanged();

  Ref<Label> _titleLabel;
  Ref<SpriteWidget> _icon;
  Ref<Object> _unreadMsgObj, _top;
  int64_t _channelId = 0;
};

/// The tabs of the chat window, in pages. A page slides in, and the next one can be turned when it is there.
class ChatTabs : public Component {
  COMPONENT_CLASS(ChatTabs);

 public:
  /// Has them drawn anew before this frame ends. Each keeps its place for as long as the window is open, since the
  /// player may be about to press it; new ones come below. The page is turned when another channel is shown.
  void Refresh() { _isStale = true; }

 private:
  static constexpr int TABS_A_PAGE = 8;

  void Late() override;
  void KeepPlaces(std::vector<const ChannelInfoBean*>& channels);
  int PageOf(int64_t channelId) const;
  void ShowPage(int page);
  /// The arrows tell of unread lines on other pages.
  void ShowNewsElsewhere();
  void TurnTo(int page);
  void UpClick() { TurnTo(_curTabPage - 1); }
  void DownClick() { TurnTo(_curTabPage + 1); }
  void OnDrag(Vec2 delta);

  Ref<ScrollArea> _area;
  Ref<Grid> _tabGrid;
  Ref<Object> _tabItem, _pager;
  Ref<Label> _pageLabel;
  std::vector<int64_t> _places;  ///< of the channels, from the top
  int64_t _shownChannel = 0;
  int _curTabPage = 0, _maxTabPage = 1;
  bool _isStale = true;
};

}  // namespace kx
