/*
 * Fills the help window with the localized texts for one kind of question. The type is turned into
 * a topic, a title with one or more sections, by joining key endings to a common prefix. `Init`
 * then sets the title and makes one row for each section. A new type needs an entry in
 * `FindHelpTopic`, or the window keeps its contents.
 */
#include "battlefield/situation/panelSituation_info.hpp"

#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

struct HelpSection {
  std::string heading, text;
};

struct HelpTopic {
  std::string title;
  std::vector<HelpSection> sections;
};

std::string Help(const std::string& key) { return Localization::Get("panelSituation_info_" + key); }

HelpTopic OneRule(const std::string& ending) {
  const std::string title = Help("titleRule" + ending);
  // Title and only heading are the same text, so `Init` hides the heading. Ending "4" reads the
  // keys `titleRule4` and `contextNormalRule4` behind the prefix.
  return {title, {{title, Help("contextNormalRule" + ending)}}};
}

HelpTopic BattleRules(const std::string& title, const std::string& ending) {
  // The title has its own key, as it may differ from the first heading: an empty ending with
  // `cainimageren` still gives the first section the heading `titleRule`.
  HelpTopic topic{Help(title), OneRule(ending).sections};
  for (const std::string part : {"BattleEndResult", "BattleSurrenderResult", "BattleEnd"}) {
    topic.sections.push_back({Help("title" + part + ending), Help("context" + part + ending)});
  }
  return topic;
}

HelpTopic FastBattleRules() {
  HelpTopic topic{Help("titleRule10"),
                  {{Help("titleRuleGoal10"), Help("contextRuleGoalA10") + Help("contextRuleGoalB10")}}};
  for (const std::string part : {"RuleScore10", "BattleEndResult10", "BattleSurrenderResult10", "BattleEnd10"}) {
    topic.sections.push_back({Help("title" + part), Help("context" + part)});
  }
  return topic;
}

std::optional<HelpTopic> FindHelpTopic(SituationInfoType type) {
  using enum SituationInfoType;
  constexpr std::pair<SituationInfoType, const char*> RULES[] = {
      {Vote, "3"},           {NewbieReward, "2"},        {CommonRank, "4"},
      {CommonMyReward, "5"}, {VoteGang, "3ForGang"},     {CommonRankGang, "4ForGang"},
      {FastLeftTime, "6"},   {FastReward, "7"},          {Rebirth, "8"},
      {RebirthReward, "9"},  {LeftTime, "3ForNewPlayer"}};
  // Types with a single rule are settled by the table; those with several sections follow below.
  for (const auto& [topic, ending] : RULES) {
    if (topic == type) return OneRule(ending);
  }
  if (type == CommonBattle) return BattleRules("cainimageren", "");
  if (type == NewbieBattle) return BattleRules("cainimageren", "ForNewPlayer");
  if (type == CommonBattleGang) return BattleRules("titleRuleForGang", "ForGang");
  if (type == FastTarget) return FastBattleRules();
  return {};
}

}  // namespace

COMPONENT(panelSituation_info) { Bind<&Self::_title, &Self::_table, &Self::_section, &Self::OnClose>(type); }

void panelSituation_info::Init(SituationInfoType type) {
  const auto topic = FindHelpTopic(type);
  if (!topic) return;
  _title->SetText(topic->title);
  FillRows(_table, _section, topic->sections, [&](const Ref<Object>& row, const HelpSection& section) {
    // A heading that would only repeat the window's title is hidden. The comparison is between
    // localized texts, not keys.
    row->Find("Heading")->SetActive(section.heading != topic->title);
    row->Find("Heading")->Get<Label>()->SetText(section.heading);
    row->Find("Text")->Get<Label>()->SetText(section.text);
  });
}

void panelSituation_info::OnClose() { ClosePopup(this); }

}  // namespace kx
