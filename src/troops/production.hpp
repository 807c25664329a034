#pragma once

#include <optional>
#include <string>

#include "app/session/SocketWorker.hpp"
#include "protocol/common.hpp"
#include "ui/UIManager.hpp"

/// Helpers for the windows of arsenals, depots and bases.
namespace kx {

namespace path {
struct ArmyBuildingProduct;
}
struct PickInfo;

/// Sends a request under the waiting mask. The answer is a building's new state; who listens to it ends the waiting.
template <class Request>
void SendAndWait(typename Request::Data data) {
  UIManager::BeginWaiting();
  SocketWorker::Send<Request>(std::move(data));
}

/// The selected object, for which a window is opened; null when nothing is selected.
const PickInfo* SelectedObject();

struct BuildingKind {
  int32_t weaponType = 0, level = 0;
};
/// None unless the building is in view, or selected on the buildings' page of the home affairs.
std::optional<BuildingKind> KindOfBuilding(const MapObjId& id);

/// What a base of this kind and level can do; null when it forms no troops.
const path::ArmyBuildingProduct* FindBaseProduct(int32_t weaponType, int32_t level);
/// The number of places that the role's VIP level adds to a queue.
int32_t VipQueueBonus();
/// The level that a centre needs to supply troops; 0 when the table has none.
int32_t SupplyOpenLevel();

/// The name of goods, and the names of their large and their small icon. Empty for unknown goods.
std::string NameOfGoods(int32_t goodsId);
std::string IconNameOfGoods(int32_t goodsId);
std::string SignOfGoods(int32_t goodsId);
/// The name of the large icon of a kind of troop.
std::string IconNameOfTroop(int32_t weaponType);

int32_t AmountOf(const Map<int32_t, int32_t>& stock, int32_t goods);
/// "need/held", with the need in red when it exceeds what is held.
std::string NeedText(int64_t need, int32_t held);
/// "need/held", all of it in red when nothing would be left.
std::string SpendingText(int64_t need, int32_t held);
/// "1h5s": without the units that are 0, and the same in all languages.
std::string CompactDuration(int64_t seconds);
std::string InRed(const std::string& text, bool isRed = true);

}  // namespace kx
