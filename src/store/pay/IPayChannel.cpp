/*
 * Gives pay channels a default product list at the lobby's prices, and routes a store's answer: a
 * payment goes to the channel's own validation, anything else straight to the callback that Init
 * has set.
 */
#include "store/pay/IPayChannel.hpp"

#include <algorithm>

#include "account/ChannelManager.hpp"
#include "store/pay/PayManager.hpp"

namespace kx {

void IPayChannel::DoFetchProducts(const std::vector<std::string>&) {
  Log::Info("DoFetchProducts");
  std::vector<ProductInfo> products;
  std::string text;
  for (const auto& [id, item] : PayManager::MapGemItemBean()) {
    const ProductInfo product{item.waresId, ToText(item.price), Currency()};
    // Several items may share a ware. The one with the lowest item id sets its price, so the text
    // and the list both name each ware once.
    if (std::ranges::count(products, product.id, &ProductInfo::id) > 0) continue;
    text += Format("{0}{1}:{2}:{3}", text.empty() ? "" : "#", product.id, product.localPrice, Currency());
    products.push_back(product);
  }
  _OnPayFinished({PayCode::Products, text, products});
}

void IPayChannel::OnPayChannelCallback(int32_t ret_code, const std::string& ret_msg) {
  const auto code = static_cast<PayCode>(ret_code);
  const bool isPaid = code == PayCode::Success;
  Log::Info("OnPayChannelCallback:{}:{}", NameOf(code), isPaid ? "" : ret_msg);  // a receipt is as good as money
  // The message is the transaction here, so no outcome is told yet.
  if (isPaid) return RequestValidateTransaction(ret_msg);
  _OnPayFinished({code, ret_msg});
}

std::string IPayChannel::GetPayChannel() const {
  // Not by way of the store's name, which some builds ask this channel for.
  const AppChannel* store = ChannelManager::Instance().GetAppChannel();
  return store ? store->payChannel : "unknown";
}

}  // namespace kx
