#include "chat/strips/PanelFlatChat.hpp"

#include <ranges>

#include "chat/ChatManager.hpp"
#include "chat/window/PanelNewChat.hpp"

namespace kx {

COMPONENT(PanelFlatChat) {
  Bind<&Self::_redPoint, &Self::_hint, &Self::_arrowTrans, &Self::_rows, &Self::OnUpBtn, &Self::OnClick>(type);
}

void PanelFlatChat::Wake() {
  ChatManager& chat = *ChatManager::Instance();
  chat.onHasNewChanged.Add(this, &Self::OnHasNewChanged);
  chat.onCurChannelChanged.Add(this, &Self::OnCurChannelChanged);
  chat.onReceiveMsg.Add(this, &Self::OnReceiveMsg);
}

void PanelFlatChat::OnReceiveMsg(int64_t channelId, const ChatMessages&) {
  _isStale |= channelId == ChatManager::Instance()->CurChannelID();
}

void PanelFlatChat::OnHasNewChanged(int64_t, bool) { _redPoint->SetActive(ChatManager::Instance()->ChannelHasNew()); }

void PanelFlatChat::Late() {
  if (std::exchange(_isStale, false)) UpdateView();
}

/// From the newest message upwards, for as long as there is room.
void PanelFlatChat::UpdateView() {
  const ChatManager& chat = *ChatManager::Instance();
  const ChatMessages& messages = chat.Kept().GetCurMessageList(chat.CurChannelID());
  int linesLeft = isShowUp ? static_cast<int>(_rows.size()) : PanelBattleFlatChat_Msg::MaxLine;
  auto message = messages.rbegin();
  for (const auto& row : _rows | std::views::reverse) {
    const bool isFilled = linesLeft > 0 && message != messages.rend();
    if (isFilled) {
      row->RefreshMsg(*message++, true);
      linesLeft -= row->Lines();
    }
    row->GetObject().SetActive(isFilled && linesLeft >= 0);
  }
  _hint->SetActive(messages.empty());
  _arrowTrans->SetActive(messages.size() > 1);
  _redPoint->SetActive(chat.ChannelHasNew());
}

void PanelFlatChat::OnUpBtn() {
  isShowUp = !isShowUp;
  _arrowTrans->SetEulerAngles({0, 0, isShowUp ? 0.0f : 180.0f});
  UpdateView();
}

void PanelFlatChat::OnClick() { ChatManager::Instance()->PopChatPanel(); }

}  // namespace kx
