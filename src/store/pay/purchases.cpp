// The pay manager's purchases: the order, the receipt and the credit.

#include <algorithm>
#include <ranges>

#include "account/ChannelManager.hpp"
#include "analytics/Monitor.hpp"
#include "app/CommonConfig.hpp"
#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "resources/Downloads.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/pay/PayManager.hpp"
#include "store/pay/open_receipts.hpp"
#include "store/pay/panelOfficialPaySelect.hpp"
#include "ui/UIManager.hpp"

namespace kx {

using payCenter::protocol::PayOrderReq;
using payCenter::protocol::PayOrderRes;
using payCenter::protocol::PayTransactionValidateRes;

namespace {

constexpr const char* UNREADABLE = "the reply can't be read";

/// An order and its receipt are both answered or given up before the waiting mask gives up. An order that is answered
/// later isn't paid: by then the player may have placed another.
constexpr double ANSWER_SECONDS = 13;
static_assert(2 * ANSWER_SECONDS < UIManager::WAITING_SECONDS);

auto IsAnsweredOrLate(const web::Request& query) {
  return [&query, end = World::Current().GameTime() + ANSWER_SECONDS] {
    return query.IsDone() || World::Current().GameTime() > end;
  };
}

/// Why there is no reply; empty when there is one.
std::string ProblemOf(const web::Request& query) { return query.IsDone() ? query.Error() : "no answer in time"; }

PayOrderReq OrderOf(const GemItemBean& bean, const ProductInfo& product, const std::string& channel) {
  PayOrderReq order{.user_id = std::to_string(GameLobbyManager::EnterBattleData.userId),
                    .pay_channel_id = PayManager::GetChannelId(channel),
                    .currency = product.localCurrencyCode,
                    .price = PayManager::ParsePrice(product),
                    .item_id = bean.itemId,
                    .app_id = CommonConfig::Instance().PayAppId(),
                    .role_id = std::to_string(GameLobbyManager::EnterBattleData.roleId)};
  if (channel == "zhifubao" || channel == "weixin") order.var_str3 = bean.name;
  return order;
}

/// Why there is no order, when there is none.
std::optional<PayFinishedEventArgs> FailureOf(const std::string& problem, const std::optional<PayOrderRes>& reply) {
  if (!problem.empty()) return {{PayCode::Error_requestOrder_www, "#RequestOrder:" + problem}};
  if (!reply) return {{PayCode::Error_requestOrder_other, UNREADABLE}};
  if (reply->state_code == PayOrderRes::SUCCESS) return {};
  // 0 is a refusal here, and must not be taken for the code of success.
  const auto code = reply->state_code == 0 ? PayCode::Error_requestOrder_other : PayCode{reply->state_code};
  return {{code, reply->message}};
}

}  // namespace

void PayManager::Pay(const GemItemBean& bean, int32_t productNum, PayCallback callback) {
  const ProductInfo* product = ProductOf(bean);
  if (!product || !ChannelManager::Instance().GetIsOfficialPay()) return TruePay(bean, productNum, callback, "");
  const auto onChoice = [=, this](const std::string& method) {
    SetChannel(method);
    TruePay(bean, productNum, callback, method);
  };
  panelOfficialPaySelect::Open({this, onChoice}, bean.name, ToText(ParsePrice(*product)),
                               GameLobbyManager::EnterBattleData.userName.Verbatim());
}

void PayManager::TruePay(const GemItemBean& bean, int32_t productNum, PayCallback callback,
                         const std::string& channel) {
  const ProductInfo* product = ProductOf(bean);
  if (!_channel || !product) {
    const PayFinishedEventArgs failure{_channel ? PayCode::Error_invalidProducts : PayCode::Error_purchasedDisable};
    return callback ? callback(failure) : failure.ShowError();
  }
  UIManager::BeginWaiting(this);
  _awaitedOrder.clear();
  ResourceLoader::IsForceNoPause = true;  // the player may be away in the store
  Log::Info("#PayManager Pay...{}:{},itemId:{}", product->id, productNum, bean.itemId);
  _toBuy_gemItemBean = bean;
  _OnPayFinished = callback;
  PayOrderReq order = OrderOf(bean, *product, channel);
  _channel->DoOrder(order);
  Run(RequestOrder(order.ToJson(), {"", bean, std::move(callback)}, productNum));
}

Task PayManager::RequestOrder(std::string postData, Purchase purchase, int32_t productNum) {
  Log::Info("#PayManager RequestOrder...");
  const ProductInfo product = *ProductOf(purchase.item);
  const web::Fields form = {{"protocol", postData}};
  const auto query = Downloads::Client().PostForm(_orderUrl, form);
  co_await Until(IsAnsweredOrLate(*query));
  Log::Info("#PayManager Order Res...");

  const std::string problem = ProblemOf(*query);
  const auto reply = problem.empty() ? PayOrderRes::Read(query->Text()) : std::nullopt;
  if (const auto failure = FailureOf(problem, reply)) {
    Log::Info("#RequestOrder:{}:{}", NameOf(failure->code), failure->msg);
    ResourceLoader::IsForceNoPause = false;
    UIManager::EndWaiting(this);
    purchase.callback(*failure);
    co_return;
  }
  purchase.orderId = _awaitedOrder = reply->order_id;
  _purchases.push_back(purchase);
  Monitor::ChargeRequest({reply->order_id, purchase.item.nameCopy, ParsePrice(product), product.localCurrencyCode,
                          static_cast<double>(purchase.item.Diamonds()), ChannelManager::Instance().GetPayChannel()});
  _channel->DoPay(product.id, productNum, reply->order_id, *reply);
}

void PayManager::RequestValidateTransaction(const PayTransactionValidateReq& validateData,
                                            const std::string& userData) {
  if (_checking.insert(validateData.orderId).second) Run(ReqeustValidate(validateData, userData));
}

Task PayManager::ReqeustValidate(PayTransactionValidateReq validateData, std::string userData) {
  const int64_t roleId = GameLobbyManager::EnterBattleData.roleId;
  const std::string orderId = validateData.orderId, origin = "#transaction validate:";
  const OpenReceipts receipts(roleId);
  receipts.Add({validateData, userData});
  const web::Fields form = {{"protocol", validateData.ToJson()}, {"roleId", std::to_string(roleId)}};
  const auto query = Downloads::Client().PostForm(_validateUrl, form);
  co_await Until(IsAnsweredOrLate(*query));
  _checking.erase(orderId);

  const std::string problem = ProblemOf(*query);
  const auto reply = problem.empty() ? PayTransactionValidateRes::Read(query->Text()) : std::nullopt;
  if (!reply) {
    const std::string message = origin + (problem.empty() ? UNREADABLE : problem);
    Log::Error("{}", message);
    co_return Finish(orderId, {PayCode::Error_validateFailure_www, message});
  }
  const bool isValid = reply->state_code == PayTransactionValidateRes::SUCCESS;
  const PayFinishedEventArgs result{isValid ? PayCode::Success : PayCode::Error_validateFailure,
                                    isValid ? orderId : reply->message};
  Log::Info("{}{}:{}", origin, NameOf(result.code), result.msg);
  receipts.Remove(orderId);
  const bool usesOwnId = GameUtils::TryGetValueInGameJson<bool>("useClientPayTransactionId").has_value();
  if (_channel) _channel->DoFinishTransaction(usesOwnId ? userData : reply->transaction_id);
  Finish(orderId, result);
}

void PayManager::OnLobbySynPoolRep(const lobby::protocol::common::LobbySynPoolRep::Data& news) {
  const std::string session = news.sessionId;
  if (news.payItemId == -1 || session != GameLobbyManager::SessionId || session == "sessionError") return;
  // The credit may be of an earlier purchase. It ends only one of its own item, and none that the pay centre is about
  // to answer for.
  for (const Purchase& purchase : _purchases | std::views::reverse) {
    if (purchase.item.itemId != news.payItemId || _checking.contains(purchase.orderId)) continue;
    return Finish(std::string(purchase.orderId), {PayCode::Success, news.teachHost});
  }
  Monitor::ChargeSuccess(news.teachHost);
  GameUtils::SynPlayerGem(false);
}

void PayManager::OnPayFinished(const PayFinishedEventArgs& ea) {
  if (ea.code == PayCode::Success) return Finish(ea.msg, ea);
  const bool isOfProducts = ea.code == PayCode::Products || ea.code == PayCode::Error_invalidProducts ||
                            ea.code == PayCode::Error_requestProductsFailed;
  // A store's error names no order: it is of the one that the player is paying.
  Finish(isOfProducts || _purchases.empty() ? "" : std::string(_purchases.back().orderId), ea);
}

void PayManager::Finish(const std::string& orderId, PayFinishedEventArgs ea) {
  ResourceLoader::IsForceNoPause = false;
  Log::Info("#PayManager OnPayFinished:{}:{}", NameOf(ea.code), ea.msg);
  if (ea.code == PayCode::Products) return TakeProducts(ea);
  if (orderId == _awaitedOrder) UIManager::EndWaiting(this);

  const bool isPaid = ea.code == PayCode::Success;
  PayCallback callback = isPaid ? nullptr : _OnPayFinished;
  if (const auto open = std::ranges::find(_purchases, orderId, &Purchase::orderId); open != _purchases.end()) {
    callback = open->callback;
    ea.item = open->item;
    if (ea.code != PayCode::Error_validateFailure_www) _purchases.erase(open);
  }
  if (isPaid) Monitor::ChargeSuccess(orderId);
  if (callback) return callback(ea);
  if (isPaid) return GameUtils::SynPlayerGem(false);
  UIManager::ShowErrorMessage(ea.Text(), false);
}

}  // namespace kx
