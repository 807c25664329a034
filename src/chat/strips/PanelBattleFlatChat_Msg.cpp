/*
 * Writes one message into a text of limited width and lines, and moves its row out of sight and
 * back. Each refresh begins the text anew and then adds the pieces in reading order. A null
 * message or one of another kind adds nothing.
 */
#include "chat/strips/PanelBattleFlatChat_Msg.hpp"

#include "base/format.hpp"
#include "base/text.hpp"
#include "chat/ChatManager.hpp"
#include "chat/text/chat_markup.hpp"
#include "engine/motion/tween.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

constexpr float ROW_RISE = 60;

}  // namespace

COMPONENT(PanelBattleFlatChat_Msg) { Bind<&Self::_content, &Self::_maxLineWidth>(type); }

void PanelBattleFlatChat_Msg::RefreshMsg(const ChatMessage& msg, bool userColor) {
  _content->Begin(_maxLineWidth, MaxLine);
  if (msg && msg->msgType == ChatContentType::Position) CreatePositionContent(*msg);
  if (msg && msg->msgType == ChatContentType::Normal) ShowNormalMsg(*msg, userColor);
}

// From 0 the row rises to 60, and the end of the motion puts it at -60. The next call brings it
// from there to 0, where it stays.
void PanelBattleFlatChat_Msg::Up() {
  const auto tween = GetObject().GetOrAdd<TweenPosition>();
  tween->from = GetObject().Position();
  tween->to = tween->from + Vec3{0, ROW_RISE, 0};
  tween->onFinished.Add(this, &Self::OnTweenPosFinished);
  tween->Restart();
}

void PanelBattleFlatChat_Msg::OnTweenPosFinished() {
  // The margin keeps a row that came to rest at about 0 from being sent below again by a rounding
  // error.
  if (GetObject().Position().y > 0.1f) Reset();
}

void PanelBattleFlatChat_Msg::Reset() {
  const Vec3 place = GetObject().Position();
  GetObject().SetPosition({place.x, -ROW_RISE, place.z});
}

// A place that can't be parsed is logged and leaves the row empty, without even the name.
void PanelBattleFlatChat_Msg::CreatePositionContent(const RecvMessageBean& msg) {
  const auto place = ChatPlace::Parse(msg.message.Stored());
  if (!place || place->ToShowString().empty()) return Log::Info("A shared place of {} is unreadable", msg.fromRoleId);
  _content->AddText(Format("{0}:{1} {2}", msg.fromName.Verbatim(), Localization::Get("CHAT_CONTENT_SHARE_POS"),
                           place->ToShowString()),
                    UIManager::ColorWhite());
}

void PanelBattleFlatChat_Msg::ShowNormalMsg(const RecvMessageBean& msg, bool userColor) {
  const Color ink = UIManager::ColorWhite();
  // Notices and messages of the service have no role id above 0, so they start without a name.
  if (msg.fromRoleId > 0) {
    const bool isOwn = msg.fromRoleId == ChatManager::RoleId();
    const std::string name = isOwn ? Localization::Get("CHAT_NIN") : msg.fromName.Verbatim();
    _content->AddText(name, userColor ? Style::GetColor("chat-name") : ink);
    _content->AddText(":", ink);
  }
  // HandleSystemMessage gives its messages a name but no role, and these lose their markup. Group
  // notices arrive with an empty name and are treated like players' text.
  const bool isOfService = msg.fromRoleId <= 0 && !msg.fromName.IsEmpty();
  const auto message = ParseSymbol(isOfService ? StripMarkup(msg.message.Get()) : msg.message.Stored());
  _content->BeginMessage(message);
  for (const ChatSymbol& symbol : message) {
    if (const auto* text = std::get_if<std::string>(&symbol)) _content->AddWritten(*text, ink);
    if (const auto* face = std::get_if<ChatFace>(&symbol)) _content->AddSprite(face->spriteName);
    if (const auto* place = std::get_if<ChatPlace>(&symbol)) _content->AddText(place->ToShowString(), ink);
    if (const auto* good = std::get_if<EmbedGood>(&symbol))
      _content->AddText(good->ToShowString(), UIManager::ColorGreen());
  }
}

}  // namespace kx
