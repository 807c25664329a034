#pragma once

#include <map>
#include <set>

#include "app/kx.hpp"
#include "protocol/lobby/common.hpp"
#include "store/pay/IPayChannel.hpp"

namespace kx {

/// The one way to buy with money. It knows the products and their prices, registers an order at the pay centre, has a
/// pay channel take the money, and tells the outcome once.
///
///     PayManager::Instance()->RequestProducts({this, &Self::OnPayFinished});
///     PayManager::Instance()->Pay(item, 1, {this, &Self::OnPayFinished});  // on a tap
///
///     void PanelPayStore::OnPayFinished(const PayFinishedEventArgs& ea) {
///       if (ea.code == PayCode::Products) return Show(PayManager::GetGemItemsByType(ProductType::Officer));
///       if (ea.code != PayCode::Success) return ea.ShowError();
///       Celebrate(ea.item);
///     }
///
/// Products go to all who have asked for them, the outcome of a purchase to whoever began it. A panel that has closed
/// hears nothing more, and needn't `Dispose`. Beside each price goes the piece `PayNote`, or `OfferNote` in a box.
class PayManager : public KeptSingleton<PayManager> {
  COMPONENT_CLASS(PayManager);

 public:
  enum class ProductType : int32_t { Gem, Officer, Lobby_gift, Battle_gift };
  using PayTransactionValidateReq = payCenter::protocol::PayTransactionValidateReq;

  /// After each sign-in. Receipts that the pay centre has not answered yet are shown to it again.
  void Init();

  // The products. After `Products`, all items that are left have a price.
  void RequestProducts(PayCallback callback);
  static const std::map<int32_t, GemItemBean>& MapGemItemBean() { return Instance()->_mapGemItemBean; }
  static const std::map<std::string, ProductInfo>& MapProductInfo() { return Instance()->_mapProductInfo; }
  static const std::vector<ProductInfo>& ProductInfoList() { return Instance()->_productInfoList; }
  static bool IsReady() { return !MapGemItemBean().empty(); }
  /// In the order of their ids.
  static std::vector<GemItemBean> GetGemItemsByType(ProductType type);
  /// Null while the store has named no price.
  static const ProductInfo* ProductOf(const GemItemBean& item);
  /// "USD 4.99"; empty without a price.
  static std::string PriceText(const GemItemBean& item);
  static double ParsePrice(const ProductInfo& pinfo);
  /// True only of the practice server, whose pay centre is on this machine.
  static bool IsForFree();
  /// What a box adds that sells this item: the diamonds that come with it, and that no money moves where that is so.
  static std::string OfferNote(const GemItemBean& item);
  /// Also for the gem shop that comes within another reply.
  void OnGetGemShopRep(const lobby::protocol::pay::GetGemShopRep::Data& data);

  // Purchases.
  /// Where there are several ways to pay, the player chooses first; if he doesn't, nobody is called.
  void Pay(const GemItemBean& bean, int32_t productNum, PayCallback callback);
  /// Under the waiting mask. `channel` names a way to pay, or is empty.
  void TruePay(const GemItemBean& bean, int32_t productNum, PayCallback callback, const std::string& channel);
  static const GemItemBean& ToBuy_gemItemBean() { return Instance()->_toBuy_gemItemBean; }
  /// Nobody waits for products any more.
  void Dispose() {
    _OnPayFinished = {};
    _awaitingProducts.clear();
  }

  // For pay channels and stores.
  Ref<IPayChannel> CurPayChannel() const { return _channel; }
  static std::string GetChannelId(const std::string& payChannel);
  void SetChannel(const std::string& payChannel);
  void SetChannel(const Ref<IPayChannel>& channel);
  void SetPayChannel(const Ref<IPayChannel>& channel) { _channel = channel; }
  void RegistPayChannel(const std::string& channelId, const std::string& className);
  template <class T>
  void RegistPayChannel(const std::string& channelId) {
    _mapPayChannel[channelId] = GetObject().Add<T>();
  }
  void OnPayFinished(const PayFinishedEventArgs& ea);
  /// "code:message", from a store that answers in texts.
  void PayChannelCallback(const std::string& text);
  /// Where the pay centre hears that an order is paid.
  const std::string& ValidateUrl() const { return _validateUrl; }
  void RequestValidateTransaction(const PayTransactionValidateReq& validateData, const std::string& userData);

 private:
  /// An order that the pay centre has registered. It is kept until it has failed, or until the player knows that it is
  /// paid and the lobby has told of its credit, in whatever order.
  struct Purchase {
    std::string orderId;
    GemItemBean item;
    PayCallback callback;
    bool isPaid = false;
    bool isCredited = false;
  };

  void Wake() override;
  void Start() override;
  void AddListener();
  void TakeProducts(const PayFinishedEventArgs& ea);
  void TellProducts(const PayFinishedEventArgs& ea);
  void OnLobbySynPoolRep(const lobby::protocol::common::LobbySynPoolRep::Data& news);
  /// Null when it is none that this client knows of.
  Purchase* FindCredited(int32_t itemId, const std::string& orderId);

  Task RequestOrder(std::string postData, Purchase purchase, int32_t productNum);
  Task ReqeustValidate(PayTransactionValidateReq validateData, std::string userData);
  /// Tells whoever began the purchase of this order; a success only once. A check that got no answer leaves it open.
  void Finish(const std::string& orderId, PayFinishedEventArgs ea);

  std::map<std::string, Ref<IPayChannel>> _mapPayChannel;  ///< by their ids at the pay centre
  Ref<IPayChannel> _channel;
  std::string _orderUrl, _validateUrl;

  std::map<int32_t, GemItemBean> _mapGemItemBean;
  std::vector<ProductInfo> _productInfoList;
  std::map<std::string, ProductInfo> _mapProductInfo;
  std::string _productsMessage;
  /// By ware: as the gem shop has them now, and as it had them when the store named its own.
  std::map<std::string, double> _shopPrices, _pricedShop;
  PayCallback _OnPayFinished;                  ///< of whoever asked for products, or began a purchase, last
  std::vector<PayCallback> _awaitingProducts;  ///< of all who have asked since products last came

  GemItemBean _toBuy_gemItemBean;
  std::vector<Purchase> _purchases;  ///< the latest one last
  std::string _awaitedOrder;         ///< what the player is paying; empty until it is registered
  std::set<std::string> _checking;   ///< orders whose receipt is with the pay centre now
};

using ProductType = PayManager::ProductType;

}  // namespace kx
