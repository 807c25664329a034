/*
 * Fills the heading from the battle's data, in three parts: the battle's name, id and length, the
 * look of the outcome, and the champion alliance. LookOfResult turns the outcome into keys for
 * text, picture and colour, and ShowResult resolves them. Every call sets all the labels again, so
 * nothing is left over from earlier data.
 */
#include "battlefield/result/ResultHeading.hpp"

#include "alliance/UIGangFlag.hpp"
#include "app/Utility.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "config/battlefield.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {
namespace {

struct ResultLook {
  const char* heading;
  IconBundleType bundle;
  const char* picture;
  const char* color;
};

ResultLook LookOfResult(BattleResult result, bool isNewbie) {
  using enum IconBundleType;
  switch (result) {
    case BattleResult::Champion:
      return {"BATTLE_FIELD_RESULT_CHAMPION1", icon_battle_result_win, "battle_result_win", "brass-light"};
    case BattleResult::Win:
      // A win has the winning picture only on a newbie battlefield; elsewhere that bundle is kept
      // for the champion, and a plain win takes the picture for a draw.
      if (isNewbie) return {"BATTLE_FIELD_RESULT_WIN", icon_battle_result_win, "battle_result_newbie_win", "good"};
      return {"BATTLE_FIELD_RESULT_WIN", icon_battle_result_draw, "battle_result_draw", "good"};
    case BattleResult::Lose:
      if (isNewbie) {
        return {"BATTLE_RESULT_NEWBIE_UNFINISH", icon_battle_result_lose, "battle_result_newbie_lose", "text"};
      }
      return {"BATTLE_FIELD_RESULT_LOSE", icon_battle_result_lose, "battle_result_lose", "text"};
  }
  // Reached for any result other than the three above.
  return {"BATTLE_FIELD_RESULT_OVER", icon_battle_result_draw, "battle_result_draw", "brass-pale"};
}

}  // namespace

COMPONENT(ResultHeading) {
  Bind<&Self::_topIcon, &Self::_resultLabel, &Self::_battleIdLabel, &Self::_timeLabel, &Self::_championGangNameLabel,
       &Self::_championGangScoreLabel, &Self::_championGangFlag, &Self::_commonObj, &Self::_newbiedesc,
       &Self::_newbiedesc1>(type);
}

void ResultHeading::SetData(const BattleResultData& data) {
  constexpr int32_t SHORTEST = 10;  // seconds
  const bool isNewbie = GameLobbyManager::IsNewbieBattlefield(data._battlefieldId);
  _commonObj->SetActive(!isNewbie);
  // On a newbie battlefield exactly one of the two descriptions is shown, elsewhere neither.
  _newbiedesc->SetActive(isNewbie && data._result == BattleResult::Win);
  _newbiedesc1->SetActive(isNewbie && data._result != BattleResult::Win);
  // A battle of 4 seconds is shown as 10, one of 75 as 75.
  _timeLabel->SetText(
      GameLobbyManager::IsTeachBattle ? "--" : Utility::SecondsToTimeLeftString(std::max(SHORTEST, data._duration)));
  // _battle may be null; then the id stands alone, without a name or the space after it.
  _battleIdLabel->SetText(Format("{0}[ffffff]{1}", data._battle ? data._battle->name.Get() + " " : "", data._id));
  ShowResult(data._result, isNewbie);
  ShowChampion(data.otherVPointDetail);
}

void ResultHeading::ShowResult(BattleResult result, bool isNewbie) {
  const ResultLook look = LookOfResult(result, isNewbie);
  _topIcon->SetTexture(IconBundleManager::Get(look.bundle, look.picture));
  _resultLabel->SetKey(look.heading);
  _resultLabel->SetColor(Style::GetColor(look.color));
}

void ResultHeading::ShowChampion(const BattleResultData::ClientVPointDetail& champion) {
  _championGangNameLabel->SetText(champion.IsValid() ? champion.name : "--");
  _championGangScoreLabel->SetText(champion.IsValid() ? std::to_string(champion.score) : "--");
  _championGangFlag->GetObject().SetActive(champion.IsValid());
  // Without a valid champion the flag is hidden and not updated.
  if (champion.IsValid()) _championGangFlag->UpdateView(champion.flag, false);
}

}  // namespace kx
