/*
 * Keeps the tutorial's role and camera view as records that can be saved, and reports changes of
 * the role to the client. Whatever alters the role goes through `Changed`, which raises a flag;
 * the endless task `SendChanges` waits for that flag and sends the whole record.
 */
#include "mission/tutorial/state_handlers.hpp"

#include "battlefield/camera/TerrainCamera.hpp"
#include "config/kinds.hpp"
#include "mission/tutorial/TeachBattleManager.hpp"
#include "mission/tutorial/tutorial_cast.hpp"

namespace kx {

SharedRecord SynRoleViewHandle::SaveData() {
  const auto camera = TerrainCamera::Instance();
  if (!camera || !_data) return {};
  _data->roleId = tutorial::PLAYER;
  _data->view = camera->GetViewParam();
  return *_data;
}

Octets SynRoleInfoHandle::GetData() {
  constexpr int32_t PLENTY = 10'000'000;
  const ls::protocol::login::ResInfo stock{.num = PLENTY, .max = PLENTY};
  const ls::protocol::login::CityInfo city{
      .id = tutorial::OWN_CENTRE,
      .name = "##TUTORIAL_TOWN",
      .resMap = {{Good::PEOPLE, stock}, {Good::STEEL, stock}},
      .terBuildIdSet = {{tutorial::OWN_CENTRE.instance, {4023, 4024, 4025, 4026}}}};
  _data = {.roleId = tutorial::PLAYER,
           .level = 10,
           .money = PLENTY,
           .curArmyNum = 1,
           .maxArmyNum = 100,
           .maxLeaderPower = 4,
           .cities = {city},
           .campId = 2};
  return Encode(Changed());
}

Task SynRoleInfoHandle::SendChanges() {
  co_await Frames(3);
  while (true) {
    co_await Until([this] { return _isDirty; });
    // Cleared before sending, so that a change made from here on raises it again. Changes made
    // before the task wakes go out together in one message.
    _isDirty = false;
    TeachBattleManager::SendProtocol<ls::protocol::login::SynRoleInfo>(*_data);
  }
}

// Throws when there is no role yet, and then leaves the flag down, so `SendChanges` can rely on a
// record being there.
ls::protocol::login::SynRoleInfo::Data& SynRoleInfoHandle::Changed() {
  auto& role = _data.value();
  _isDirty = true;
  return role;
}

// Looks in the first city only; no role, no city or no such stock all count as 0.
int32_t SynRoleInfoHandle::InCity(int32_t resource) const {
  const auto* stock = _data && !_data->cities.IsEmpty() ? _data->cities.First().resMap.Find(resource) : nullptr;
  return stock ? stock->num : 0;
}

void SynRoleInfoHandle::ReduceInCity(int32_t resource, int32_t amount) {
  if (auto& cities = Changed().cities; !cities.IsEmpty()) cities.First().resMap.GetOrAdd(resource).num -= amount;
}

}  // namespace kx
