/*
 * Fills a row or the banner from one push: its kind decides on the icon and the buttons, and the
 * copy kept in _data lets a button's handler find the message again.
 */
#include "pushes/PanelPushMessages_Msg.hpp"

#include "app/GameUtils.hpp"
#include "pushes/push_actions.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

COMPONENT(PanelPushMessages_Msg) {
  Bind<&Self::_icon, &Self::_titleLabel, &Self::_timeLabel, &Self::_contentLabel>(type);
  BindOptional<&Self::_lookBtn, &Self::_refuseBtn, &Self::_acceptBtn, &Self::_newFlag>(type);
}

void PanelPushMessages_Msg::SetData(const LobbyPushInfo& data) {
  _data = data;
  _icon->SetSprite(GetMsgSpriteName(KindOf(data)));
  _titleLabel->SetText(GetPushTitle(data));
  _contentLabel->SetText(data.content);
  _timeLabel->SetText(FormatDate(UtilityTools::UtcToServerTime(data.time), "yyyy-MM-dd HH:mm"));
  // Each optional part is set either way, so a row used before doesn't keep the buttons of its
  // last push.
  GameUtils::SetActive(_newFlag, data.isNew);
  GameUtils::SetActive(_lookBtn, CanLookAt(KindOf(data)));
  GameUtils::SetActive(_refuseBtn, IsQuestion(KindOf(data)));
  GameUtils::SetActive(_acceptBtn, IsQuestion(KindOf(data)));
}

}  // namespace kx
