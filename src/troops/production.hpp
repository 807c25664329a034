#pragma once

#include <optional>
#include <string>
#include <vector>

#include "protocol/common.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

/// Helpers for the windows of arsenals, depots and bases.
namespace kx {

namespace path {
struct ArmyBuildingProduct;
}
struct PickInfo;

/// Orders something of a building, under the waiting mask. What it answers is its new `State`, to which `owner` listens
/// anyway. Where only a result came, or none, `renew` asks for that state before the player can press anything.
template <class Req, class State, class Owner, class Renew>
void Order(Owner* owner, typename Req::Data data, Renew renew) {
  Request<Req, State>(owner, std::move(data)).Else([owner, renew](int32_t) { std::invoke(renew, owner); });
}
/// Asks for the state of a building, which the player waits for.
template <class Req, class State, class Owner>
void AskForState(Owner* owner, typename Req::Data data) {
  Request<Req, State>(owner, std::move(data), {.isRepeated = true});
}
/// The same when it has changed by itself. The player may be pressing something meanwhile.
template <class Req, class State, class Owner>
void FollowState(Owner* owner, typename Req::Data data) {
  Request<Req, State>(owner, std::move(data), {.isMasked = false, .isRepeated = true});
}
/// The same for a window that asks at all kinds of news. Who is refused has lost the building, or it lies in ruins,
/// which he reads: `isLost` keeps the window from asking again until a state comes.
template <class Req, class State, class Owner>
void FollowState(Owner* owner, typename Req::Data data, bool& isLost) {
  if (isLost) return;
  Request<Req, State>(owner, std::move(data), {.isMasked = false, .isRepeated = true}).Else([&isLost](int32_t) {
    isLost = true;
  });
}
/// Whether an answer is for another building than `id`. Some servers leave out which one it is for.
inline bool IsOfOther(const MapObjId& answered, const MapObjId& id) { return answered != MapObjId() && answered != id; }

/// The selected object, for which a window is opened; null when nothing is selected.
const PickInfo* SelectedObject();

struct BuildingKind {
  int32_t weaponType = 0, level = 0;
};
/// None unless the building is in view, or selected on the buildings' page of the home affairs.
std::optional<BuildingKind> KindOfBuilding(const MapObjId& id);
/// The buildings around the same centre, found in the same two ways.
std::vector<BuildingKind> BuildingsBeside(const MapObjId& id);

/// What a base of this kind and level can do; null when it forms no troops.
const path::ArmyBuildingProduct* FindBaseProduct(int32_t weaponType, int32_t level);
/// The lowest level at which such a base has a queue of this kind; -1 when none has.
int32_t FindOpenLevel(int32_t weaponType, int32_t path::ArmyBuildingProduct::*queue);
/// How many units such a base forms into one troop at a time; 0 when it forms none of them.
int32_t GetFormingLimit(int32_t baseType, int32_t level, int32_t weaponId);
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
