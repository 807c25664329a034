#pragma once

#include <string>

#include "battlefield/command/buildings/processes.hpp"
#include "city/affairs/buildings/build_lists.hpp"
#include "engine/ui.hpp"

namespace kx {

/// One of a centre's two build queues: its work with the time left and the price of finishing it, or why it has none.
/// It is the piece `BuildQueue`.
class AffarisBuildQueueItem : public Component {
  COMPONENT_CLASS(AffarisBuildQueueItem);

 public:
  void ShowWork(const build_lists::CurrBuildInfo& building);
  /// `isOwn` is false at a centre of the alliance.
  void ShowFree(bool isOwn);
  void ShowBlocked(const std::string& reason);
  /// The battlefield gives this centre no such queue.
  void ShowUnused() { SetUIType(UIType::BattleNotUse); }

 private:
  enum class UIType { Free, LeftTime, DestroyBySomething, BattleNotUse };

  void SetUIType(UIType uitype);
  void FreshDiamond(int64_t seconds);
  void OnQuickClicked() { AskToFinish(this, _work); }
  void OnCanceClicked();

  Ref<Object> _workObj, _freeObj, _lockObj, _commonBtn, _frees_common_btn;
  Ref<Label> _nameLabel, _stateLabel, _timeLabel, _commonMoneyLabel, _somethingLabel;
  Ref<TextureWidget> _iconTex;
  Ref<Slider> _progress;
  WorkingObject _work;
};

}  // namespace kx
