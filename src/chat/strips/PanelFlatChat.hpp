#pragma once

#include "chat/strips/PanelBattleFlatChat_Msg.hpp"

namespace kx {

/// The latest of the current channel, as a strip on the home screen that can be folded. A tap opens the chat.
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

  Ref<Object> _redPoint, _hint, _arrowTrans;
  std::vector<Ref<PanelBattleFlatChat_Msg>> _rows;  ///< from the top; as many as the unfolded strip has lines
  bool isShowUp = true;
  bool _isStale = true;
};

}  // namespace kx
