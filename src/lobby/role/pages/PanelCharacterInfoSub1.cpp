/*
 * Turns a role's career totals into two lists of named values and three single figures. Both lists
 * are first built as `CareerLine` entries and then written by the same row filler, so a new figure
 * needs just another entry.
 */
#include "lobby/role/pages/PanelCharacterInfoSub1.hpp"

#include <fmt/format.h>

#include "protocol/lobby/role.hpp"
#include "resources/Localization.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {
namespace {

using lobby::protocol::role::DataInfoBean;

// `key` is still to be looked up in the localization, `value` is the finished text.
struct CareerLine {
  std::string key, value;
};

void FillCareerLine(const Ref<Object>& row, const CareerLine& line) {
  row->Find("name")->Get<Label>()->SetText(Localization::Get(line.key));
  row->Find("value")->Get<Label>()->SetText(line.value);
}

// 7 wins in 12 battles give "58.3%". Without a battle the division is avoided, and a win counted
// all the same makes it "100%".
std::string WinRate(const DataInfoBean& bean) {
  if (bean.joinBattleCount == 0) return bean.winCount >= 1 ? "100%" : "0%";
  return fmt::format("{:.1f}%", 100.0 * bean.winCount / bean.joinBattleCount);
}

// 7 kills and 2 deaths give "3.5"; without a death the kills stand alone, as "7".
std::string KillRatio(const DataInfoBean& bean) {
  if (bean.deadCount == 0) return std::to_string(bean.killCount);
  return fmt::format("{:.1f}", double(bean.killCount) / bean.deadCount);
}

}  // namespace

COMPONENT(PanelCharacterInfoSub1) {
  Bind<&Self::_guid, &Self::_item, &Self::_guid2, &Self::_item2, &Self::_win, &Self::_lose, &Self::_score>(type);
}

void PanelCharacterInfoSub1::UpdateInfo(const Any& data) {
  if (!data.Is<DataInfoBean>()) return;
  const auto& bean = data.As<DataInfoBean>();
  const std::vector<CareerLine> figures = {{"ROLE_INFO_GAME_TIME", UtilityTools::TimeParseToHmOrMs(bean.gameTime)},
                                           {"ROLE_INFO_SCORE", std::to_string(bean.score)},
                                           {"ROLE_INFO_KILL", std::to_string(bean.killCount)},
                                           {"ROLE_INFO_CHAMPION", std::to_string(bean.privateBattleChampionCnt)},
                                           {"ROLE_INFO_WIN", std::to_string(bean.winCount)},
                                           {"ROLE_INFO_JOIN_TIME", std::to_string(bean.joinBattleCount)}};
  FillRows(_guid, _item, figures, FillCareerLine);

  std::vector<CareerLine> ratings;
  // The order here is the order on the page, with 6 at the top. A grade missing from the map still
  // gets its row, with 0.
  for (const int32_t grade : {6, 1, 2, 3, 4, 5}) {
    const int32_t* count = bean.assessMap.Find(grade);
    ratings.push_back({Format("PassLevel_{0}", grade), Format(Localization::Get("Count"), count ? *count : 0)});
  }
  FillRows(_guid2, _item2, ratings, FillCareerLine);

  _win->SetText(WinRate(bean));
  // Despite its name, this label takes kills per death, not defeats.
  _lose->SetText(KillRatio(bean));
  // The average score of a battle; the test keeps a role without battles from dividing by zero.
  _score->SetText(std::to_string(bean.joinBattleCount >= 1 ? bean.totalSccre / bean.joinBattleCount : 0));
}

}  // namespace kx
