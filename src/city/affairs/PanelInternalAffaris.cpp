/*
 * Runs the home affairs window as a frame around one page for each tab, and carries the player's
 * place from one opening to the next. OpenUI stores a given place, and InitUI then sets a toggle,
 * whose callback leads through OnTab to SetUIType; that shows the page and hands over what was
 * saved. ClosePanel asks the current page for its place before the window goes. The places are
 * kept by battlefield outside the window, so they outlast it.
 */
#include "city/affairs/PanelInternalAffaris.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/hud/PanelCharacterHead.hpp"
#include "city/CommonInfoManager.hpp"
#include "city/affairs/buildings/PanelInternalAffarisBuild.hpp"
#include "city/affairs/cities/PanelInternalAffarisCity.hpp"
#include "city/affairs/country/PanelInternalAffarisCountry.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

using ls::protocol::globallist::InternalAffairsRequestRes;

// A failure gives the text of its error code. Types 1 to 8 fill two names into their text, and a
// missing one becomes empty: a type 3 with one parameter shows that name and a blank. Other types
// show their text unchanged.
std::string PromptOf(const InternalAffairsRequestRes::Data& news) {
  constexpr int32_t LAST_WITH_NAMES = 8;
  if (news.code != 0) return Localization::GetErrMsg(news.code);
  const std::string text = Localization::Get("Country_BuildPrompt" + std::to_string(news.type));
  const auto entry = [&](size_t i) { return i < news.pramList.Size() ? NameToShow(news.pramList[i]) : ""; };
  return news.type >= 1 && news.type <= LAST_WITH_NAMES ? Format(text, entry(0), entry(1)) : text;
}

}  // namespace

COMPONENT(PanelInternalAffaris) {
  Bind<&Self::_countryToggle, &Self::_resourceToggle, &Self::_buildToggle, &Self::_contentObj, &Self::_buildPad,
       &Self::OnTabCountry, &Self::OnTabResource, &Self::OnTabBuild, &Self::OnCloseClicked>(type);
}

Ref<PanelInternalAffaris> PanelInternalAffaris::OpenUI(UIType type, bool needAuto,
                                                       const std::optional<AutoSaveInfo>& info) {
  // Stored before InitUI runs, which looks the place up to choose the tab.
  if (info) _gAutoSaveInfo.Set(GameLobbyManager::CurrentBattlefield(), *info);
  CommandManager::Instance()->StopWaiting();  // its pages select buildings
  // A window that is already open is used again, so its pages stay and only the tab may change.
  const auto window = Instance() ? Instance() : OpenPopup<PanelInternalAffaris>({.panel = "panelInternalAffaris"});
  window->InitUI(type, needAuto);
  return window;
}

void PanelInternalAffaris::ClosePanel() {
  const auto window = Instance();
  if (!window) return;
  // Removed first, because SaveTab may return nothing, and an old place would then come back at
  // the next opening. Both steps precede ClosePopup, as the page itself is asked.
  _gAutoSaveInfo.Remove(GameLobbyManager::CurrentBattlefield());
  if (const auto saved = window->SaveTab()) _gAutoSaveInfo.Set(GameLobbyManager::CurrentBattlefield(), *saved);
  ClosePopup(window);
  CommonInfoManager::ClearInternalAffarisBuildPads();
  CommandManager::Instance()->UpdateCommandsBar(true);  // the commands get their buttons in the bar back
}

void PanelInternalAffaris::Wake() {
  SocketWorker::AddProtListener<InternalAffairsRequestRes>(this, &Self::OnShowMsg);
  CommonInfoManager::AffarisBuildPadChangeFunc.Add(this, &Self::FreshAffarisBuildPad);
  // Centres may have been marked before this window existed, and no event will tell of those.
  FreshAffarisBuildPad();
}

void PanelInternalAffaris::Start() {
  if (!CommonInfoManager::GetIsFirstOpenAffaris()) return;
  UIManager::ShowMessageBox({.title = Localization::Get("InternalAffairs_InfoTitle"),
                             .text = Localization::Get("InternalAffairs_InfoDesc2"),
                             .buttons = {Localization::Get("InternalAffairs_InfoBtn")}});
  CommonInfoManager::SetFirstOpenAffaris();
}

/// A command that was begun here, such as an air drop, may go on to ask for a place on the map.
void PanelInternalAffaris::Frame() {
  if (const auto commands = CommandManager::Instance(); commands && commands->isShowCancel) ClosePanel();
}

void PanelInternalAffaris::InitUI(UIType type, bool needAuto) {
  _curIsAuto = needAuto;
  const AutoSaveInfo* saved = _gAutoSaveInfo.Find(GameLobbyManager::CurrentBattlefield());
  // With `needAuto`, a saved Build wins over a requested Country; without it, the request stands.
  // Unknow ends up on the country toggle.
  if (needAuto && saved && saved->selectType != UIType::Unknow) type = saved->selectType;
  (type == UIType::Resource ? _resourceToggle : type == UIType::Build ? _buildToggle : _countryToggle)->Set(true);
}

void PanelInternalAffaris::OnTab(UIType type, bool isOn) {
  // The toggle that goes off is ignored; the one that comes on does the whole switch.
  if (!isOn) return;
  if (_curUItype == UIType::Build && type != UIType::Build) CommonInfoManager::ClearInternalAffarisBuildPads();
  SetUIType(type);
}

void PanelInternalAffaris::SetUIType(UIType type) {
  // Choosing the shown tab again neither reloads its page nor uses up the saved place.
  if (type == _curUItype) return;
  // At the first tab _curUItype is still Unknow, which has no page to hide.
  if (_mapPanel.contains(_curUItype)) _mapPanel.at(_curUItype)->SetActive(false);
  _curUItype = PanelCharacterHead::curAffarisType = type;
  const Ref<Object> page = PageOf(type);
  page->SetActive(true);

  // This points into the stored entries and is null when there is none, so the pages must read it
  // before the removal at the end.
  const AutoSaveInfo* saved = _gAutoSaveInfo.Find(GameLobbyManager::CurrentBattlefield());
  const Callback<> close = {this, [] { ClosePanel(); }};
  if (type == UIType::Resource) {
    page->Get<PanelInternalAffarisCity>()->Show(saved, close);
  } else if (type == UIType::Build) {
    page->Get<PanelInternalAffarisBuild>()->Show(_curIsAuto, saved);
  } else {
    page->Get<PanelInternalAffarisCountry>()->SendNationalInfoReq(close);
  }
  // The country tab uses the place up as well, though it isn't given it; later switches of tabs
  // therefore start afresh.
  _gAutoSaveInfo.Remove(GameLobbyManager::CurrentBattlefield());
}

Ref<Object> PanelInternalAffaris::PageOf(UIType type) {
  // The lookup adds an empty slot for a new tab, and assigning through the reference fills it, so
  // the next call returns the same page.
  Ref<Object>& page = _mapPanel[type];
  if (page) return page;
  page = UIManager::AddFlatPanel(_contentObj, "Panels",
                                 type == UIType::Resource ? "panelInternalAffarisCity"
                                 : type == UIType::Build  ? "panelInternalAffarisBuild"
                                                          : "panelInternalAffarisCountry");
  page->SetScale({1, 1, 1});  // on narrow screens the window is smaller already
  UIManager::SetDepth(page, GetObject().Get<Panel>()->depth + 1);
  return page;
}

// The country tab saves no more than itself, the other two let their page describe the place, and
// a window without a tab saves nothing.
std::optional<PanelInternalAffaris::AutoSaveInfo> PanelInternalAffaris::SaveTab() {
  switch (_curUItype) {
    case UIType::Country:
      return AutoSaveInfo{.selectType = UIType::Country};
    case UIType::Resource:
      return PageOf(_curUItype)->Get<PanelInternalAffarisCity>()->GetAutoSaveInfo();
    case UIType::Build:
      return PageOf(_curUItype)->Get<PanelInternalAffarisBuild>()->GetAutoSaveInfo();
    default:
      return {};
  }
}

void PanelInternalAffaris::OnCloseClicked() {
  // Only the close button drops the selection here; when Frame or a page closes the window, this
  // step is left out.
  Selector::Instance()->ClearSelection();
  ClosePanel();
}

void PanelInternalAffaris::ShowNews(const SharedRecord& push) {
  // The cast isn't checked, so the caller must pass a record of this very type.
  const auto& news = static_cast<const InternalAffairsRequestRes::Data&>(push);
  UIManager::ShowErrorMessage(PromptOf(news), news.code == 0);
}

void PanelInternalAffaris::FreshAffarisBuildPad() {
  _buildPad->SetActive(!CommonInfoManager::GetInternalAffarisBuildPads().IsEmpty());
}

}  // namespace kx
