#pragma once

#include <optional>

#include "config/kinds.hpp"
#include "mission/tutorial/IReqProtocol.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/login.hpp"
#include "protocol/ls/relation.hpp"

// The tutorial's handlers for what a server sends when a role enters the battle.

namespace kx {

/// Holds a record between loading and saving.
template <class Message>
class StateHandle : public ISynProtocol {
 public:
  void SetData(std::span<const uint8_t> bytes) override { _data = Decode<typename Message::Data>(bytes); }
  SharedRecord SaveData() override { return _data ? SharedRecord(*_data) : SharedRecord(); }

 protected:
  std::optional<typename Message::Data> _data;
};

using SynRelationshipHandle = StateHandle<ls::protocol::relation::SynRelationship>;
using SynGangRelationshipHandle = StateHandle<ls::protocol::gang::SynGangRelationship>;

/// Saves what the camera looks at.
class SynRoleViewHandle : public StateHandle<ls::protocol::login::SynRoleView> {
 public:
  SharedRecord SaveData() override;
};

/// The role and its resources. The client is sent every change.
class SynRoleInfoHandle : public StateHandle<ls::protocol::login::SynRoleInfo> {
 public:
  /// Makes a new role, and gives its wire form.
  Octets GetData();

  int32_t GetCurMoney() const { return _data ? _data->money : 0; }
  int32_t GetCurPeople() const { return InCity(Good::PEOPLE); }
  int32_t GetCurSteel() const { return InCity(Good::STEEL); }
  void ReduceMoney(int32_t amount) { Changed().money -= amount; }
  void ReducePeople(int32_t amount) { ReduceInCity(Good::PEOPLE, amount); }
  void ReduceSteel(int32_t amount) { ReduceInCity(Good::STEEL, amount); }
  void AddExp(int32_t exp) { Changed().curXp += exp; }
  void SetTroopNum(int32_t count) { Changed().curArmyNum = count; }
  void AddLeadPoint(int32_t points) { Changed().curLeaderPower += points; }

 private:
  void Start() override { Run(SendChanges()); }
  Task SendChanges();
  ls::protocol::login::SynRoleInfo::Data& Changed();
  int32_t InCity(int32_t resource) const;
  void ReduceInCity(int32_t resource, int32_t amount);

  bool _isDirty = false;
};

}  // namespace kx
