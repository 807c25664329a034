/*
 * Shows what the alliance's workshop can make and the player's own orders, and sends new orders
 * and cancellations. OnReply keeps the reply in _data, from which the product rows take level,
 * contribution and queue. Orders aren't changed locally: after a purchase or cancellation the
 * workshop is requested again. An order whose countdown ends does the same without the mask.
 */
#include "alliance/membership.hpp"
#include "alliance/widgets/goods_cell.hpp"
#include "app/Utility.hpp"
#include "base/format.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/lists/ShownList.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {

using namespace lobby::protocol::gang;

/// The alliance's workshop, which makes things for members who have contributed to it.
class PanelGangWorkshop : public Component {
  COMPONENT_CLASS(PanelGangWorkshop);

  void Wake() override;
  void Start() override { RequestWorkshop(true); }
  void RequestWorkshop(bool isMasked);
  void OnReply(const BuyGangTechInfoRes::Data& reply);
  void OnOrdersChanged();
  void OnMakeClick(Ref<Object> button);
  void OnCancelClick(Ref<Object> button);
  void Cancel(int32_t goods);
  void OnClose() { ClosePopup(this); }

  Ref<PanelScrollView> _list;
  Ref<Label> _contribution, _orderCount;
  Ref<Object> _orders, _order, _noOrders;
  ShownList<GangTechInfo> _products;
  // The order of ownList is also the order of the cells, on which OnCancelClick relies.
  BuyGangTechInfoRes::Data _data;
};

COMPONENT(PanelGangWorkshop) {
  Bind<&Self::_list, &Self::_contribution, &Self::_orderCount, &Self::_orders, &Self::_order, &Self::_noOrders,
       &Self::OnMakeClick, &Self::OnCancelClick, &Self::OnClose>(type);
}

void PanelGangWorkshop::Wake() {
  _products.Bind(_list, [this](const Ref<Object>& row, const GangTechInfo& product) {
    const bool isUnlocked = _data.buildLevel >= product.level;
    ShowGoodsIn(row, product.id, 1);
    WriteIn(row, "time", Utility::SecondsToTimeLeftString(static_cast<double>(product.time)));
    // Red begins only above the player's contribution; a price equal to it stays white and can be
    // paid.
    WriteIn(row, "price", std::to_string(product.cost))
        ->SetColor(product.cost > _data.contributions ? UIManager::ColorRed() : UIManager::ColorWhite());
    WriteIn(row, "locked", isUnlocked ? "" : Format(Localization::Get("GANG_WORKSHOP_LEVEL"), product.level));
    row->FindDeep("make")->SetActive(isUnlocked);
    // Needs a free place as well: with 2 orders in a queue of 3 the button works, with 3 it
    // doesn't. std::cmp_less compares by value even when the two sides differ in signedness.
    row->FindDeep("make")->Get<Button>()->SetEnabled(product.cost <= _data.contributions &&
                                                     std::cmp_less(_data.ownList.Size(), _data.queueLength));
  });
}

void PanelGangWorkshop::RequestWorkshop(bool isMasked) {
  Request<BuyGangTechInfoReq, BuyGangTechInfoRes>(this, {.gangId = GameLobbyManager::RoleData.gangId},
                                                  {.isMasked = isMasked, .isRepeated = true})
      .Then(&Self::OnReply)
      .Else(FollowGangRefusal);
}

void PanelGangWorkshop::OnReply(const BuyGangTechInfoRes::Data& reply) {
  // Stored before the lists are filled, because the row function bound in Wake reads _data and
  // would otherwise judge products by the previous reply.
  _data = reply;
  _contribution->SetText(std::to_string(reply.contributions));
  _orderCount->SetText(Format("{0}/{1}", static_cast<int32_t>(reply.ownList.Size()), reply.queueLength));
  _noOrders->SetActive(reply.ownList.IsEmpty());
  FillRows(_orders, _order, reply.ownList, [this](const Ref<Object>& cell, const GangTechInfo& order) {
    ShowGoodsIn(cell, order.id, 1);
    // At least one second is counted, so an order reported with 0 left still leads to a new
    // request, but not to an immediate one after each reply.
    Countdown::Start(WriteIn(cell, "time", ""), static_cast<double>(std::max<int64_t>(order.time, 1)),
                     {this, [this] { RequestWorkshop(false); }});
  });
  _products.Update(reply.techList);
}

/// The home screen shows the contribution, too.
void PanelGangWorkshop::OnOrdersChanged() {
  RequestWorkshop(true);
  GameLobbyManager::RequestSynRoleInfo();
}

void PanelGangWorkshop::OnMakeClick(Ref<Object> button) {
  Request<LobbyGangBuyTechReq>(this, {.gangId = GameLobbyManager::RoleData.gangId, .techId = _products.Of(button).id})
      .Then(&Self::OnOrdersChanged)
      .Else([this](int32_t code) {
        FollowGangRefusal(code);
        // A refusal can mean that the shown contribution or queue is out of date, so it is loaded
        // again.
        RequestWorkshop(true);
      });
}

/// The server knows an order by its goods alone. Once the one that the question was about is finished, it would take
/// the next of the same kind, so the player's orders are asked for first.
void PanelGangWorkshop::OnCancelClick(Ref<Object> button) {
  // Only the goods' id is kept, because _data may be replaced while the question is open and the
  // row could then mean another order.
  const int32_t goods = _data.ownList[RowOf(button).value()].id;
  const auto countAlike = [goods](const BuyGangTechInfoRes::Data& data) {
    return std::ranges::count(data.ownList, goods, &GangTechInfo::id);
  };
  // The count of like orders is taken at the click and compared with the fresh reply. If 2 were
  // shown and 1 is left, one has finished and nothing is cancelled; if there are still 2, Cancel
  // goes ahead.
  const auto cancel = [=, this, shown = countAlike(_data)](const BuyGangTechInfoRes::Data& now) {
    // Draws the fresh list in both cases, so the message about a finished order appears beside the
    // current orders.
    OnReply(now);
    countAlike(now) < shown ? UIManager::ShowErrorMessage(Localization::Get("GANG_WORKSHOP_FINISHED")) : Cancel(goods);
  };
  // Runs from the confirmation, so the orders are fetched after the player has decided and not
  // while the question waits.
  const auto ask = [this, cancel] {
    Request<BuyGangTechInfoReq, BuyGangTechInfoRes>(this, {.gangId = GameLobbyManager::RoleData.gangId})
        .Then(cancel)
        .Else(FollowGangRefusal);
  };
  UIManager::Confirm(Localization::Get("GANG_WORKSHOP_CANCEL"), {this, ask}, Localization::Get("GANG_TIPS"));
}

void PanelGangWorkshop::Cancel(int32_t goods) {
  Request<LobbyGangCancelTechReq>(this, {.gangId = GameLobbyManager::RoleData.gangId, .techId = goods})
      .Then(&Self::OnOrdersChanged)
      .Else([this](int32_t) { RequestWorkshop(true); });
}

}  // namespace kx
