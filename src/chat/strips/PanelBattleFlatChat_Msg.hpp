#pragma once

#include "chat/ChatChannel.hpp"
#include "chat/text/ChatText.hpp"

namespace kx {

/// A message in a strip: its sender's name and as much of it as two lines hold. Nothing in it can be tapped.
class PanelBattleFlatChat_Msg : public Component {
  COMPONENT_CLASS(PanelBattleFlatChat_Msg);

 public:
  static constexpr int MaxLine = 2;

  /// Empty for none. `userColor` sets the sender's name off.
  void RefreshMsg(const ChatMessage& msg, bool userColor);
  int Lines() const { return _content->Lines(); }
  /// Lets it rise out of its place, and then wait below it.
  void Up();
  void Reset();

 private:
  void OnTweenPosFinished();
  void CreatePositionContent(const RecvMessageBean& msg);
  void ShowNormalMsg(const RecvMessageBean& msg, bool userColor);

  Ref<ChatText> _content;
  float _maxLineWidth = 0;
};

}  // namespace kx
