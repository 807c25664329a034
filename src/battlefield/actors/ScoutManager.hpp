#pragma once

#include <vector>

#include "app/kx.hpp"

namespace kx {

class Actor;

/// Decides which of the objects in view the player's side can see. It goes round all actors, a few in each frame, and
/// begins each round with those on the screen.
class ScoutManager : public SceneSingleton<ScoutManager> {
  COMPONENT_CLASS(ScoutManager);

 public:
  /// The player's own, or a friend's.
  static bool IsAlly(const Actor& actor);

 private:
  static constexpr int32_t MAXCHECK = 4;  ///< actors in a frame
  enum class ProcessStep { Refreshing, Checking };

  void Start() override;
  void Frame() override;
  void OnLayerChange(int32_t, int32_t) { _step = ProcessStep::Refreshing; }
  void Refresh();
  void Check();
  bool IsSeen(const Actor& actor) const;
  bool IsBetrayedByAttack(const Actor& actor) const;
  template <class Test>
  bool AnyAlly(const Test& test) const;

  ProcessStep _step = ProcessStep::Refreshing;
  std::vector<Ref<Actor>> _listAlly;
  std::vector<Ref<Actor>> _listOther;  ///< those to check in this round
  size_t _index = 0;
  int32_t _smartPerFrame = MAXCHECK;
};

}  // namespace kx
