#pragma once

#include <string>

#include "battlefield/hud/marks/PanelMarkPoints_Section.hpp"
#include "engine/motion/tween.hpp"
#include "protocol/lobby/push.hpp"

namespace kx {

/// The drawer of bookmarks at the left of a battle's screen. The battle's server keeps them.
class PanelMarkPoints : public SceneSingleton<PanelMarkPoints> {
  COMPONENT_CLASS(PanelMarkPoints);

 public:
  // Neither does anything while it slides.
  void Show();
  void Hide();
  bool IsShown() const { return _panelState == PanelState::Unfold; }
  /// Forgets all bookmarks and asks for them anew.
  void Refresh();

  // What the server has confirmed. Ids that the list doesn't hold change nothing.
  void AddPoint(const PointMark& point);
  void UpdatePoint(int32_t id, const Text& name, int32_t tag, const Text& desc, bool isGang);
  void DeletePoint(int32_t id, bool isGang);

  void OnAddPointBtnClick(bool isGang);
  /// Leaves so much room below the list.
  void ResizePanel(int32_t downHeight);
  size_t CurPersonalPointsCount() const { return _personal->points.size(); }
  size_t CurGangPointsCount() const { return _gang->points.size(); }

 private:
  using PointMarkRes = ls::protocol::globallist::PointMarkRes;
  using LobbyNewPushInfoRep = lobby::protocol::push::LobbyNewPushInfoRep;
  enum class PanelState { Fold, Unfold, Tween };

  void Wake() override;
  void Frame() override;
  void OnTweenFinished();
  void RequestMarks();
  void OnNewPushes(const LobbyNewPushInfoRep::Data& news);
  void OnSynPointsRes(const PointMarkRes::Data& reply);
  PanelMarkPoints_Section& Section(bool isGang) const { return isGang ? *_gang : *_personal; }

  Ref<TweenPosition> _tweenPos;
  Ref<Object> _drawer;
  Ref<PanelMarkPoints_Section> _personal, _gang;
  int32_t lastDownHeight = 0;
  PanelState _panelState = PanelState::Fold;
};

}  // namespace kx
