#pragma once

#include "engine/ui.hpp"
#include "events/PanelEvents.hpp"

namespace kx {

using lobby::protocol::battle::VersionNotice;

/// Shows one announcement, and collects the goods that come with it. The piece `Announcement` has all of it.
class PanelEventsAnnouncement : public Component {
  COMPONENT_CLASS(PanelEventsAnnouncement);

 public:
  // A title may end in "|" and the number of a badge.
  static std::string GetTitle(const VersionNotice& notice);
  static PanelEvents::TabSuperscript GetSuperscript(const VersionNotice& notice);

  struct Content {
    std::string text;
    std::string link = {};
  };
  /// A text may hold one link: <text="caption" href="address">. In any other form it is left as it is.
  static Content ParseMailContent(const std::string& rawContent);

  void Init(const VersionNotice& notice);

  Event<int64_t> OnCollected;  ///< brings the announcement's id

 private:
  void Wake() override;
  void OnLobbyVersionNoticeRes(const PanelEvents::Notices& notices);
  void OnClickLink();
  void OnClickGetRewardButton();
  void TakeGoods();
  void ShowCollected();

  Ref<Label> _ContentTitle, _Contenttext;
  Ref<ScrollArea> _scroll;
  Ref<Object> _objRewardsRoot, _RewardGrid, _RewardItemObj, _GetRewardButtonObj;
  Ref<Panel> _rewardArea;  ///< flies away when the goods are collected
  VersionNotice _notice;
  std::string _linkUrl;
};

}  // namespace kx
