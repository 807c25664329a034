#pragma once

#include "app/kx.hpp"
#include "engine/motion/tween.hpp"

namespace kx {

/// The column of buttons at the right of a battle's screen, which can be put away.
class PanelOtherFunc : public SceneSingleton<PanelOtherFunc> {
  COMPONENT_CLASS(PanelOtherFunc);

 public:
  // For the red points of other windows.
  bool HaveNewDip = false;        ///< proposals of diplomacy
  bool HaveNewGangApply = false;  ///< applications to the alliance

  bool IsMainMenuOpen() const { return !_isMoveRight; }
  void ShowBtnList() { MoveMenu(_isMoveRight); }
  /// Slides it in when it is at the right, and there otherwise.
  void MoveMenu(bool isMoveRight);
  bool HasNewLog() const { return _logTip->IsActiveSelf(); }
  void UpdateBtLog(bool enabled) { _logTip->SetActive(enabled); }

 private:
  void Wake() override;
  void Start() override;
  void OnTweenPosFinish();
  template <class News>
  void OnDipHaveNew(const News& news) {
    HaveNewDip = news.haveNew;
  }
  template <class News>
  void OnJoinGangApply(const News& news) {
    HaveNewGangApply = news.haveNew;
  }

  template <class News>
  void OnMissionCanSubmit(const News&) {}  // the missions' own flag tells it

  void OnDiplomacyClick();
  void OnTechnology();
  void OnRankClick();
  void OnOfficerClick();
  void OnBagClick();
  void OnGangClick();
  void OnMissionClick();
  void OnWarNewsClick();
  void Ignore() {}  // for buttons that a template may have, and that lead nowhere

  Ref<TweenPosition> _buttons;
  Ref<Object> _btMore, _moreBtnBg;
  Ref<Object> _logTip;
  bool _isMoveRight = false;
};

}  // namespace kx
