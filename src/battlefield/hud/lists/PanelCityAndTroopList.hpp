#pragma once

#include "app/kx.hpp"
#include "engine/motion/tween.hpp"
#include "engine/ui.hpp"
#include "protocol/client.hpp"

namespace kx {

class PanelCityListCity;
class PanelCityListTroop;

/// The drawer at the left of a battle's screen, with the list of cities and that of troops.
class PanelCityAndTroopList : public SceneSingleton<PanelCityAndTroopList> {
  COMPONENT_CLASS(PanelCityAndTroopList);

 public:
  enum class MapObjListType { City, Troop };

  /// Slides it in, or out again. Nothing while it slides.
  void Show();
  void Show(MapObjListType type);
  bool IsShown() const { return _show; }

 private:
  void Wake() override;
  void Start() override;
  void Frame() override;
  void OnDelMapObject(const client::protocol::DelMapObject::Data& message);
  void OnMoveToEnter(const client::protocol::MoveToEnter::Data& message);
  void OnSynCityList(const client::protocol::SynCityList::Data& cities);
  void OnToggleCheck(Ref<Object> tab);
  void OnSlideFinished();
  void QuickSelectGroup(Ref<Object> button);
  void ShowQuickGroups();
  void RefreshPage();

  Ref<Toggle> _btn1, _btn2;
  Ref<PanelCityListCity> _panelCityList;
  Ref<PanelCityListTroop> _panelCityListTroop;
  Ref<Object> _quickGroups;
  Ref<TweenPosition> _tp;

  MapObjListType _curTab = MapObjListType::City;
  bool _show = false, _isMoving = false;
};

}  // namespace kx
