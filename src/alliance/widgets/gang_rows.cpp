/*
 * Fills the rows that show alliances and their members or applicants, and builds the short texts
 * that go with them. A list hands over a `Facts`, and `Show` writes its texts anew and switches
 * optional parts on or off, so nothing in it depends on what the row held before. `PresenceText`
 * turns to `OfflineText` when the moment of leaving is known.
 */
#include "alliance/widgets/gang_rows.hpp"

#include "alliance/UIGangFlag.hpp"
#include "alliance/widgets/JoinRule.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "config/role.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/time/UtilityTools.hpp"
#include "ui/widgets/PanelPart_Rank.hpp"

namespace kx {

COMPONENT(GangRow) {
  Bind<&Self::_place, &Self::_badge, &Self::_name, &Self::_leader, &Self::_members, &Self::_state, &Self::_threshold>(
      type);
}

void GangRow::Show(const Facts& gang) {
  _place->Show(gang.place);
  _badge->UpdateView(gang.flag, false);
  _name->SetText(gang.name.Verbatim());
  _leader->SetText(gang.leader.Verbatim());
  _members->SetText(fmt::format("{}/{}", gang.members, gang.mostMembers));
  // Emptied first, because a negative `leastHonour` skips the next call and the label would keep
  // its old text; 0 still counts as a threshold.
  _threshold->SetText("");
  if (gang.leastHonour >= 0) ShowHonourLevel({}, _threshold, gang.leastHonour);
  // For an alliance that needs no approval and has no application, the text below is still set but
  // stays hidden.
  _state->GetObject().SetActive(gang.hasApplied || gang.rule == JoinRule::BY_APPROVAL);
  _state->SetText(Localization::Get(gang.hasApplied ? "GANG_APPLICATION_ALREADY" : "GANG_NO_APPLICATION_STATE1"));
  _state->SetColor(gang.hasApplied ? UIManager::ColorGreen() : UIManager::ColorYellow());
}

COMPONENT(CommanderRow) {
  Bind<&Self::_place, &Self::_head, &Self::_name, &Self::_note, &Self::_rank, &Self::_honour, &Self::_rankIcon,
       &Self::_honourIcon, &Self::_highlight, &Self::_portrait>(type);
}

void CommanderRow::Show(const Facts& commander) {
  _place->Show(commander.place);
  _portrait->SetActive(!commander.head.IsEmpty());
  if (!commander.head.IsEmpty())
    _head->SetTexture(IconBundleManager::Get(IconBundleType::icon_hero, commander.head.Stored()));
  _name->SetText(commander.name.Verbatim());
  _note->SetText(commander.note);
  _highlight->SetActive(commander.isOwn);
  ShowHonourLevel(_honourIcon, _honour, commander.honour);

  // Levels above the table's count as its highest.
  const auto& levels = ResourceLoader::ConfigSets().GetConfig<path::TLobbyRoleLevel>();
  const auto* highest = std::ranges::max_element(levels, {}, &path::LobbyRoleLevel::level);
  // With 30 as the table's highest level, a commander of level 35 is shown as 30. An empty table
  // has no `highest` to read, hence the check; like a level without an entry, it leads to the
  // error and the blanks below.
  const auto* level = highest == levels.end() ? nullptr : levels.Get(std::min(commander.level, highest->level));
  if (!level) Log::Error("Error Level data");
  _rankIcon->SetSprite(level ? level->icon.Stored() : "");
  _rank->SetText(level ? level->name.Get() : "");
}

void ShowAsApplied(const Ref<Object>& button) {
  button->Get<Button>()->SetEnabled(false);
  button->Below<Label>(true)->SetText(Localization::Get("GANG_APPLICATION_ALREADY"));
}

std::string MemberCountText(int32_t members, int32_t limit) {
  // 20 of 20 gives "20/20" with the localized mark directly behind it.
  return fmt::format("{}/{}{}", members, limit, members == limit ? Localization::Get("FULL") : "");
}

std::string OfflineText(int64_t since) {
  // Milliseconds become whole seconds, so 10,800,000 gives 10800. Anything under a minute, even a
  // moment ahead of the server's clock, becomes 60.
  const int64_t seconds = std::max<int64_t>((GameLobbyManager::ServerTime() - since) / 1000, 60);
  return Format(Localization::Get("GANG_OFFLINE"), UtilityTools::TimeParseToDayOrHourOrMinute(seconds));
}

std::string PresenceText(bool isOnline, const int64_t* offlineSince) {
  if (isOnline) return Localization::Get("Friends_Online");
  return offlineSince ? OfflineText(*offlineSince) : Localization::Get("Friends_Offline");
}

}  // namespace kx
