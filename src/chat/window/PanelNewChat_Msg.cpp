/*
 * Shows a row of the chat list and answers touches on it. SetData keeps the message and the list,
 * picks the notice or the player layout, and fills it. After that RefreshTime, run every frame,
 * rewrites the age and the send state, so names, distances and arrows stay as they were when the
 * row was filled. OnPress notes when and where a touch began, and OnClick reads the same time to
 * tell a tap from a long press. The window is reached through the list.
 */
#include "chat/window/PanelNewChat_Msg.hpp"

#include <numbers>
#include <regex>

#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "base/text.hpp"
#include "base/utf.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "chat/ChatManager.hpp"
#include "chat/ForbidenPhaseManager.hpp"
#include "chat/window/PanelChatList.hpp"
#include "chat/window/PanelNewChat.hpp"
#include "config/role.hpp"
#include "lobby/role/PanelMedalDetail.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {
namespace {

constexpr int64_t SECOND_MS = 1000, MINUTE_MS = 60 * SECOND_MS, HOUR_MS = 60 * MINUTE_MS, DAY_MS = 24 * HOUR_MS;
constexpr double LONG_PRESS = 1;  ///< seconds
constexpr Vec2 NOWHERE{-1, -1};

// Gives the two largest units: 93,784,000 ms (1 day, 2 hours, 3 minutes, 4 seconds) passes 1 and 2
// to the text for days. Under a minute, or when the message's time lies ahead of the clock, the
// text is empty.
std::string AgeText(int64_t age) {
  if (age >= DAY_MS) return Format(Localization::Get("CHAT_TIME_DETAL_DAY"), age / DAY_MS, age % DAY_MS / HOUR_MS);
  if (age >= HOUR_MS)
    return Format(Localization::Get("CHAT_TIME_DETAL_HOUR"), age / HOUR_MS, age % HOUR_MS / MINUTE_MS);
  return age >= MINUTE_MS ? Format(Localization::Get("CHAT_TIME_DETAL_MINUTE"), age / MINUTE_MS) : "";
}

/// In the units that players read. None for the place of who has no city, and for what lies on no map.
std::optional<Vec2> ShownPlace(const Vector2D& logic) {
  constexpr float FARTHEST = 1e8;
  // Comparisons with NaN are false, so a coordinate that isn't a number counts as off the map too.
  const bool isOnMap = std::abs(logic.x) < FARTHEST && std::abs(logic.y) < FARTHEST;
  if (!isOnMap || Vec2{logic.x, logic.y} == NOWHERE) return {};
  return Vec2{static_cast<float>(UIManager::LogicPosToUIPos(logic.x)),
              static_cast<float>(UIManager::LogicPosToUIPos(logic.y))};
}

/// Turns an arrow that points up, and gives the way's length.
std::string PointAlong(Object& arrow, Vec2 way) {
  // A way straight up, (0, 1), gives 0 degrees, one to the right, (1, 0), gives -90, and one to
  // the left gives 90.
  arrow.SetEulerAngles({0, 0, std::atan2(-way.x, way.y) * 180 / std::numbers::pi_v<float>});
  return std::to_string(std::llround(std::hypot(way.x, way.y)));
}

/// The first "x,y" in a notice.
std::optional<Vec2> PlaceInNotice(const std::string& text) {
  // The comma must stand directly between the numbers: "12,-7" is found, "12, -7" isn't. The limit
  // of nine digits keeps std::stof far from its range.
  static const std::regex pair("([+-]?[0-9]{1,9}),([+-]?[0-9]{1,9})");
  std::smatch found;
  if (!std::regex_search(text, found, pair)) return {};
  return Vec2{std::stof(found[1]), std::stof(found[2])};
}

}  // namespace

COMPONENT(PanelNewChat_Msg) {
  Bind<&Self::_textInset, &Self::_normal, &Self::_notify, &Self::_gmFlag, &Self::_gang, &Self::_distance, &Self::_arrow,
       &Self::_bg, &Self::_head, &Self::_flag, &Self::_medalSprites, &Self::_nameLb, &Self::_gangLb, &Self::_distanceLb,
       &Self::_timeLb, &Self::_stateLb, &Self::_notifyLb, &Self::_notifyTimeLb, &Self::_content, &Self::OnPress,
       &Self::OnClick>(type);
}

// Decides the layout, the label that gets the time, and whether a tap looks for a place in the
// text. A sender id of 0 or less means that no player stands behind the message.
bool PanelNewChat_Msg::IsNotifyMsg() const {
  return _data->msgType == ChatContentType::System || _data->msgType == ChatContentType::Command ||
         _data->fromRoleId <= 0;
}

bool PanelNewChat_Msg::IsOwn() const { return _data->fromRoleId == ChatManager::RoleId(); }

int64_t PanelNewChat_Msg::Age() const { return ChatManager::GetNowTimeMilliseconds() - _data->createTime; }

bool PanelNewChat_Msg::HasFailed() const {
  // For the player's own messages `fromCampId` is compared with the send states. Failure is judged
  // by age alone: a message still at Sending or beyond after 60 seconds counts as failed.
  return IsOwn() && _data->fromCampId >= SendState::Sending && Age() >= MINUTE_MS;
}

// What it shows.

void PanelNewChat_Msg::SetData(const ChatMessage& data, PanelChatList& list) {
  // Must be set before the rest, because the choice of layout, the ink and the text all read the
  // message and the list.
  _data = data;
  _list = &list;
  _notify->SetActive(IsNotifyMsg());
  _normal->SetActive(!IsNotifyMsg());
  IsNotifyMsg() ? RefreshNotifyMsg() : RefreshNormalMsg();
  // No age gives this second, so RefreshTime writes the labels even if the message shown before
  // was just as old.
  _shownSecond = std::numeric_limits<int64_t>::min();
  RefreshTime();
}

/// Only the service's own notices bear a name, and only they may have colours.
void PanelNewChat_Msg::RefreshNotifyMsg() {
  _notifyLb->SetText(_data->fromName.IsEmpty() ? Replace(_data->message.Verbatim(), "\n", " ") : _data->message.Get());
}

void PanelNewChat_Msg::RefreshNormalMsg() {
  _bg->SetSkin(IsOwn() ? "bubble.own" : "bubble");
  const std::string& head = _data->fromHead.Stored();
  // The name of the picture comes with the message, so it must have the right prefix and exist as
  // a sprite. Otherwise "role_icon_1" is shown.
  const bool isHead = head.starts_with("role_icon_") && SpriteWidget::Has(head);
  _head->SetTexture(IconBundleManager::Get(IconBundleType::icon_hero, isHead ? head : "role_icon_1"));
  ShowTitle();
  ShowDistance();
  ShowBody();
}

void PanelNewChat_Msg::ShowTitle() {
  _gmFlag->SetActive(_data->fromRoleType == 1);
  _nameLb->SetText(_data->fromName.Verbatim());
  _nameLb->SetColor(Ink());
  _gang->SetActive(!_data->fromGangName.IsEmpty() && _data->roomId <= 0);
  if (_gang->IsActiveSelf()) {
    // The cut comes before Verbatim, so the limit counts the units of the name itself. Line breaks
    // become spaces to keep the label on one line.
    const std::string name = CutUnits(_data->fromGangName.Stored(), 0, ForbidenPhaseManager::LIMIT_LEN);
    _gangLb->SetText(Format("{0}>", Verbatim(Replace(name, "\n", " "))));
    _flag->UpdateView({.gangIcon = _data->fromGangBadge, .flagLevel = _data->fromGangFlagLevel}, false);
  }

  size_t slot = 0;
  // A medal without a config is passed over and leaves no gap: known, unknown, known fills sprites
  // 0 and 1. Medals beyond the number of sprites are dropped.
  for (const auto& [position, id] : _data->fromMedals) {
    const auto* medal = ResourceLoader::ConfigSets().GetConfig<path::TLobbyAchievementMetal>().Get(id);
    if (medal && slot < _medalSprites.size()) _medalSprites[slot++]->SetSprite(medal->icon.Stored());
  }
  // Also hides the sprites that an earlier message in this row had filled.
  for (size_t i = 0; i < _medalSprites.size(); ++i) _medalSprites[i]->GetObject().SetActive(i < slot);
}

void PanelNewChat_Msg::ShowDistance() {
  const auto mine = ShownPlace(ChatManager::GetCapitalPos()), his = ShownPlace(_data->pos);
  // Needs both cities, the player's and the sender's. The arrow then points from the player's city
  // to the sender's.
  _distance->SetActive(mine && his && !IsOwn());
  if (_distance->IsActiveSelf()) _distanceLb->SetText(PointAlong(*_arrow, *his - *mine));
}

void PanelNewChat_Msg::ShowBody() {
  const Color ink = Ink();
  _content->Begin(_list->RowWidth() - _textInset, _list->MaxLines());
  if (_data->msgType == ChatContentType::Position) {
    // The whole message is a place here, not text with symbols in it. If it can't be read, the row
    // gets no content beyond its title.
    const auto place = ChatPlace::Parse(_data->message.Stored());
    if (!place) return Log::Info("A shared place of {} is unreadable", _data->fromRoleId);
    if (!place->ToShowString().empty()) _content->AddText(Localization::Get("CHAT_CONTENT_SHARE_POS"), ink);
    return CreatePositionContent(*place);
  }
  const auto message = ParseSymbol(_data->message.Stored());
  _content->BeginMessage(message);
  for (const ChatSymbol& symbol : message) {
    if (const auto* text = std::get_if<std::string>(&symbol)) _content->AddWritten(*text, ink);
    if (const auto* face = std::get_if<ChatFace>(&symbol)) _content->AddSprite(face->spriteName);
    if (const auto* place = std::get_if<ChatPlace>(&symbol)) CreatePositionContent(*place);
    if (const auto* good = std::get_if<EmbedGood>(&symbol)) {
      // The good is copied into the callback, because the parsed message ends with this method and
      // the tap comes later. Only a medal opens something.
      AddLink(good->ToShowString(),
              {this, [good = *good] {
                 if (good.type == EmbedGoodType::Medal)
                   OpenPopup<PanelMedalDetail>({.panel = "panelMedalDetail"})->SetData(good.id, false, {});
               }});
    }
  }
}

void PanelNewChat_Msg::AddLink(const std::string& text, Callback<> onTap) {
  // Outside the full-screen window the text looks the same but gets an empty callback.
  _content->AddText(text, Ink(), _list->IsFullScreen() ? onTap : Callback<>());
}

void PanelNewChat_Msg::CreatePositionContent(const ChatPlace& place) {
  const std::string text = place.ToShowString();
  if (text.empty()) return;
  _content->AddSprite("chat_share_position");
  AddLink(text, {this, [this, place] { OnPositionClick(place); }});

  const auto capital = ShownPlace(ChatManager::GetCapitalPos());
  // A direction makes sense only from an existing city and within the battle that the place
  // belongs to.
  if (!capital || place.battleId != GameLobbyManager::EnterBattleData.id) return;
  if (const auto arrow = _content->AddSprite("chat_direction", Ink())) {
    // The place is already in the units that players read, the same that ShownPlace gives for the
    // capital, so the two can be subtracted.
    const Vec2 there{static_cast<float>(place.x), static_cast<float>(place.y)};
    _content->AddText(PointAlong(arrow->GetObject(), there - *capital), Ink());
  }
}

void PanelNewChat_Msg::RefreshTime() {
  if (!_data) return;
  const int64_t age = Age();
  // Runs every frame but goes on only when the age reaches another whole second.
  if (std::exchange(_shownSecond, age / SECOND_MS) == age / SECOND_MS) return;
  (IsNotifyMsg() ? _notifyTimeLb : _timeLb)->SetText(AgeText(age));
  // A quick send shows no state at all: nothing at 1 second, "sending" from 2 seconds, "failed"
  // from 60.
  const bool isPending = IsOwn() && _data->fromCampId >= SendState::Sending && age >= 2 * SECOND_MS;
  _stateLb->SetText(isPending ? Localization::Get(HasFailed() ? "CHAT_STATE_FAILED" : "CHAT_STATE_SENDING") : "");
}

// Touches.

void PanelNewChat_Msg::OnPress(bool isDown) {
  const double now = World::Current().GameTime();
  const float y = GetObject().WorldPosition().y;
  if (isDown) {
    _pressTime = now;
    _tempPosY = y;
  } else if (now - _pressTime > LONG_PRESS && std::abs(y - _tempPosY) <= 0.1f * GetObject().WorldScale().y) {
    // Copies the stored form, which ShowBody parses, so links are copied as their markup. A row
    // that has moved since the press, as in scrolling, isn't copied.
    Utility::CopyToClipborad(_data->message.Stored());
    UIManager::ShowErrorMessage(Localization::Get("PanelGiftCode_CopyOK"), true);
  }
}

void PanelNewChat_Msg::OnClick() {
  // Letting go leaves `_pressTime` alone, so this measures the same hold as OnPress, whichever of
  // the two is called first.
  if (World::Current().GameTime() - _pressTime > LONG_PRESS) return;  // it was copied
  // Only notices are searched for a place in their text; in players' messages a place is a link of
  // its own.
  if (const auto place = IsNotifyMsg() ? PlaceInNotice(_data->message.Stored()) : std::nullopt) {
    UIManager::ShowCommonPopUpMenu(GetObject().WorldPosition(), {"BTN_CHAT_VIEW"},
                                   {this, [place](int) { ChatManager::Instance()->FindActorAndSelect(*place); }},
                                   Pivot::Left);
  }
  if (_data->fromRoleId <= 0) return;
  // Has to come before OnMsgClick, which ignores the player's own messages.
  if (HasFailed()) return OfferToResend();
  const Rect name = _nameLb->Box();
  _list->Window()->OnMsgClick(*_data, _nameLb->GetObject().ToWorld({name.x + name.width, 0, 0}));
}

void PanelNewChat_Msg::OnPositionClick(const ChatPlace& place) {
  if (!GameUtils::IsInBattle()) return UIManager::ShowErrorMessage(Localization::Get("CHAT_POS_ERR_NOT_IN_BATTLE"));
  // Coordinates belong to the map of one battle; in another they would point to an unrelated spot.
  if (place.battleId != GameLobbyManager::EnterBattleData.id) {
    return UIManager::ShowErrorMessage(Localization::Get("CHAT_POS_ERR_DIFFERENT_BATTLE"));
  }
  const auto logic = [](int32_t shown) {
    constexpr int32_t FARTHEST = 1'000'000;  // the camera keeps to the map; this only keeps the product a number
    return static_cast<float>(UIManager::UIPosToLogicPos(std::clamp(shown, -FARTHEST, FARTHEST)));
  };
  TerrainCamera::Instance()->LookAtLogicPos({logic(place.x), 0, logic(place.y)});
  _list->Window()->OnClose();
}

void PanelNewChat_Msg::OfferToResend() {
  // Captures the list, the message and the channel instead of the row, which may show another
  // message by the time the player answers.
  const auto resend = [list = _list, message = _data, channel = _list->CurChannelId()] {
    if (list->CurChannelId() == channel) list->RefreshHistory();
    // The new time restarts the age, so the message doesn't count as failed for another minute.
    message->createTime = ChatManager::GetNowTimeMilliseconds();
    ChatManager::Instance()->AddSendData(channel, message, true);
  };
  PanelNewChat::Confirm("GANG_TIPS", "Chat_Resend", {_list.Get(), resend});
}

}  // namespace kx
