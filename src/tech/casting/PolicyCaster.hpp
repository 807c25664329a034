#pragma once

#include <map>
#include <optional>

#include "battlefield/command/Selector.hpp"
#include "config/tech.hpp"
#include "protocol/ls/common.hpp"
#include "protocol/ls/policy.hpp"
#include "tech/policies/PolicyNewInfo.hpp"

namespace kx {

class PanelPolicesBarItem;
class PanelSelectToReleasePolicy;

/// What the policy panel and the policy bar share: a list of entries, and the way from a tap on one to the cast. The
/// player confirms it or chooses its target, the server is asked whether it may be cast, and only then it is applied.
class PolicyCaster : public Component {
 public:
  static constexpr std::string_view RANGE_TYPE_SELF = "single", RANGE_TYPE_AREA = "area", RANGE_TYPE_CIRCLE = "circle";

  /// A policy on the caster that needs a map object is one on a centre.
  static std::string RangeTypeOf(const path::Policy& policy);

  /// Whether a target is being chosen on the map.
  static bool IsAwaitingTarget() { return _latest && _latest->IsChoosing(); }
  /// False when none is.
  static bool CancelChoice();

  /// The centre that is chosen, and the marker of the circle; none before the first pick.
  Ref<Actor> CurrentActor() const { return _currActor; }
  Ref<Object> CircleObj() const { return _circleObj; }

 protected:
  using Entry = Ref<PanelPolicesBarItem>;

  void Wake() override;
  void Gone() override;

  void ClearEntries();
  /// Only the first row of a policy gets one. `timeLeft` is its cool-down in seconds.
  void AddEntry(const path::Policy& policy, int64_t timeLeft, PolicyType type);
  bool HasEntry(int32_t policyId) const { return _policyMap.contains(policyId); }
  /// Whether it is listed as what it is now.
  bool HasEntry(int32_t policyId, int32_t level, PolicyType type) const;
  bool IsChoosing() const { return static_cast<bool>(_selectPanelObj); }

  virtual void OnShowConfirmDialog(const path::Policy& p, Entry t);
  /// The player begins, or has ended, to choose a target on the map.
  virtual void OnChoosing(bool) {}
  /// The server has allowed the cast.
  virtual void ShowCast(const path::Policy& policy) { PlaceEffect(policy); }
  /// At the chosen centre or circle. It ends by itself.
  void PlaceEffect(const path::Policy& policy) const;

  Ref<Object> _gridPolicies, _protoItem;

 private:
  void ReleaseAction(const path::Policy& p, Entry t);
  void OpenChoice(const char* title, void (PolicyCaster::*commit)());
  void CloseChoice();
  /// Drops the choice and its target, and frees the entry.
  void EndCast();

  void OnSelecting(const Picks& picks, Selector::EventBroadcast& broadcast);
  void OnSelectingCommit();
  void CastOnCircle();
  void OnSelectingCenter(const Picks& picks, Selector::EventBroadcast& broadcast);
  void OnSelectCenterCommit();

  template <class Message>
  typename Message::Data WithTarget() const;
  void CheckUsability();
  void OnCheckPolicyUsabilityRep(const ls::protocol::policy::CheckPolicyUsabilityRep::Data& reply);
  void OnRequestRes(const ls::protocol::common::RequestRes::Data& result);
  void EffectOver();
  void OnApplied(int32_t policyId);
  void TakeBack(int32_t policyId);

  /// The one that began the latest cast. There is one cast at a time, since replies don't name their policy.
  static inline auto& _latest = PerWorld<Ref<PolicyCaster>>();
  /// A policy cools down in all lists, wherever it was cast.
  static inline auto& Applied = PerWorld<Event<int32_t>>();

  std::map<int32_t, Entry> _policyMap;
  const path::Policy* _policy = nullptr;
  int32_t _armyType = 0;  ///< of the troops that it brings, which must be able to stand in the circle
  Entry _selectedPolicy;
  Ref<PanelSelectToReleasePolicy> _selectPanelObj;
  Ref<Object> _circleObj;
  std::optional<MapObjId> _actorId;
  Ref<Actor> _currActor;
  int32_t _applied = 0;  ///< the policy that was cast last, in whichever list
};

}  // namespace kx
