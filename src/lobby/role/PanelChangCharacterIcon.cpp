/*
 * Lets the player choose a portrait from two pages, own heads and officers' heads, and saves it.
 * Start asks the lobby for the lists, and OnHeads builds both pages and opens the one with the
 * current head. Init has to run before that reply, as its points decide the locks and its icon the
 * first page. From then on the tabs fill the HeadRow, whose changes update name and number, and
 * OnSave works on the head in the middle.
 */
#include "lobby/role/PanelChangCharacterIcon.hpp"

#include <algorithm>

#include "analytics/Monitor.hpp"
#include "base/text.hpp"
#include "config/officer.hpp"
#include "config/role.hpp"
#include "config/store.hpp"
#include "lobby/role/RoleNaming.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace lobby::protocol::role;

namespace {

constexpr const char* LARGE = "_b";  ///< ends the ids of officers' heads that are in use

// The test counts as 1 or 0, so "hero_b" loses two characters and "hero" none. The 2 is the length
// of LARGE and must change with it.
std::string WithoutSize(const std::string& head) { return head.substr(0, head.size() - 2 * head.ends_with(LARGE)); }

/// Whose portrait it is.
std::string NameOf(const std::string& head) {
  // The table of role heads comes first, then the officers' icons. A head found in neither has an
  // empty name.
  const ConfigSets& tables = ResourceLoader::ConfigSets();
  for (const auto& row : tables.GetConfig<path::TLobbyRoleHead>()) {
    if (row.name.Stored() == head) return row.description.Get();
  }
  for (const auto& [id, officer] : tables.GetConfig<path::TOfficer>().officerMap) {
    if (officer.icon.Stored() == head) return officer.name.Get();
  }
  return {};
}

}  // namespace

COMPONENT(PanelChangCharacterIcon) {
  Bind<&Self::_tabs, &Self::_content, &Self::_lbName, &Self::_lbNum, &Self::_lbAchievement, &Self::_tip, &Self::_lbTip,
       &Self::_btSave, &Self::OnSave, &Self::OnClose>(type);
}

void PanelChangCharacterIcon::Init(const std::string& selectIcon, int32_t achievePoint,
                                   Callback<const std::string&> callback) {
  // A saved officer's head carries the ending that OnSave adds; without it OnHeads can find the
  // head among the listed ids.
  _selectIcon = WithoutSize(selectIcon);
  _achievement = achievePoint;
  _callback = std::move(callback);
  _lbAchievement->SetText(std::to_string(achievePoint));
}

void PanelChangCharacterIcon::Start() {
  Request<LobbyRoleOfficerHeadListReq, LobbyRoleOfficerHeadListRep>(this, {}, {.isRepeated = true})
      .Then(&Self::OnHeads);
}

void PanelChangCharacterIcon::OnHeads(const LobbyRoleOfficerHeadListRep::Data& reply) {
  // The order must match the values of Own and Officers, which serve as indexes.
  _heads = {OwnHeads(reply), OfficerHeads(reply)};
  Tab first = Own;
  // A head present on both pages opens the officers' one, as the later match wins. If neither has
  // it, the own page opens.
  for (const Tab tab : {Own, Officers}) {
    const auto present = std::ranges::find(_heads[tab], _selectIcon, &HeadRow::Head::id);
    if (present == _heads[tab].end()) continue;
    _chosen[tab] = static_cast<size_t>(present - _heads[tab].begin());
    first = tab;
  }
  // Added only now, because both listeners read the pages filled above.
  _content->onChange.Add(this, &Self::OnFinished);
  _tabs->onSelect.Add(this, &Self::OnToggleCatalog);
  // Selecting a tab that is selected already may raise no event, so its page is filled directly.
  if (_tabs->Selected() == first) return OnToggleCatalog(first);
  _tabs->Select(first);
}

/// What the VIP level gives, what achievements unlock, and what the lobby has given besides; the free ones first.
PanelChangCharacterIcon::Heads PanelChangCharacterIcon::OwnHeads(const LobbyRoleOfficerHeadListRep::Data& reply) const {
  const ConfigSets& tables = ResourceLoader::ConfigSets();
  Heads heads;
  const auto add = [&](const std::string& number, int32_t points) {
    // With 300 points a head that needs 500 is locked; at exactly 500 it is open.
    heads.push_back({"role_icon_" + number, points, _achievement < points});
  };
  for (const auto& vip : tables.GetConfig<path::TVipLevel>()) {
    // Heads of all levels up to the role's own are offered, not just those of the current one.
    if (vip.level > GameLobbyManager::RoleData.vipLevel) continue;
    for (const std::string& number : SplitFilled(vip.headicons.Stored(), "|")) add(number, 0);
  }
  for (const auto& row : tables.GetConfig<path::TLobbyAchievementHead>()) {
    for (const std::string& number : SplitFilled(row.headIds.Stored(), "|")) {
      // A number given by the VIP level stays free even if an achievement lists it too, and among
      // achievement rows the first one sets the points.
      if (std::ranges::find(heads, "role_icon_" + number, &HeadRow::Head::id) == heads.end()) {
        add(number, row.achievementPoints);
      }
    }
  }
  for (const Text& head : reply.extraRoleHeadList) heads.push_back({head.Stored()});
  // Heads with equal points keep the order in which they were added. It has to be done here,
  // before OnHeads takes an index from the list.
  std::ranges::stable_sort(heads, {}, &HeadRow::Head::points);
  return heads;
}

PanelChangCharacterIcon::Heads PanelChangCharacterIcon::OfficerHeads(const LobbyRoleOfficerHeadListRep::Data& reply) {
  Heads heads;
  for (const Text& head : reply.allHeadList) {
    // Each officer's head is shown, and those not in headList are locked. Their points stay 0, so
    // no number appears on them.
    heads.push_back({.id = head.Stored(), .isLocked = std::ranges::find(reply.headList, head) == reply.headList.end()});
  }
  return heads;
}

void PanelChangCharacterIcon::OnToggleCatalog(int tab) {
  const bool isEmpty = _heads[tab].empty();
  _tip->SetKey(tab == Own ? "SELECT_USER_ICON_TIP" : "SELECT_USER_ICON_TIP2");
  _lbAchievement->GetObject().Parent()->SetActive(tab == Own);
  _lbTip->SetActive(isEmpty);
  _content->GetObject().SetActive(!isEmpty);
  _btSave->SetEnabled(!isEmpty);
  _btSave->GetObject().Below<Label>()->SetKey(isEmpty ? "OFFICER_RECURIT" : "SELECT_USER_ICON_SAVE_BTN");
  _content->Show(_heads[tab], _chosen[tab]);
  // An empty row raises no onChange, so name and number are cleared by this call.
  OnFinished();
}

/// Another head stands in the middle. Who leaves a page finds only the latest choice of an own head again.
void PanelChangCharacterIcon::OnFinished() {
  const int tab = _tabs->Selected();
  const auto chosen = _content->Chosen();
  // Coming back to the remembered head changes nothing. Otherwise both pages are reset: moving to
  // own head 4 leaves 4 and 0, moving to officer 2 leaves 0 and 0.
  if (chosen && *chosen != _chosen[tab]) {
    _chosen = {};
    if (tab == Own) _chosen[Own] = *chosen;
  }
  _lbName->SetText(chosen ? NameOf(_heads[tab][*chosen].id) : "");
  // Counted from 1 for the player: index 2 of 12 heads reads "3 / 12".
  _lbNum->SetText(chosen ? fmt::format("{} / {}", *chosen + 1, _heads[tab].size()) : "");
}

void PanelChangCharacterIcon::OnSave() {
  const auto chosen = _content->Chosen();
  if (!chosen) return UIManager::ShowErrorMessage(Localization::Get("SELECT_USER_ICON_ERROR"));
  const HeadRow::Head& head = _content->Heads()[*chosen];
  // A locked head can stand in the middle, so the lock is checked again here.
  if (head.isLocked) return UIManager::ShowErrorMessage(Localization::Get("CharacterHeadPanel_MSG"));
  // Cutting before adding gives an officer's head the ending exactly once, whether the list had it
  // or not. Own heads are saved as they are.
  const std::string id = _tabs->Selected() == Officers ? WithoutSize(head.id) + LARGE : head.id;
  RoleNaming::Instance()->SaveHead(id);
  Monitor::ChangeHeadIcon(id);
  // The caller receives the id in the form that was saved, ending included.
  _callback(id);
  OnClose();
}

void PanelChangCharacterIcon::OnClose() { ClosePopup(this); }

}  // namespace kx
