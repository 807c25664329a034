#pragma once

#include <map>
#include <optional>
#include <string>

#include "app/kx.hpp"
#include "base/any.hpp"
#include "engine/ui.hpp"
#include "net/protocol.hpp"

namespace kx {

/// The tabs of home affairs. The battle's screen remembers the last one without including this header.
enum class AffarisTab { Unknow, Country, Resource, Build };

/// The window of the player's country, cities and buildings. Each tab's page is a panel of its own, made when it is
/// first shown.
class PanelInternalAffaris : public SceneSingleton<PanelInternalAffaris> {
  COMPONENT_CLASS(PanelInternalAffaris);

 public:
  using UIType = AffarisTab;
  /// Where the player was when he closed it. The first tab that is shown uses it up.
  struct AutoSaveInfo {
    UIType selectType = UIType::Country;
    int32_t id = -1;
    std::string str;  ///< the name of the chosen city
    Any obj;          ///< the id of the chosen centre
  };
  static inline auto& _gAutoSaveInfo = PerWorld<OrderedMap<int32_t, AutoSaveInfo>>();  ///< by battlefield

  /// Opens it on a tab. `info` takes the place of what was saved, and `needAuto` goes back to that.
  static Ref<PanelInternalAffaris> OpenUI(UIType type, bool needAuto, const std::optional<AutoSaveInfo>& info);
  /// Saves where the player is. Nothing happens while it isn't open.
  static void ClosePanel();
  /// Tells what has become of the work at a centre; `push` is an `InternalAffairsRequestRes`.
  static void ShowNews(const SharedRecord& push);

 private:
  void Wake() override;
  void Start() override;
  void Frame() override;

  void InitUI(UIType type, bool needAuto);
  void SetUIType(UIType type);
  Ref<Object> PageOf(UIType type);
  std::optional<AutoSaveInfo> SaveTab();
  void OnTabCountry(bool isOn) { OnTab(UIType::Country, isOn); }
  void OnTabResource(bool isOn) { OnTab(UIType::Resource, isOn); }
  void OnTabBuild(bool isOn) { OnTab(UIType::Build, isOn); }
  void OnTab(UIType type, bool isOn);
  void OnCloseClicked();
  void OnShowMsg(const SharedRecord& push) { ShowNews(push); }
  void FreshAffarisBuildPad();

  Ref<Toggle> _countryToggle, _resourceToggle, _buildToggle;
  Ref<Object> _contentObj, _buildPad;
  std::map<UIType, Ref<Object>> _mapPanel;
  UIType _curUItype = UIType::Unknow;
  bool _curIsAuto = false;
};

}  // namespace kx
