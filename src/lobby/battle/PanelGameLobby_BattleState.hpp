#pragma once

#include <memory>
#include <string>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/battle.hpp"
#include "ui/lists/SpecialDragContainer.hpp"

namespace kx {

/// A battle card of the lobby: what the role is doing in one kind of battles, and how the alliances' season stands.
class PanelGameLobby_BattleState : public Component, public ISpecialDargItem {
  COMPONENT_CLASS(PanelGameLobby_BattleState);

 public:
  /// What a card shows. The panel of the cards owns it and counts its times on.
  struct BtnTypeData {
    std::string type;                                                    ///< the name of its `BtnType`
    std::string battleName;                                              ///< on a locked card, what unlocks it
    bool isLock = false;                                                 ///< it is grey and takes no taps
    std::shared_ptr<lobby::protocol::battle::LobbyBattlecopyBean> copy;  ///< none when there is nothing to do

    // The alliances' season, on their card alone. Times are seconds of the server's clock.
    bool hasSeason = false;  ///< something is still to come, so the lobby is asked again when a time is over
    int32_t seasonState = SeasonRuns;
    int32_t curRound = 0;
    bool hasReward = false;
    int64_t serverCurTime = 0;  ///< when the lobby told the next two, which have counted down since
    int64_t startFightTime = 0;
    int64_t startNextRoundTime = 0;

    static constexpr int32_t SeasonRuns = 0, SeasonCloses = 1, SeasonIsOver = 2;

    bool IsGangBattle() const { return type == "GangBattle"; }
    /// The copy of this card tells of the officers' military training, by states of its own.
    bool IsTraining() const { return type == "Training"; }
    static constexpr int32_t TrainingWaits = 1, TrainingRuns = 2, TrainingIsDone = 3;
    /// Whether the role has something to do with a battle of this kind.
    bool IsBusy() const;
    /// Whether the card tells of that battle. The season's reward comes first.
    bool ShowsBattle() const { return IsBusy() && !hasReward; }

    bool IsSeasonRunning() const { return serverCurTime > 0 && seasonState == SeasonRuns; }
    /// Seconds until the season's battle opens for a role that waits for it; not above 0 for any other.
    int64_t UntilOpening() const;

    struct SeasonTime {
      int64_t seconds = 0;  ///< not above 0 when it is over
      const char* caption;  ///< key of a text: until something begins or ends
    };
    SeasonTime GetSeasonTime() const;
  };

  void UpdateInfo(const Any& data) override;

 private:
  void Wake() override;
  void OnRewardClick();
  void OnRankClick();

  void Draw();
  void DrawSeason();
  void DrawTimes();

  Ref<TextureWidget> _icon;
  Ref<Label> _lbTitle, _nameLabel, _lbInstanceID, _stateLabel, _myTimeLabel;
  Ref<Object> _leftTimeContainer;
  Ref<Slider> _spProcess;
  Ref<Label> _seasonRound, _seasonName, _seasonTimeLb, _seasonTip;
  Ref<Object> _reward, _rank;

  std::shared_ptr<BtnTypeData> _data;
};

}  // namespace kx
