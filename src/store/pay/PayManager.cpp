// The pay manager's channels and products. Its purchases are in purchases.cpp.

#include "store/pay/PayManager.hpp"

#include <algorithm>

#include "account/ChannelManager.hpp"
#include "base/text.hpp"
#include "resources/Localization.hpp"
#include "store/pay/open_receipts.hpp"
#include "ui/Request.hpp"

namespace kx {

using lobby::protocol::pay::GetGemShopRep;
using lobby::protocol::pay::GetGemShopReq;

COMPONENT(PayManager) {}

// Init looks up the usual channel in the map that is filled here, so this has to run before it.
void PayManager::Wake() {
  for (const PayChannel& row : ChannelManager::Instance().GetPayChannels()) {
    RegistPayChannel(row.zulPayChannelId, row.className);
  }
}

void PayManager::Start() {
  // Fetches early only if nobody else has: a callback or a filled list means that a panel was
  // faster. The empty callback below keeps the request from masking the screen.
  if (_OnPayFinished || IsReady() || !GameLobbyManager::IsLogined()) return;
  Log::Info("#PayManager Start...");
  RequestProducts({});
}

void PayManager::Init() {
  Log::Info("#PayManager init...");
  const std::string channelId = GetChannelId(""), payServer = GameLobbyManager::RoleData.payServer;
  _orderUrl = Format("http://{0}/order/register", payServer);
  _validateUrl = Format("http://{0}/notify/{1}", payServer, channelId);
  // The first row of the table names the usual channel. This replaces the one that
  // RegistPayChannel or SetChannel had made current. If it isn't registered, Init ends before any
  // channel gets its callback, and no open receipt is sent.
  const auto usual = _mapPayChannel.find(channelId);
  _channel = usual == _mapPayChannel.end() ? nullptr : usual->second;
  if (!_channel) return Log::Error("channel doesn't exist! channelId = {}", channelId);

  for (const auto& [id, channel] : _mapPayChannel) channel->Init({this, &Self::OnPayFinished});
  AddListener();
  // Comes last, because an answer needs the channels' callbacks and the address set above.
  for (const OpenReceipt& open : OpenReceipts(GameLobbyManager::EnterBattleData.roleId).All()) {
    RequestValidateTransaction(open.receipt, open.userData);
  }
}

void PayManager::AddListener() {
  SocketWorker::AddProtListener<GetGemShopRep>(this, &Self::OnGetGemShopRep);
  SocketWorker::AddProtListener<lobby::protocol::common::LobbySynPoolRep>(this, &Self::OnLobbySynPoolRep);
}

// Channels.

void PayManager::RegistPayChannel(const std::string& channelId, const std::string& className) {
  // An unknown class and a component that is no pay channel both end as null, which is logged and
  // leaves the map alone.
  const auto* kind = engine::Type::Find(className);
  const Ref<Component> added = kind ? GetObject().Add(*kind) : nullptr;
  auto* channel = added ? dynamic_cast<IPayChannel*>(&*added) : nullptr;
  if (!channel) return Log::Error("there is no pay channel of the class {}", className);
  _mapPayChannel[channelId] = channel;
  // The first one registered serves until Init picks the usual one.
  if (!_channel) _channel = channel;
}

std::string PayManager::GetChannelId(const std::string& payChannel) {
  for (const PayChannel& row : ChannelManager::Instance().GetPayChannels()) {
    // An empty name matches the first row. A name that is in no row yields an id which SetChannel
    // normally won't find, so the current channel stays.
    if (payChannel.empty() || row.payChannel == payChannel) return row.zulPayChannelId;
  }
  return "UNKNOW";
}

void PayManager::SetChannel(const std::string& payChannel) {
  const auto found = _mapPayChannel.find(GetChannelId(payChannel));
  if (found != _mapPayChannel.end()) SetChannel(found->second);
}

void PayManager::SetChannel(const Ref<IPayChannel>& channel) {
  if (channel) _channel = channel;
}

void PayManager::PayChannelCallback(const std::string& text) {
  const size_t colon = text.find(':');
  // What has no code is an error: 0 would say that it is paid.
  const int32_t code = ParseOr<int32_t>(text.substr(0, colon), -1);
  // Only the first colon splits. "0:p:t:r:o" passes on 0 and "p:t:r:o", the form that
  // QuorvantisPayChannel reads; "abc" gives -1 and "NULL".
  if (_channel) _channel->OnPayChannelCallback(code, colon == text.npos ? "NULL" : text.substr(colon + 1));
}

// Products.

void PayManager::RequestProducts(PayCallback callback) {
  Log::Info("#PayManager RequestProducts...{}", callback ? "" : "OnPayFinished == null");
  // Done here as well as in Init, so that a fetch from Start hears its reply.
  AddListener();
  // The copy must be made before the next line moves the callback away. An empty one isn't queued,
  // but still replaces _OnPayFinished.
  if (callback) _awaitingProducts.push_back(callback);
  _OnPayFinished = std::move(callback);
  Request<GetGemShopReq, GetGemShopRep>(this, {}, {.isMasked = static_cast<bool>(_OnPayFinished), .isRepeated = true});
}

void PayManager::OnGetGemShopRep(const GetGemShopRep::Data& data) {
  _mapGemItemBean.clear();
  for (const GemItemBean& item : data.gemItems) _mapGemItemBean[item.itemId] = item;
  std::vector<std::string> wares;
  _shopPrices.clear();
  for (const auto& [id, item] : _mapGemItemBean) {
    // A ware enters the list once, with the price of its lowest item id, even if several items
    // share it.
    if (_shopPrices.emplace(item.waresId.Get(), item.price).second) wares.push_back(item.waresId);
  }

  const auto isPriced = [&](const std::string& ware) { return _mapProductInfo.contains(ware); };
  // The wares are distinct, so equal sizes and no missing ware mean the same set. The store is
  // asked again if it left a ware unpriced, or if the lobby changed a price, say from 6 to 8.
  // Otherwise its last message is repeated, and no item needs removing, as all have prices.
  const bool areAllPriced = wares.size() == _mapProductInfo.size() && std::ranges::all_of(wares, isPriced);
  if (areAllPriced && _shopPrices == _pricedShop) {
    return TellProducts({PayCode::Products, _productsMessage});
  }
  if (!_channel) return OnPayFinished({PayCode::Error_purchasedDisable, "there is no pay channel"});
  Log::Info("#PayManager Fetchproduts...");
  _channel->DoFetchProducts(wares);
}

void PayManager::TakeProducts(const PayFinishedEventArgs& ea) {
  _productsMessage = ea.msg;
  // Remembers which shop prices this answer belongs to, for the comparison in OnGetGemShopRep.
  _pricedShop = _shopPrices;
  _productInfoList = ea.state.value_or(std::vector<ProductInfo>());
  // A list in `state` wins; the text is split only without one. "a:4.99:USD#b:9.99:USD" gives two
  // products, and an entry with fewer than three parts is skipped.
  for (const std::string& entry : Split(ea.state ? "" : ea.msg, "#")) {
    if (const auto parts = Split(entry, ":"); parts.size() >= 3) {
      _productInfoList.push_back({parts[0], parts[1], parts[2]});
    }
  }
  _mapProductInfo.clear();
  for (const ProductInfo& product : _productInfoList) _mapProductInfo[product.id] = product;
  // ProductOf reads _mapProductInfo, so that map has to be filled first. If no item keeps a price,
  // IsReady turns false.
  std::erase_if(_mapGemItemBean, [](const auto& entry) { return !ProductOf(entry.second); });
  TellProducts(ea);
}

/// What nobody waits for goes to the last one all the same: the lobby has news about what he shows.
void PayManager::TellProducts(const PayFinishedEventArgs& ea) {
  // The queue is emptied before anyone is called. A callback that asks for products again thus
  // joins the next round and doesn't change the list being walked.
  const auto awaiting = std::exchange(_awaitingProducts, {});
  // Calls a copy, since the callback may replace _OnPayFinished while it runs.
  if (awaiting.empty()) return PayCallback{_OnPayFinished}(ea);
  for (const PayCallback& callback : awaiting) {
    Guard("products", [&] { callback(ea); });
  }
}

std::vector<GemItemBean> PayManager::GetGemItemsByType(ProductType type) {
  std::vector<GemItemBean> items;
  for (const auto& [id, item] : MapGemItemBean()) {
    if (item.type == static_cast<int32_t>(type)) items.push_back(item);
  }
  return items;
}

// The pointer leads into the map that TakeProducts clears, so it must not be kept beyond the next
// product answer.
const ProductInfo* PayManager::ProductOf(const GemItemBean& item) {
  const auto found = MapProductInfo().find(item.waresId);
  return found == MapProductInfo().end() ? nullptr : &found->second;
}

std::string PayManager::PriceText(const GemItemBean& item) {
  const ProductInfo* product = ProductOf(item);
  return product ? Format("{0} {1}", product->localCurrencyCode, product->localPrice) : "";
}

bool PayManager::IsForFree() {
  const std::string payServer = GameLobbyManager::RoleData.payServer;
  // An empty address counts as free too. The colon belongs to the prefix, so the local address
  // matches only with a port.
  return payServer.empty() || payServer.starts_with("127.0.0.1:");
}

std::string PayManager::OfferNote(const GemItemBean& item) {
  std::string note;
  if (item.Diamonds() > 0) note = "\n" + Format(Localization::Get("Pay_WithDiamonds"), item.Diamonds());
  if (IsForFree()) note += "\n\n" + Localization::Get("Pay_NoMoneyMoves");
  return note;
}

double PayManager::ParsePrice(const ProductInfo& pinfo) {
  // 4990000 micros give 4.99. Without them the store's text is parsed, and one that is no number
  // counts as 0.
  if (pinfo.priceAmountMicros != 0) return static_cast<double>(pinfo.priceAmountMicros) / 1e6;
  return ParseOr<double>(pinfo.localPrice, 0);
}

}  // namespace kx
