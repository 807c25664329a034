/*
 * Lists the portraits that achievement points can earn and marks those within the given total.
 * Init gets the total from its caller, collects the portraits from the config tables in order of
 * points, and gives the page view a function that fills a card by its index. No request is made
 * here.
 */
#include "lobby/achievements/PanelAchievementsPoint.hpp"

#include "base/text.hpp"
#include "config/role.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/lists/UIPageScroll.hpp"
#include "ui/widgets/SetGreyed.hpp"

namespace kx {
namespace {

// A portrait with the points it takes; row is borrowed from the config tables and must not outlive
// them.
struct EarnedHead {
  int32_t points = 0;
  const path::LobbyRoleHead* row = nullptr;
};

/// The cheapest first.
std::vector<EarnedHead> HeadsToEarn() {
  const auto& tables = ResourceLoader::ConfigSets();
  std::vector<EarnedHead> heads;
  for (const auto& group : tables.GetConfig<path::TLobbyAchievementHead>()) {
    if (group.achievementPoints < 1) continue;
    // One group can name several portraits: 50 points with "3|7" gives two entries of 50 each. Ids
    // without a row in the head table are dropped, so row is never null in the result.
    for (const int32_t id : ParseNumbers(group.headIds.Stored(), "|")) {
      if (const auto* row = tables.GetConfig<path::TLobbyRoleHead>().Get(id))
        heads.push_back({group.achievementPoints, row});
    }
  }
  // A stable sort keeps portraits of equal points in the order of the table and of their id list.
  std::ranges::stable_sort(heads, {}, &EarnedHead::points);
  return heads;
}

void FillEarnedHead(const Ref<Object>& card, const EarnedHead& head, bool isReached) {
  const auto picture = card->Find("head");
  picture->Get<TextureWidget>()->SetTexture(IconBundleManager::Get(IconBundleType::icon_hero, head.row->name.Stored()));
  SetGreyed(picture, !isReached);
  card->Find("name")->Get<Label>()->SetText(head.row->description);
  card->Find("points/rv")->Get<Label>()->SetText(std::to_string(head.points));
  card->Find("reached")->SetActive(isReached);
}

}  // namespace

COMPONENT(PanelAchievementsPoint) { Bind<&Self::_pageView, &Self::_totalPointsLabel, &Self::OnClose>(type); }

void PanelAchievementsPoint::Init(int32_t totalPoints) {
  constexpr int PER_PAGE = 4;
  _totalPointsLabel->SetText(std::to_string(totalPoints));
  const auto heads = HeadsToEarn();
  // The closure holds its own copy of the list, so it stays usable after Init has returned. A
  // total equal to the needed points counts as reached.
  const auto fill = [heads, totalPoints](Ref<Object> card, int index) {
    FillEarnedHead(card, heads[index], totalPoints >= heads[index].points);
  };
  _pageView->Init({}, {}, static_cast<int>(heads.size()), PER_PAGE, fill, 0);
}

void PanelAchievementsPoint::OnClose() { ClosePopup(this); }

}  // namespace kx
