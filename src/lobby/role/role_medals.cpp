// The medals and titles of the role's window.

#include <set>

#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "config/production.hpp"
#include "config/role.hpp"
#include "lobby/PanelGameLobby.hpp"
#include "lobby/role/PanelCharacterInfo.hpp"
#include "lobby/role/PanelMedalDetail.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {
namespace {

// The whole in the title: two worn medals read "2/4".
constexpr int MEDAL_PLACES = 4;

constexpr Color OWNED_MEDAL{1, 1, 1, 1}, OTHER_MEDAL{112 / 255.f, 112 / 255.f, 112 / 255.f, 1},
    LOCKED_TITLE{1, 243 / 255.f, 210 / 255.f, 1};

const path::LobbyAchievementMetal* MedalRow(int32_t id) {
  return ResourceLoader::ConfigSets().GetConfig<path::TLobbyAchievementMetal>().Get(id);
}

// Searches the medal table from the other side, by the title that a medal brings. The first match
// wins, and null means that no medal brings it. The pointer leads into the table and isn't the
// caller's to free.
const path::LobbyAchievementMetal* MedalOfTitle(int32_t titleId) {
  const auto& medals = ResourceLoader::ConfigSets().GetConfig<path::TLobbyAchievementMetal>();
  const auto found = std::ranges::find(medals, titleId, &path::LobbyAchievementMetal::designationId);
  return found == medals.end() ? nullptr : &*found;
}

// A medal not owned is drawn grey and at half opacity.
void ShowMedal(const Ref<TextureWidget>& picture, const path::LobbyAchievementMetal& medal, bool isOwned) {
  picture->SetTexture(IconBundleManager::Get(IconBundleType::icon_medal, medal.icon.Stored()));
  picture->shader = isOwned ? "Unlit/Transparent Colored" : "QRB/Gray";
  picture->SetAlpha(isOwned ? 1 : 0.5f);
}

std::string TitleWithCount(const char* key, size_t count, size_t whole) {
  return Format("[ffcc33]{0}[-]  {1}/{2}", Localization::Get(key), count, whole);
}

/// The others keep their places.
void TakeMedalDown(Map<int32_t, int32_t>& worn, int32_t medalId) {
  for (const auto& [place, id] : worn) {
    if (id != medalId) continue;
    // The key is passed as a copy, since `place` refers into the entry being removed. The return
    // must follow directly, as the loop can't go on over a changed map.
    worn.Remove(int32_t(place));
    return;
  }
}

/// The others close up, and it comes last.
void PutMedalOn(Map<int32_t, int32_t>& worn, int32_t medalId) {
  // The ids are gathered before the map is cleared and then numbered from 1. Medals 7 and 9 on
  // places 1 and 3, with 5 put on, become 7, 9 and 5 on places 1, 2 and 3. One that is already
  // worn keeps its turn and isn't added twice.
  std::vector<int32_t> ids;
  for (const auto& [place, id] : worn) ids.push_back(id);
  if (std::ranges::count(ids, medalId) == 0) ids.push_back(medalId);
  worn.Clear();
  for (int32_t place = 0; const int32_t id : ids) worn.Add(++place, id);
}

}  // namespace

// Shares `_title` with `UpdateDesignationView`, so the label shows the count of whichever ran
// last.
void PanelCharacterInfo::UpdateMedalView() {
  _title->SetText(TitleWithCount("MEDAL_DETAIL_WEARED", _roleData->activeMedalList.Size(), MEDAL_PLACES));
  _medalList.Update(MedalsOfTab());
  _noMedals->SetActive(_medalList.Items().IsEmpty());
}

// The scroll position is reset here and not in `UpdateMedalView`, which also serves refreshes that
// stay on the same tab.
void PanelCharacterInfo::OnToggleCatalogMedal(int) {
  UpdateMedalView();
  _medalView->ResetPosition();
}

List<lobby::protocol::role::MedalBean> PanelCharacterInfo::MedalsOfTab() const {
  // Tabs count from 0 and medal types from 1. No selection, given as a negative index, falls back
  // to the first tab and so to type 1.
  const int32_t medalType = std::max(0, _medalTabs->Selected()) + 1;
  List<MedalBean> medals;
  for (const MedalBean& medal : _roleData->medalList) {
    const auto* row = MedalRow(medal.id);
    if (!row) Log::Error("LobbyAchievementMetal is not load");
    // Dropping medals without a row is what lets `FillMedal` use the row unchecked.
    if (row && row->type == medalType) medals.Add(medal);
  }
  return medals;
}

// Only for medals from `MedalsOfTab`, whose row is known to exist. The list may hold medals with a
// count of 0, which are shown as not owned.
void PanelCharacterInfo::FillMedal(const Ref<Object>& cell, const MedalBean& medal) const {
  const auto& row = *MedalRow(medal.id);
  const bool isOwned = medal.num >= 1;
  cell->Get<Button>()->SetSkin(isOwned ? "card" : "panel");
  ShowMedal(cell->Find("content/img")->Get<TextureWidget>(), row, isOwned);
  cell->Find("actieve")->SetActive(IsActieveMedal(medal.id));
  for (const auto& [path, text] : {std::pair{"content/name", row.name.Get()}, {"num", std::to_string(medal.num)}}) {
    const auto label = cell->Find(path)->Get<Label>();
    label->SetText(text);
    label->SetColor(isOwned ? OWNED_MEDAL : OTHER_MEDAL);
  }
}

// The map leads from place to medal, so the id has to be sought among the values.
bool PanelCharacterInfo::IsActieveMedal(int32_t id) const {
  for (const auto& [place, worn] : _roleData->activeMedalList) {
    if (worn == id) return true;
  }
  return false;
}

void PanelCharacterInfo::OnMedalClick(Ref<Object> item) {
  // The id is taken now and captured by value, because the cell may show another medal by the time
  // the popup reports back.
  const int32_t id = _medalList.Of(item).id;
  OpenPopup<PanelMedalDetail>()->SetData(id, _isMyInfo,
                                         {this, [this, id](int state) { OnRefreshMetalView(id, state); }});
}

// Changes the session's worn medals first and then gives the window a copy, so that both agree
// while staying separate maps. An unchanged state skips this and only redraws.
void PanelCharacterInfo::OnRefreshMetalView(int32_t medalId, int state) {
  Map<int32_t, int32_t>& worn = GameLobbyManager::ActiveMedalId;
  if (state == PanelMedalDetail::TAKEN_DOWN) TakeMedalDown(worn, medalId);
  if (state == PanelMedalDetail::WORN) PutMedalOn(worn, medalId);
  if (state != PanelMedalDetail::UNCHANGED) {
    _roleData->activeMedalList = worn.Copy();
    _order.Outdate();
  }
  UpdateView();
  if (GameUtils::IsInLobby()) PanelGameLobby::UpdateRoleInfo();
}

void PanelCharacterInfo::UpdateDesignationView() {
  // A set, so that two medals bringing the same title count it once. Medals with a count of 0 earn
  // nothing.
  std::set<int32_t> earned;
  for (const MedalBean& medal : _roleData->medalList) {
    if (const auto* row = MedalRow(medal.id); row && medal.num > 0) earned.insert(row->designationId);
  }
  const auto& table = ResourceLoader::ConfigSets().GetConfig<path::TArmyDesignation>();
  const std::vector<path::ArmyDesignation> titles(table.begin(), table.end());
  _title->SetText(TitleWithCount("HONROR_NAME_NUM", earned.size(), titles.size()));

  // `titles` and `earned` are captured by value, so the filler remains valid if the view calls it
  // after this method has returned.
  const auto fill = [titles, earned](Ref<Object> plate, int index) {
    const bool isEarned = earned.contains(titles[index].id);
    plate->Get<SpriteWidget>()->SetSkin(isEarned ? "paper" : "panel");
    plate->Find("lock")->SetActive(!isEarned);
    const auto title = WriteIn(plate, "title", titles[index].name);
    title->SetColor(isEarned ? UIManager::ColorBrown() : LOCKED_TITLE);
    const path::LobbyAchievementMetal* source = MedalOfTitle(titles[index].id);
    const auto medal = WriteIn(plate, "source", source ? source->name.Get() : "");
    medal->SetColor(Style::GetColor(isEarned ? "paper-ink" : "text-faint"));
    const auto picture = plate->Find("medal")->Get<TextureWidget>();
    // A title that no medal brings has an empty source line, and its picture is hidden, as a
    // reused plate could still show another medal.
    picture->GetObject().SetActive(source != nullptr);
    if (source) ShowMedal(picture, *source, isEarned);
  };
  _designationView->Init({}, static_cast<int>(titles.size()), fill, false);
}

}  // namespace kx
