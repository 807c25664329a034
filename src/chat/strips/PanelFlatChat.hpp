#pragma once

#include "chat/ChatChannel.hpp"
#include "ui/lists/UIScrollView.hpp"

namespace kx {

/// What was said in the current channel, as a list on the home screen that can be folded. A tap opens the chat.
class PanelFlatChat : public Component {
  COMPONENT_CLASS(PanelFlatChat);

 private:
  void Wake() override;
  void Late() override;
  void OnCurChannelChanged(int64_t) { _isStale = true; }
  void OnReceiveMsg(int64_t channelId, const ChatMessages&);
  void OnHasNewChanged(int64_t, bool);
  void UpdateView();
  void OnUpBtn();
  void OnClick();

  float _unfoldedHeight = 0, _foldedHeight = 0;
  Ref<Widget> _strip;
  Ref<UIScrollView> _scrollView;
  Ref<Label> _hint;
  Ref<Object> _redPoint, _arrowTrans;
  bool isShowUp = true;
  bool _isStale = true;
  float _viewHeight = 0;  ///< for which the rows were placed
};

}  // namespace kx
