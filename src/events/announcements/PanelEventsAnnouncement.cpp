/*
 * Shows an announcement with its link and goods, and collects the goods. Init takes a copy of the
 * announcement and undoes what an earlier collection did to the reward area. A successful claim
 * leads straight to TakeGoods; a failed one asks for the announcements again, and
 * OnLobbyVersionNoticeRes finds out from the reply whether the goods are gone after all. TakeGoods
 * empties the kept copy, so a later reply isn't taken for another collection.
 */
#include "events/announcements/PanelEventsAnnouncement.hpp"

#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/text.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "engine/device/device.hpp"
#include "engine/motion/motions.hpp"
#include "store/boxes/PanelPart_Reward.hpp"
#include "store/wallet.hpp"
#include "ui/Request.hpp"

namespace kx {

using lobby::protocol::battle::LobbyCollectVersionNoticeReq;
using lobby::protocol::battle::LobbyCollectVersionNoticeRes;

COMPONENT(PanelEventsAnnouncement) {
  Bind<&Self::_ContentTitle, &Self::_Contenttext, &Self::_scroll, &Self::_objRewardsRoot, &Self::_RewardGrid,
       &Self::_RewardItemObj, &Self::_GetRewardButtonObj, &Self::_rewardArea, &Self::OnClickLink,
       &Self::OnClickGetRewardButton>(type);
}

std::string PanelEventsAnnouncement::GetTitle(const VersionNotice& notice) {
  const std::string title = notice.title;
  // Without a bar, find gives npos and substr returns the whole title; "Sale|2" becomes "Sale".
  return title.substr(0, title.find('|'));
}

PanelEvents::TabSuperscript PanelEventsAnnouncement::GetSuperscript(const VersionNotice& notice) {
  using Superscript = PanelEvents::TabSuperscript;
  const auto pieces = Split(notice.title.Get(), "|");
  // "Sale|2" gives badge 2. A missing or unreadable number becomes 0, and the range check below
  // turns that, like any number from Count upwards or below None, into None.
  const auto badge = static_cast<Superscript>(pieces.size() > 1 ? ParseOr<int32_t>(pieces[1], 0) : 0);
  return badge > Superscript::None && badge < Superscript::Count ? badge : Superscript::None;
}

PanelEventsAnnouncement::Content PanelEventsAnnouncement::ParseMailContent(const std::string& rawContent) {
  constexpr std::string_view OPENING = "<text=\"", CLOSING = "\">";
  // If the opening is missing, begin is npos and the second search finds nothing either, so the
  // one test of end covers both.
  const size_t begin = rawContent.find(OPENING), end = rawContent.find(CLOSING, begin);
  if (end == std::string::npos) return {rawContent};
  // The slice stops before the closing quote, so a well-formed link splits into exactly four
  // pieces: the opening, the caption at 1, the href part and the address at 3. A quote inside the
  // caption or a further attribute changes the count, and the raw text is shown.
  const auto pieces = Split(rawContent.substr(begin, end - begin), "\"");
  if (pieces.size() != 4) return {rawContent};
  return {rawContent.substr(0, begin) + "[0000ff]" + pieces[1] + "[-]" + rawContent.substr(end + CLOSING.size()),
          pieces[3]};
}

void PanelEventsAnnouncement::Wake() {
  SocketWorker::AddProtListener<lobby::protocol::battle::LobbyVersionNoticeRes>(this, &Self::OnLobbyVersionNoticeRes);
}

void PanelEventsAnnouncement::Init(const VersionNotice& notice) {
  _notice = notice;
  const Content content = ParseMailContent(notice.content);
  _linkUrl = content.link;
  _ContentTitle->SetText(GetTitle(notice));
  _Contenttext->SetText(content.text);
  _scroll->ResetPosition();

  // Motions of an earlier collection may still be running and would go on moving and fading the
  // area, so they are stopped before its alpha and position are restored.
  StopMotions(_RewardGrid);
  _rewardArea->alpha = 1;
  _rewardArea->GetObject().SetPosition({});
  std::vector<ShowInfo> rewards;
  for (const auto& [goods, count] : notice.appendix) rewards.push_back({goods, count});
  _objRewardsRoot->SetActive(!rewards.empty());
  PanelPart_Reward::Fill(_RewardGrid, _RewardItemObj, rewards);
  _RewardGrid->Above<ScrollArea>(true)->ResetPosition();
  // ShowCollected disables the button, and the same page is used for the next announcement.
  GameUtils::SetButtonState(_GetRewardButtonObj, true);
}

void PanelEventsAnnouncement::OnClickLink() {
  if (!_linkUrl.empty()) World::Current().Service<Device>().OpenUrl(_linkUrl);
}

void PanelEventsAnnouncement::OnClickGetRewardButton() {
  Request<LobbyCollectVersionNoticeReq, LobbyCollectVersionNoticeRes>(this,
                                                                      {.id = _notice.id, .sceneId = _notice.sceneId})
      .Then([this](const LobbyCollectVersionNoticeRes::Data&) { TakeGoods(); })
      .Else([](int32_t) { PanelEvents::SendLobbyVersionNoticeReq(false); });
}

/// Goods that have gone from an announcement were collected, though the answer was lost.
void PanelEventsAnnouncement::OnLobbyVersionNoticeRes(const PanelEvents::Notices& notices) {
  const VersionNotice* notice = notices.versionNotices.Find(_notice.id);
  // The kept copy must still hold goods, so an announcement that never had them, or whose goods
  // were already taken, sets nothing off. One that is absent from the reply proves nothing and is
  // passed over.
  if (notice && notice->appendix.IsEmpty() && !_notice.appendix.IsEmpty()) TakeGoods();
}

void PanelEventsAnnouncement::TakeGoods() {
  GameUtils::SynPlayerGem(true);  // of gold, only the lobby knows
  // The horns are read from the appendix, so this has to happen before it is emptied.
  if (const int32_t* horns = _notice.appendix.Find(Good::HORN)) GainHorns(*horns);
  _notice.appendix = {};
  ShowCollected();
  OnCollected(_notice.id);
}

void PanelEventsAnnouncement::ShowCollected() {
  constexpr float ANIMATER_HEIGHT_COLLET = 100;
  GameUtils::SetButtonState(_GetRewardButtonObj, false);
  const auto area = _rewardArea;
  // Both motions belong to _RewardGrid, where Init stops them, though they change _rewardArea. The
  // fade takes 0.8 seconds and the rise 1, so the goods are invisible before they come to rest.
  Glide(_RewardGrid, 0.0f, ANIMATER_HEIGHT_COLLET,
        [area](float y) {
          area->GetObject().SetPosition({0, y, 0});
        },
        {.seconds = 1});
  Glide(_RewardGrid, 1.0f, 0.0f, [area](float alpha) { area->alpha = alpha; }, {.seconds = 0.8f});
}

}  // namespace kx
