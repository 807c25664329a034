/*
 * Writes one commander or alliance into a line of a rank list. Both forms of Show set their own
 * pictures and marks, then pass two names and four figures to ShowTexts. The player's own line is
 * filled again with each new list and may change to ShowNobody and back, so what one call hides
 * another must show again.
 */
#include "battlefield/news/WarNewsRankLine.hpp"

#include "alliance/UIGangFlag.hpp"
#include "base/format.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "lobby/role/army_title.hpp"
#include "resources/Localization.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/widgets/PanelPart_Rank.hpp"

namespace kx {
namespace {

// The order of the figures is that of the columns. The default case serves the commander list.
std::array<std::string, 4> FiguresOf(const WarNewsRankLine::Member& member, PanelWarNews::TabName list) {
  const auto spell = [](auto... figures) { return std::array{std::to_string(figures)...}; };
  switch (list) {
    case PanelWarNews::PanelWarNews_Rank_City:
      return spell(member.villageNum, member.resNum, member.militaryNum, member.cityNum);
    case PanelWarNews::PanelWarNews_Rank_Fight:
      return spell(member.battleLevel, member.build, member.dead, member.kill);
    default:
      return spell(member.battleLevel, member.fightScore, member.battleScore, member.totalScore);
  }
}

std::string CountOfLimit(int32_t count, int32_t limit) {
  // 29 of 30 reads "29/30", and 30 of 30 has the localized FULL added.
  return Format("{0}/{1}", count, limit) + (count == limit ? Localization::Get("FULL") : "");
}

}  // namespace

COMPONENT(WarNewsRankLine) {
  Bind<&Self::_place, &Self::_head, &Self::_badge, &Self::_highlight, &Self::_position, &Self::_state, &Self::_name,
       &Self::_army, &Self::_second, &Self::_figures>(type);
}

void WarNewsRankLine::Show(const Member& member, PanelWarNews::TabName list, bool gameover) {
  constexpr int32_t LEADER = 1;
  _highlight->SetActive(member.roleId == PlayerManager::Instance()->MainPlayer()._id);
  _place->Show(member.rank, gameover ? PanelPart_Rank::Unknown : member.rankChange);
  _head->GetObject().SetActive(true);
  _head->SetTexture(IconBundleManager::Get(IconBundleType::icon_hero, member.roleIcon.Stored()));
  _position->SetActive(member.position == LEADER);
  // Having quit outranks having no city. The empty name clears an icon from an earlier call.
  _state->SetSprite(member.isQuit ? "icon_surrend" : member.cityNum == 0 ? "icon_no_city" : "");
  _army->SetText(ArmyTitle(member.tNumber, member.armyType, member.armyGrade));
  ShowTexts(member.name.Verbatim(), member.gangName.Verbatim(), FiguresOf(member, list), member.isQuit);
}

void WarNewsRankLine::Show(const Gang& gang, bool gameover) {
  _highlight->SetActive(gang.gangId == PlayerManager::Instance()->MainPlayer()._ganId);
  _place->Show(gang.rank, gameover ? PanelPart_Rank::Unknown : gang.rankChange);
  _badge->GetObject().SetActive(true);
  _badge->UpdateView(gang.gangFlagBean, false);
  // An alliance with nobody left in the battle is marked and greyed like a commander who has quit.
  _state->SetSprite(gang.battleNum == 0 ? "icon_surrend" : "");
  _army->GetObject().SetActive(false);
  ShowTexts(gang.name.Verbatim(), gang.leader.Verbatim(),
            {CountOfLimit(gang.lobbyMemberNum, gang.lobbyMemberTop), CountOfLimit(gang.battleNum, gang.battleMax),
             std::to_string(gang.cityNum), std::to_string(gang.score)},
            gang.battleNum == 0);
}

void WarNewsRankLine::ShowNobody() {
  _place->Show(0, PanelPart_Rank::Unknown);
  // Head and badge are both hidden, because the own line can stand for a commander or an alliance.
  _head->GetObject().SetActive(false);
  _badge->GetObject().SetActive(false);
  _highlight->SetActive(false);
  _state->SetSprite("");
  _army->SetText("");
  ShowTexts("--", "--", {"--", "--", "--", "--"}, false);
}

void WarNewsRankLine::ShowTexts(const std::string& name, const std::string& second,
                                const std::array<std::string, 4>& figures, bool isGrey) {
  // The colour is a markup prefix on each text, so a later call without it returns to the label's
  // own colour.
  const std::string color = isGrey ? "[CCCCCC]" : "";
  _name->SetText(color + name);
  _second->SetText(color + second);
  // at() throws if the line has fewer than four figure labels.
  for (size_t i = 0; i < figures.size(); ++i) _figures.at(i)->SetText(color + figures[i]);
}

}  // namespace kx
