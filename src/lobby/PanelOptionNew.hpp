#pragma once

#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/battlefield.hpp"
#include "resources/Localization.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

/// The settings: sound, what the map shows, the language, messages, and in a battle the ways out of it.
class PanelOptionNew : public Component {
  COMPONENT_CLASS(PanelOptionNew);

 public:
  enum TabName { Setting, Push_Setting };
  /// The page that it begins with.
  void InitTab(TabName tabName) { _firstTab = tabName; }

 private:
  using QuitBattlefieldRes = ls::protocol::battlefield::QuitBattlefieldRes;

  void Wake() override;
  void Start() override;
  void OnToggleCatalog(int tab);

  // Each writes what was changed.
  void ToogleVillage();
  void ToogleNation();
  void ToogleResource();
  void ToggleHudPanel();
  void ToggleMiscellaneous();
  void ToogleMusicOpen();
  void ToogleEffectOpen();
  void ToogleAutoLock();
  void SliderMusicVolume();
  void SliderEffectVolume();

  void OnLanguageChange(Ref<Object> row);
  void ShowLanguageConfirm(Language language);
  void SaveLanguage(Language language);
  void SetLanguagePopupListValue(Language language);

  void OnReConnent();
  void OnLeaveBattle();
  void OnQuitBattlefieldRes(const QuitBattlefieldRes::Data& reply);
  void OnReturnLobby();
  void OnSelectArea();
  void OnClose();

  Ref<Toggle> _cbShowVillage, _cbShowNation, _cbShowResource, _cbShowHudPanel, _cbShowMiscellaneous;
  Ref<Toggle> _cbMusicOpen, _cbEffectOpen, _cbAutoLock;
  Ref<Slider> _sliMusicVolume, _sliEffectVolume;
  Ref<TabStrip> _tabs;
  Ref<Object> _general, _sound;  ///< the page of switches, and the part of it that isn't about the map
  Ref<Object> _languageItem;
  Ref<Grid> _languageGrid;
  std::vector<Ref<Toggle>> _langToggles;
  Ref<Object> _inBattle;  ///< what makes sense there alone

  TabName _firstTab = Setting;
};

}  // namespace kx
