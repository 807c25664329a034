#pragma once

#include "alliance/UIGangFlag.hpp"
#include "chat/ChatChannel.hpp"
#include "chat/text/ChatText.hpp"
#include "chat/text/chat_markup.hpp"

namespace kx {

class PanelChatList;

/// A message in the chat window: a player's with his head, alliance and medals, or a notice. A tap offers what can be
/// done with its sender, and a long press copies it.
class PanelNewChat_Msg : public Component {
  COMPONENT_CLASS(PanelNewChat_Msg);

 public:
  void SetData(const ChatMessage& data, PanelChatList& list);
  const ChatMessage& Data() const { return _data; }

 private:
  void Frame() override { RefreshTime(); }
  bool IsNotifyMsg() const;
  bool IsOwn() const;
  /// In milliseconds.
  int64_t Age() const;
  bool HasFailed() const;

  void RefreshNotifyMsg();
  void RefreshNormalMsg();
  void ShowTitle();
  void ShowDistance();
  void ShowBody();
  Color Ink() const { return Style::GetColor(IsOwn() ? "chat-ink-own" : "chat-ink"); }
  void AddLink(const std::string& text, Callback<> onTap);
  void CreatePositionContent(const ChatPlace& place);
  void RefreshTime();

  void OnPress(bool isDown);
  void OnClick();
  void OnPositionClick(const ChatPlace& place);
  void OfferToResend();

  float _textInset = 0;  ///< how much narrower than the row its text is
  Ref<Object> _normal, _notify, _gmFlag, _gang, _distance, _arrow;
  Ref<SpriteWidget> _bg;
  Ref<TextureWidget> _head;
  Ref<UIGangFlag> _flag;
  std::vector<Ref<SpriteWidget>> _medalSprites;
  Ref<Label> _nameLb, _gangLb, _distanceLb, _timeLb, _stateLb, _notifyLb, _notifyTimeLb;
  Ref<ChatText> _content;

  Ref<PanelChatList> _list;
  ChatMessage _data;
  int64_t _shownSecond = 0;  ///< of its age
  double _pressTime = 0;
  float _tempPosY = 0;  ///< where it stood at the press
};

}  // namespace kx
