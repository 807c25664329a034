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
/// So long the lobby may tell of a credit for which the pay centre doesn't answer. In a battle it is polled every 15.
constexpr double NEWS_SECONDS = 16;
// An order takes up to 13 seconds and a receipt up to 16, because the wait for news counts from
// the sending of the receipt and includes its 13: at worst 29 together.
static_assert(ANSWER_SECONDS + NEWS_SECONDS < UIManager::WAITING_SECONDS);

// The end is fixed when the condition is built, so repeated checks don't push it back. The request
// is held by reference and must outlive the wait.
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
  // A state code of 1 gives no failure, 0 becomes Error_requestOrder_other, and any other number
  // is passed on as a PayCode with the reply's message.
  if (!problem.empty()) return {{PayCode::Error_requestOrder_www, "#RequestOrder:" + problem}};
  if (!reply) return {{PayCode::Error_requestOrder_other, UNREADABLE}};
  if (reply->state_code == PayOrderRes::SUCCESS) return {};
  // 0 is a refusal here, and must not be taken for the code of success.
  const auto code = reply->state_code == 0 ? PayCode::Error_requestOrder_other : PayCode{reply->state_code};
  return {{code, reply->message}};
}

}  // namespace

// Lets the player choose a method first where the game is paid directly. Without a product the
// choice is skipped, as TruePay reports that failure.
void PayManager::Pay(const GemItemBean& bean, int32_t productNum, PayCallback callback) {
  const ProductInfo* product = ProductOf(bean);
  if (!product || !ChannelManager::Instance().GetIsOfficialPay()) return TruePay(bean, productNum, callback, "");
  // Holds copies of the item and the callback, because the player chooses after this call has
  // returned.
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
  // Checked before the mask and the pause flag are set, so that this way out has nothing to undo.
  if (!_channel || !product) {
    const PayFinishedEventArgs failure{_channel ? PayCode::Error_invalidProducts : PayCode::Error_purchasedDisable};
    return callback ? callback(failure) : failure.ShowError();
  }
  UIManager::BeginWaiting(this);
  // Until the new order has its id, the end of an earlier one must not match in Finish and take
  // this mask away.
  _awaitedOrder.clear();
  ResourceLoader::IsForceNoPause = true;  // the player may be away in the store
  Log::Info("#PayManager Pay...{}:{},itemId:{}", product->id, productNum, bean.itemId);
  _toBuy_gemItemBean = bean;
  // Finish falls back on this for a failure that it can match to no purchase.
  _OnPayFinished = callback;
  PayOrderReq order = OrderOf(bean, *product, channel);
  _channel->DoOrder(order);
  Run(RequestOrder(order.ToJson(), {"", bean, std::move(callback)}, productNum));
}

// Takes its arguments by value, as it goes on after TruePay has returned. Only an order that is
// accepted in time enters _purchases and reaches the store.
Task PayManager::RequestOrder(std::string postData, Purchase purchase, int32_t productNum) {
  Log::Info("#PayManager RequestOrder...");
  // A copy, so that nothing points into the product list during the wait.
  const ProductInfo product = *ProductOf(purchase.item);
  const web::Fields form = {{"protocol", postData}};
  const auto query = Downloads::Client().PostForm(_orderUrl, form);
  co_await Until(IsAnsweredOrLate(*query));
  Log::Info("#PayManager Order Res...");

  const std::string problem = ProblemOf(*query);
  const auto reply = problem.empty() ? PayOrderRes::Read(query->Text()) : std::nullopt;
  // The order isn't in _purchases yet, so this path clears the pause flag and the mask itself
  // instead of going through Finish.
  if (const auto failure = FailureOf(problem, reply)) {
    Log::Info("#RequestOrder:{}:{}", NameOf(failure->code), failure->msg);
    ResourceLoader::IsForceNoPause = false;
    UIManager::EndWaiting(this);
    purchase.callback(*failure);
    co_return;
  }
  // Noted and listed before DoPay, so that a result that comes at once finds its purchase and ends
  // the right mask.
  purchase.orderId = _awaitedOrder = reply->order_id;
  _purchases.push_back(purchase);
  Monitor::ChargeRequest({reply->order_id, purchase.item.nameCopy, ParsePrice(product), product.localCurrencyCode,
                          static_cast<double>(purchase.item.Diamonds()), ChannelManager::Instance().GetPayChannel()});
  _channel->DoPay(product.id, productNum, reply->order_id, *reply);
}

void PayManager::RequestValidateTransaction(const PayTransactionValidateReq& validateData,
                                            const std::string& userData) {
  const std::string& orderId = validateData.orderId;
  // One check at a time for each order: a second receipt is dropped while the first is being
  // checked.
  if (!_checking.insert(orderId).second) return;
  const bool isKnown = std::ranges::find(_purchases, orderId, &Purchase::orderId) != _purchases.end();
  // It goes to the front because the latest purchase stands last, and OnPayFinished takes the last
  // unpaid one for the order being paid.
  if (!isKnown) _purchases.insert(_purchases.begin(), {orderId});  // of an earlier start
  Run(ReqeustValidate(validateData, userData));
}

// Has a receipt checked and finishes its order. The receipt is saved before it is sent and removed
// after a readable reply, whether that accepts or refuses it. Without such a reply it stays saved,
// unless the lobby names the order.
Task PayManager::ReqeustValidate(PayTransactionValidateReq validateData, std::string userData) {
  const int64_t roleId = GameLobbyManager::EnterBattleData.roleId;
  const std::string orderId = validateData.orderId, origin = "#transaction validate:";
  const OpenReceipts receipts(roleId);
  receipts.Add({validateData, userData});
  const web::Fields form = {{"protocol", validateData.ToJson()}, {"roleId", std::to_string(roleId)}};
  const auto query = Downloads::Client().PostForm(_validateUrl, form);
  const double end = World::Current().GameTime() + NEWS_SECONDS;
  co_await Until(IsAnsweredOrLate(*query));

  const std::string problem = ProblemOf(*query);
  const auto reply = problem.empty() ? PayTransactionValidateRes::Read(query->Text()) : std::nullopt;
  // Searches anew each time, since _purchases can change during the waits and a kept pointer could
  // dangle.
  const auto isCredited = [&] {
    return std::ranges::any_of(_purchases, [&](auto& open) { return open.orderId == orderId && open.isCredited; });
  };
  // Without a readable reply the lobby's news decides. A connection that fails after 2 seconds
  // leaves 14 more for it, a timeout at 13 leaves about 3.
  if (!reply) co_await Until([&] { return isCredited() || World::Current().GameTime() > end; });
  // Not before that wait: while the order is in _checking, OnLobbySynPoolRep marks the credit but
  // leaves the finishing to this coroutine.
  _checking.erase(orderId);
  if (!reply) {
    const std::string message = origin + (problem.empty() ? UNREADABLE : problem);
    Log::Error("{}", message);
    if (isCredited()) co_return Finish(orderId, {PayCode::Success, orderId});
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
  const std::string message = news.teachHost;
  OpenReceipts(GameLobbyManager::EnterBattleData.roleId).Remove(message);  // it may name the order
  if (Purchase* purchase = FindCredited(news.payItemId, message)) {
    purchase->isCredited = true;
    // Neither confirmed nor being checked: then the credit itself counts as the success and
    // finishes the order.
    const bool isOpen = !purchase->isPaid && !_checking.contains(purchase->orderId);
    // The id is copied because Finish erases the purchase that holds it.
    if (isOpen) return Finish(std::string(purchase->orderId), {PayCode::Success, message});
  }
  // A purchase that is credited while still being checked isn't paid yet, so it stays for
  // ReqeustValidate to find.
  std::erase_if(_purchases, [](const Purchase& purchase) { return purchase.isPaid && purchase.isCredited; });
  Monitor::ChargeSuccess(message);
  GameUtils::SynPlayerGem(false);
}

/// The lobby tells of each credit once, and names the order or only its item. Then it is first of all a purchase that
/// the pay centre has confirmed already, and next the one that it is checking, rather than one without an answer.
PayManager::Purchase* PayManager::FindCredited(int32_t itemId, const std::string& orderId) {
  const auto likeness = [&](const Purchase& purchase) {
    if (purchase.orderId == orderId) return 4;
    if (purchase.item.itemId != itemId || purchase.isCredited) return 0;
    return purchase.isPaid ? 3 : _checking.contains(purchase.orderId) ? 2 : 1;
  };
  const auto latest = _purchases | std::views::reverse;
  // The first of equals wins and the view runs backwards, so that is the latest. If an item was
  // bought twice, an earlier confirmed purchase (3) beats a later unanswered one (1); if both are
  // unanswered, the later is taken.
  const auto found = std::ranges::max_element(latest, {}, likeness);
  return found != latest.end() && likeness(*found) > 0 ? &*found : nullptr;
}

// Finds the order that a result belongs to. A success carries the order's id in msg, and a result
// about products gets an empty id.
void PayManager::OnPayFinished(const PayFinishedEventArgs& ea) {
  if (ea.code == PayCode::Success) return Finish(ea.msg, ea);
  const bool isOfProducts = ea.code == PayCode::Products || ea.code == PayCode::Error_invalidProducts ||
                            ea.code == PayCode::Error_requestProductsFailed;
  // A store's error names no order: it is of the one that the player is paying.
  const auto latest = _purchases | std::views::reverse;
  const auto open = std::ranges::find(latest, false, &Purchase::isPaid);
  Finish(isOfProducts || open == latest.end() ? "" : std::string(open->orderId), ea);
}

// The id must not refer into _purchases, since it is still read after the purchase has been
// erased.
void PayManager::Finish(const std::string& orderId, PayFinishedEventArgs ea) {
  ResourceLoader::IsForceNoPause = false;
  Log::Info("#PayManager OnPayFinished:{}:{}", NameOf(ea.code), ea.msg);
  if (ea.code == PayCode::Products) return TakeProducts(ea);
  // The end of another order, such as one from an earlier start, leaves the mask up.
  if (orderId == _awaitedOrder) UIManager::EndWaiting(this);

  const bool isPaid = ea.code == PayCode::Success;
  PayCallback callback = isPaid ? nullptr : _OnPayFinished;
  if (const auto open = std::ranges::find(_purchases, orderId, &Purchase::orderId); open != _purchases.end()) {
    // A success takes the callback out, because the purchase may stay listed and must not call it
    // again. A failure copies it, so that an order whose check went unanswered can still report a
    // later credit.
    callback = isPaid ? std::exchange(open->callback, {}) : open->callback;
    ea.item = open->item;
    const auto sold = _mapGemItemBean.find(ea.item.itemId);
    if (isPaid && sold != _mapGemItemBean.end()) ++sold->second.buyCount;  // until the lobby tells it
    open->isPaid |= isPaid;
    // A paid purchase stays until the lobby credits it, and one whose check got no readable reply
    // stays because the credit may still come. After any other result it is dropped.
    const bool isAwaited = isPaid ? !open->isCredited : ea.code == PayCode::Error_validateFailure_www;
    if (!isAwaited) _purchases.erase(open);
  }
  if (isPaid) Monitor::ChargeSuccess(orderId);
  if (callback) return callback(ea);
  if (isPaid) return GameUtils::SynPlayerGem(false);
  UIManager::ShowErrorMessage(ea.Text(), false);
}

}  // namespace kx
