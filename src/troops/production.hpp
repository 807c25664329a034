#pragma once

#include <optional>
#include <string>

#include "app/session/SocketWorker.hpp"
#include "protocol/common.hpp"
#include "ui/UIManager.hpp"

/// What the windows of arsenals, depots and bases have in common.
namespace kx {

namespace path {
struct ArmyBuildingProduct;
}
struct PickInfo;

/// For requests that are answered by a building's new state: who listens to that ends the waiting.
template <class Request>
void SendAndWait(typename Request::Data data) {
  UIManager::BeginWaiting();
  SocketWorker::Send<Request>(std::move(data));
}

/// The object that a window is opened for; null where none is selected.
const PickInfo* SelectedObject();

struct BuildingKind {
  int32_t weaponType = 0, level = 0;
};
/// Of a building that is in view, or was picked on the buildings' page.
std::optional<BuildingKind> KindOfBuilding(const MapObjId& id);

/// Null for what forms no troops.
const path::ArmyBuildingProduct* FindBaseProduct(int32_t weaponType, int32_t level);
/// The places that the role's VIP level adds to a queue.
int32_t VipQueueBonus();
/// The level from which centres supply troops; 0 where the table doesn't tell.
int32_t SupplyOpenLevel();

/// The name of goods, and those of their large and small icon. Empty for unknown ones.
std::string NameOfGoods(int32_t goodsId);
std::string IconNameOfGoods(int32_t goodsId);
std::string SignOfGoods(int32_t goodsId);
/// The large icon of a kind of troop.
std::string IconNameOfTroop(int32_t weaponType);

int32_t AmountOf(const Map<int32_t, int32_t>& stock, int32_t goods);
/// "need/held", with the need in red where it is more than is held.
std::string NeedText(int64_t need, int32_t held);
/// "need/held", all in red where nothing would be left.
std::string SpendingText(int64_t need, int32_t held);
/// "1h5s": only the units that aren't 0, in letters that no language changes.
std::string CompactDuration(int64_t seconds);
std::string InRed(const std::string& text, bool isRed = true);

}  // namespace kx
