#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/kx.hpp"
#include "engine/draw/text.hpp"
#include "engine/draw/texture.hpp"
#include "protocol/diplomacy_type.hpp"

namespace kx {

class Actor;
namespace path {
struct Policy;
}

/// What stands over an actor: the size of a troop, its icons, the work that goes on, a policy that was cast on it.
///
/// There may be thousands, so it has no widgets and does nothing in a frame. It only knows what there is to show;
/// `ActorHeadSheet` asks those that have room on the screen, and draws them.
class PanelActorHead : public Component {
  COMPONENT_CLASS(PanelActorHead);

 public:
  /// What follows from the actor's record.
  struct Contents {
    bool hasPlate = false;
    int32_t count = 0;
    TextLayout countText;
    Color color;
    std::string gangIcon;
    std::vector<std::string> icons;
  };
  struct Progress {
    float done = 0;  ///< from 0 to 1
    std::string text;
  };
  struct PolicyIcon {
    TexturePtr texture;  ///< none while none is shown
    double since = 0;
  };
  static constexpr float POLICY_SECONDS = 1;

  void Attach(const Ref<Actor>& actor);
  /// Gives it back to the panel manager.
  void Detach();
  const Ref<Actor>& actor() const { return _actor; }
  bool IsSelect() const;

  /// The place of the world that it stands on.
  Vec3 Anchor() const;
  const Contents& GetContents() const;
  bool IsProcessing() const { return _process.has_value(); }
  /// Only while it `IsProcessing`.
  Progress GetProgress() const;
  const PolicyIcon& GetPolicyIcon() const { return _policyIcon; }

  /// All troops in view are selected, so that being selected brings none to the front.
  static inline auto& isSelectAll = PerWorld<bool>();
  /// How long the one selected troop will still be on its way; empty when there is no such troop.
  static std::string MoveTime();

  // `state` is one of `MapObjState`. Those without a title give "--".
  static std::string GetProcessString(int32_t state, bool isTroop = false);
  static std::string GetWaitQueueProcessString(int32_t state);
  /// Whether the last minute of this work can be skipped for nothing.
  static bool GetNeedShowFree(int32_t state, const Actor& actor);
  static Color GetDiplomacyTypeColor(DiplomacyType type, bool isSelect);

  /// Asks what it costs to finish the construction or upgrade at once, and offers that.
  void OnFinishQuickly();

 private:
  struct Process {
    std::string title;
    double start = 0;  ///< game time
    float total = 0;   ///< seconds
    bool needShowFree = false;
  };

  void OnChanged();
  void OnSelected(bool);
  void OnDiplomacyChange() { _isStale = true; }
  void UpdatePanel();
  void CheckTroopNumInfo() const;
  void CheckBuffDisplay() const;
  void CheckProcessDisplay();
  void TryShowAddBuffEff();
  Task ShowAddBuffEff();
  void PlayAddBuffEff(const path::Policy& policy);
  void OnConfirm();

  Ref<Actor> _actor;
  mutable bool _isStale = true;
  mutable Contents _contents;
  std::optional<Process> _process;
  PolicyIcon _policyIcon;
  Task _corAddBuffEff;
};

}  // namespace kx
