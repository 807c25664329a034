/*
 * Shows the player's settings and applies changes as they are made. Wake builds a row for each
 * language that has a text, and Start then copies the present state into switches, sliders and
 * rows. Switches and sliders pass their values straight to the classes that hold them, while a new
 * language needs the player's confirmation and the lobby's consent before the game reloads. The
 * remaining buttons reconnect, leave the battle, return to the lobby or pick an area.
 */
#include "lobby/PanelOptionNew.hpp"

#include <cmath>

#include "app/GameUtils.hpp"
#include "app/device/AudioManager.hpp"
#include "app/device/SystemInfoConfig.hpp"
#include "app/scenes/Game.hpp"
#include "app/scenes/Logo.hpp"
#include "battlefield/areas/PanelSelectArea.hpp"
#include "battlefield/areas/leaving.hpp"
#include "battlefield/map/frontiers/FrontierLoader.hpp"
#include "battlefield/panels/ResourceGrowLoader.hpp"
#include "protocol/lobby/role.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using lobby::protocol::role::LobbySaveLanguageReq;
using ls::protocol::battlefield::QuitBattlefieldReq;

/// Those on offer, where there are texts for them.
constexpr Language langs[] = {Language::en, Language::cn,  Language::fr, Language::ge, Language::ru, Language::it,
                              Language::po, Language::por, Language::sp, Language::tu, Language::ar, Language::tc};

/// Half the way of the music's slider sounds half as loud.
constexpr float HEARING = 1.67f;

}  // namespace

COMPONENT(PanelOptionNew) {
  Bind<&Self::_cbShowVillage, &Self::_cbShowNation, &Self::_cbShowResource, &Self::_cbShowHudPanel,
       &Self::_cbShowMiscellaneous, &Self::_cbMusicOpen, &Self::_cbEffectOpen, &Self::_cbAutoLock,
       &Self::_sliMusicVolume, &Self::_sliEffectVolume, &Self::_tabs, &Self::_general, &Self::_sound,
       &Self::_languageItem, &Self::_languageGrid, &Self::_inBattle, &Self::ToogleVillage, &Self::ToogleNation,
       &Self::ToogleResource, &Self::ToggleHudPanel, &Self::ToggleMiscellaneous, &Self::ToogleMusicOpen,
       &Self::ToogleEffectOpen, &Self::ToogleAutoLock, &Self::SliderMusicVolume, &Self::SliderEffectVolume,
       &Self::OnLanguageChange, &Self::OnReConnent, &Self::OnLeaveBattle, &Self::OnReturnLobby, &Self::OnSelectArea,
       &Self::OnClose>(type);
}

void PanelOptionNew::Wake() {
  for (const Language language : langs) {
    const std::string name(NameOf(language)), key = "Language_" + name;
    // A language without its own text, such as "Language_fr", gets no row and so can't be chosen
    // here.
    if (!Localization::Has(key)) continue;
    const auto row = Object::Copy(_languageItem, &_languageGrid->GetObject());
    // The name carries the language: OnLanguageChange reads it back and SetLanguagePopupListValue
    // compares it, so it has to stay what NameOf gives.
    row->name = name;
    row->SetActive(true);
    row->Below<Label>(true)->SetText(Localization::Get(key));
    _langToggles.push_back(row->Get<Toggle>());
  }
  _languageItem->SetActive(false);
  _languageGrid->Reposition();
  _inBattle->SetActive(GameUtils::IsInBattle());
  _tabs->onSelect.Add(this, &Self::OnToggleCatalog);
}

void PanelOptionNew::Start() {
  const std::pair<Ref<Toggle>, bool> switches[] = {{_cbShowVillage, FrontierLoader::ShowKeyPoint()},
                                                   {_cbShowNation, FrontierLoader::ShowNation()},
                                                   {_cbShowResource, ResourceGrowLoader::ShowResGrow()},
                                                   {_cbShowHudPanel, ResourceGrowLoader::ShowHudPanel},
                                                   {_cbShowMiscellaneous, ResourceGrowLoader::ShowMiscellaneous},
                                                   {_cbMusicOpen, AudioManager::MusicOpen()},
                                                   {_cbEffectOpen, AudioManager::EffectOpen()},
                                                   {_cbAutoLock, SystemInfoConfig::AutoLock()}};
  for (const auto& [toggle, isOn] : switches) toggle->Set(isOn);
  // The inverse of SliderMusicVolume: a slider at 0.5 gives 0.5 to the power 1.67, about 0.31, and
  // the root puts it back at 0.5. Set silently, so that opening the window doesn't write the
  // volume again.
  _sliMusicVolume->SetSilently(std::pow(AudioManager::MusicVolume(), 1 / HEARING));
  _sliEffectVolume->SetSilently(AudioManager::EffectVolume());
  SetLanguagePopupListValue(Localization::CurLanguage());
  if (_firstTab == Push_Setting) _tabs->Select("btPush");
}

/// The first two tabs share a page; the second one shows the map's part of it alone.
void PanelOptionNew::OnToggleCatalog(int tab) {
  enum { Sound, Battle };
  // Any tab after these two hides both parts.
  _general->SetActive(tab == Sound || tab == Battle);
  _sound->SetActive(tab == Sound);
}

// Switches.

void PanelOptionNew::ToogleVillage() { FrontierLoader::ShowKeyPoint(_cbShowVillage->IsOn()); }
void PanelOptionNew::ToogleNation() { FrontierLoader::ShowNation(_cbShowNation->IsOn()); }
void PanelOptionNew::ToogleResource() { ResourceGrowLoader::ResGrow = _cbShowResource->IsOn(); }
void PanelOptionNew::ToggleHudPanel() { ResourceGrowLoader::ShowHudPanel = _cbShowHudPanel->IsOn(); }
void PanelOptionNew::ToggleMiscellaneous() { ResourceGrowLoader::ShowMiscellaneous = _cbShowMiscellaneous->IsOn(); }
void PanelOptionNew::ToogleMusicOpen() { AudioManager::SetMusicOpen(_cbMusicOpen->IsOn()); }
void PanelOptionNew::ToogleEffectOpen() { AudioManager::SetEffectOpen(_cbEffectOpen->IsOn()); }
void PanelOptionNew::ToogleAutoLock() { SystemInfoConfig::SetAutoLock(_cbAutoLock->IsOn()); }
void PanelOptionNew::SliderMusicVolume() { AudioManager::SetMusicVolume(std::pow(_sliMusicVolume->Value(), HEARING)); }
void PanelOptionNew::SliderEffectVolume() { AudioManager::SetEffectVolume(_sliEffectVolume->Value()); }

// The language.

void PanelOptionNew::OnLanguageChange(Ref<Object> row) {
  // A new choice can report two rows, the one left and the one taken; only the row that is now on
  // counts.
  if (!row->Get<Toggle>()->IsOn()) return;
  if (const auto language = LanguageNamed(row->name)) ShowLanguageConfirm(*language);
}

void PanelOptionNew::ShowLanguageConfirm(Language language) {
  // SetLanguagePopupListValue turns rows on, too; if that reports the current language, it ends
  // here instead of asking again.
  if (language == Localization::CurLanguage()) return;
  UIManager::ShowMessageBox({.title = Localization::Get("MESSAGE_BOX_TITLE"),
                             .text = Localization::Get("LANGUAGE_CHANGE_CONFIRM"),
                             .buttons = {Localization::Get("MsgBox_OK"), Localization::Get("MsgBox_Cancel")}},
                            {this, [this, language](int button) {
                               // Button 0 is OK, the first in the list. Any other answer keeps the
                               // language, and as the pressed row is already marked, the mark has
                               // to go back.
                               if (button == 0) return SaveLanguage(language);
                               SetLanguagePopupListValue(Localization::CurLanguage());
                             }});
}

/// The lobby writes to the player in his language, too.
void PanelOptionNew::SaveLanguage(Language language) {
  Request<LobbySaveLanguageReq>(this, {.language = std::string(NameOf(language))})
      .Then([language] {
        // The game changes only now, with the lobby's consent. The language is set before the
        // reload, so that what is built afterwards finds the new one.
        Localization::SetCurLanguage(language);
        Localization::DoBeforeRelogin();
        Logo::Reload();
      })
      .Else([this](int32_t code) {
        const Language current = Localization::CurLanguage();
        // Without an answer the lobby may have saved the new language all the same, so it is told
        // the current one again. Other codes are replies, and then only the mark goes back.
        if (code == NO_ANSWER) Tell<LobbySaveLanguageReq>({.language = std::string(NameOf(current))});
        SetLanguagePopupListValue(current);
      });
}

void PanelOptionNew::SetLanguagePopupListValue(Language language) {
  // Goes through all rows, so the former mark is cleared as well. A language without a row leaves
  // none marked.
  for (const auto& row : _langToggles) row->Set(row->GetObject().name == NameOf(language));
}

// Ways out.

void PanelOptionNew::OnReConnent() { AskToReconnect(); }

void PanelOptionNew::OnLeaveBattle() {
  const auto onAnswer = [this](int button) {
    // Only button 0 sends the request. Its reply is shown with the same key as the question,
    // "GANG_TIPS".
    if (button == 0) Request<QuitBattlefieldReq, QuitBattlefieldRes>(this, {}).Always(&Self::OnQuitBattlefieldRes);
  };
  AskToLeaveBattle("GANG_TIPS", {this, onAnswer});
}

void PanelOptionNew::OnQuitBattlefieldRes(const QuitBattlefieldRes::Data& reply) { ShowLeaveReply(reply, "GANG_TIPS"); }

void PanelOptionNew::OnReturnLobby() { Game::ReturnLobby(); }

void PanelOptionNew::OnSelectArea() { OpenPopup<PanelSelectArea>(); }

void PanelOptionNew::OnClose() { ClosePopup(this); }

}  // namespace kx
