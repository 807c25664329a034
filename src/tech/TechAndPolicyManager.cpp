/*
 * Keeps what the role has of both kinds of cards, with their offers, and turns this into hints and
 * labels. Replies from the lobby reach the listeners set in Wake, overwrite one of two decks and
 * then raise an event; the static getters read the same decks at any time. An offer reply
 * refreshes the hints before its event goes out. Each hint joins a flag of the class to a stored
 * day, so following it silences it until the day changes or the lobby announces new offers.
 */
#include "tech/TechAndPolicyManager.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/Preference.hpp"
#include "base/clock.hpp"
#include "config/kinds.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/policy.hpp"
#include "protocol/lobby/role.hpp"
#include "protocol/ls/login.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/ResourceLoader.hpp"
#include "resources/client_settings.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using lobby::protocol::common::LobbySynPoolRep;
using lobby::protocol::gang::LobbyTechInfoLevelUpRep;
using lobby::protocol::gang::LobbyTechInfoTreeRep;
using lobby::protocol::gang::LobbyTechInfoTreeReq;
using lobby::protocol::policy::LobbyLearnPolicyRep;
using lobby::protocol::policy::LobbyShowPolicyTreeRep;
using lobby::protocol::policy::LobbyShowPolicyTreeReq;
using lobby::protocol::role::LobbyRoleFreeLimitOrDiscountRep;
using lobby::protocol::role::LobbyRoleFreeLimitOrDiscountReq;
using lobby::protocol::role::PTData;
using Manager = TechAndPolicyManager;

/// All that is known of one kind of cards.
struct Deck {
  // Empty until a tree reply comes. A level-up reply replaces an existing tree but never creates
  // one, and Clear leaves it alone.
  std::optional<CardTree> tree;
  std::vector<FreeLimitInfo> frees;
  std::vector<SaleInfo> sales;
};
auto& techDeck = PerWorld<Deck>();
auto& policyDeck = PerWorld<Deck>();
auto& wereOffersAsked = PerWorld<bool>();

Deck& DeckOf(CardKind kind) { return kind == CardKind::Tech ? techDeck : policyDeck; }

// The pointer reaches into the list itself, so it holds only until TakeOffers refills that list.
// Null when no offer has the id.
template <class Offer>
Offer* OfferFor(std::vector<Offer>& offers, int32_t id) {
  const auto found = std::ranges::find(offers, id, &Offer::_id);
  return found == offers.end() ? nullptr : &*found;
}

// Finds sales that have ended or whose card was unlocked too, since it doesn't ask IsOpen. An id
// in both lists gives the technology's sale.
const SaleInfo* SaleOfCard(int32_t id) {
  const SaleInfo* sale = OfferFor(techDeck.sales, id);
  return sale ? sale : OfferFor(policyDeck.sales, id);
}

// Replaces both lists instead of merging, so an offer that the reply leaves out is gone. Each new
// offer starts locked, even if Unlock was called on the one before it. Empty maps just clear the
// kind, as Clear does.
void TakeOffers(CardKind kind, const Map<int32_t, PTData>& frees, const Map<int32_t, PTData>& sales) {
  Deck& deck = DeckOf(kind);
  deck.frees.clear();
  deck.sales.clear();
  for (const auto& [id, period] : frees) deck.frees.push_back({{id, period.level, period.endTime}});
  for (const auto& [id, period] : sales) {
    const auto card = FindCard(ResourceLoader::ConfigSets(), kind, id);
    deck.sales.push_back({{id, period.level, period.endTime}, period.discount, kind, card ? card->itemId : 0});
  }
}

/// Decodes the pictures of all cards, one a frame, so that the window that is full of them opens at once.
Task PreparePictures() {
  // The tables read below come from the same loader, so nothing may be asked of it earlier.
  co_await Until(&ResourceLoader::IsReady);
  std::vector<Card> cards = AllCards(ResourceLoader::ConfigSets(), CardKind::Tech);
  std::ranges::copy(AllCards(ResourceLoader::ConfigSets(), CardKind::Policy), std::back_inserter(cards));
  for (const Card& card : cards) {
    GoodsManager::GetGoodsTexture(card.itemId);
    co_await NextFrame();
  }
}

// 0 for goods that the tables don't hold: SetTechUI then hides its widgets, and SetPolicyUI leaves
// the sprite as it was.
int32_t QualityOfGoods(int32_t goodsId) {
  const path::Goods* goods = ResourceLoader::ConfigSets().GetConfig<path::TGoods>().Get(goodsId);
  return goods ? goods->quality : 0;
}

/// A blue marker that stays away for the rest of the day (UTC) once the player has followed it.
struct Hint {
  // Refers to the manager's own flag, so that a const Hint can switch it and Set can tell by the
  // address which hint it is.
  bool& isOn;
  const char* key;

  // Equals no day that Today gives, so a hint that was never followed can be offered.
  static constexpr int32_t NEVER = -1;
  static int32_t Today() { return Date(Clock::UtcNow()).day; }
  // Each role has its own entry: role 42 with "free_tech_day" uses "free_tech_day42". It is built
  // at every call and so goes by the role that is current then.
  Preference<int32_t> FollowedOn() const {
    return Preference<int32_t>(key + std::to_string(GameLobbyManager::EnterBattleData.roleId), NEVER);
  }

  void Set(bool value) const {
    // Done even if the flag was on already, so a new round of free technologies moves the window
    // again.
    if (value && &isOn == &Manager::blueFreeTech) Manager::refreshFreeTechPos = true;
    // The exchange gives the old value, so listeners hear of real changes only; setting true twice
    // tells them once.
    if (std::exchange(isOn, value) != value) Manager::SaleOrFreeChangeFunc();
  }
  // On a day when the hint was followed this does nothing, as Follow has switched it off already.
  // Otherwise the flag takes the reason as it is, and so also goes out when the last offer has
  // ended.
  void Offer(bool hasReason) const {
    if (FollowedOn().Get() != Today()) Set(hasReason);
  }
  // The day is stored only if the hint was on. Opening the window without a hint must not silence
  // one that comes later that day.
  void Follow() const {
    if (isOn) FollowedOn() = Today();
    Set(false);
  }
  // Forgets the day but leaves the flag; the next Offer decides whether the hint lights up.
  void Renew() const { FollowedOn() = NEVER; }
};

const Hint FREE_TECH_HINT{Manager::blueFreeTech, "free_tech_day"};
const Hint FREE_POLICY_HINT{Manager::blueFreePolicy, "free_police_day"};
const Hint BATTLE_POLICY_HINT{Manager::blueBattleFreePolicy, "free_police_battle_day"};
const Hint SALE_HINT{Manager::blueSaleActivity, "sale_day"};

}  // namespace

int32_t CardTree::LevelOf(int32_t id) const {
  const int32_t* level = levels.Find(id);
  return level ? *level : 0;
}

int32_t CardTree::CountOf(int32_t goodsId) const {
  const float* count = goods.Find(goodsId);
  // Written as a negation so that NaN gives 0 too, like a missing or negative amount; converting
  // it to an integer would be undefined.
  if (!count || !(*count > 0)) return 0;
  // A float skips whole numbers above 2^24. The role knows its money exactly, as long as both mean the same sum.
  const int32_t money = GameLobbyManager::RoleData.money;
  // With 16777217 in gold the lobby's float says 16777216. The role's money, cast to float, gives
  // the same, so the exact 16777217 is returned. If the money were 16777300, the two would differ
  // and the lobby's amount would count.
  if (goodsId == Good::GOLD && static_cast<float>(money) == *count) return money;
  // A double holds INT32_MAX exactly, so an amount of 3e9 becomes 2147483647 instead of
  // overflowing the cast.
  return static_cast<int32_t>(std::min<double>(*count, INT32_MAX));
}

// What the lobby tells.

template <CardKind kind, class Reply>
void TechAndPolicyManager::OnTreeRep(const Reply& reply) {
  // Each kind has its own order, so a step in policies doesn't discard a technology tree.
  if ((kind == CardKind::Tech ? _techOrder : _policyOrder).IsLate()) return;
  // Bound by position: the reply must hold the levels first and the goods second.
  const auto& [levels, goods] = reply;
  // Stored before the event, so that listeners may already use the getters. They get a reference
  // to the stored tree, not a copy.
  const CardTree& tree = DeckOf(kind).tree.emplace(CardTree{levels, goods});
  (kind == CardKind::Tech ? OnTechChange : OnPolicyDataChange)(tree);
}

template <CardKind kind, class Reply>
void TechAndPolicyManager::OnLevelUpRep(const Reply& reply) {
  const auto& [result, levels, goods] = reply;
  // Any result but 0 is an error: the player sees it, the deck stays as it was and no event goes
  // out.
  if (result != 0) return ErrCodeManager::ShowServerError(result, false);
  GameUtils::SynPlayerGem(true);  // of gold, only the lobby knows
  std::optional<CardTree>& tree = DeckOf(kind).tree;
  if (!tree) return;
  (kind == CardKind::Tech ? _techOrder : _policyOrder).Outdate();  // a tree from before this step would take it back
  *tree = {levels, goods};
  (kind == CardKind::Tech ? OnTechLevelUpChange : OnPolicyDataLevelUpChange)(*tree);
  ReqSynUpgrade(kind);
}

template <class Reply>
void TechAndPolicyManager::OnGetSaleOrFreeLimitInfos(const Reply& reply) {
  using Type = SaleOrFreeLimiteMsgType;
  const auto type = static_cast<Type>(reply.type);
  const bool hasTechs = type == Type::Tech || type == Type::All;
  const bool hasPolicies = type == Type::Policy || type == Type::All;
  if (!hasTechs && !hasPolicies) return;
  // Only the kinds that the type names are replaced; a reply of type 2 leaves the policy lists
  // alone.
  if (hasTechs) TakeOffers(CardKind::Tech, reply.freeLimitTechMap, reply.discountTechMap);
  if (hasPolicies) TakeOffers(CardKind::Policy, reply.freeLimitPolicyMap, reply.discountPolicyMap);
  // Comes before the event, so that its listeners find the new flags.
  FreshBlueTishi();
  OnOffersChange(type);
}

template <class Reply>
void TechAndPolicyManager::OnLobbySynPoolRep(const Reply& reply) {
  using Type = SaleOrFreeLimiteMsgType;
  if (reply.SaleType() == 0) return;
  const auto changed = static_cast<Type>(reply.SaleType());
  // Put as exclusions so that All takes both branches: 3 is neither Tech nor Policy, and all three
  // free hints are renewed. The sale hint keeps its day.
  if (changed != Type::Tech) {
    FREE_POLICY_HINT.Renew();
    BATTLE_POLICY_HINT.Renew();
  }
  if (changed != Type::Policy) FREE_TECH_HINT.Renew();
  // The reply ends in FreshBlueTishi, so the days must be forgotten by then, or hints followed
  // today would stay dark.
  SendGetSaleOrFreeLimitInfos(changed, false);
}

COMPONENT(TechAndPolicyManager) {}

void TechAndPolicyManager::Wake() {
  using enum CardKind;
  // The handlers are shared, and the kind is fixed here. A reply paired with the wrong kind would
  // still compile, but fill the other deck.
  SocketWorker::AddProtListener<LobbyTechInfoTreeRep>(this, &Self::OnTreeRep<Tech, LobbyTechInfoTreeRep::Data>);
  SocketWorker::AddProtListener<LobbyTechInfoLevelUpRep>(this,
                                                         &Self::OnLevelUpRep<Tech, LobbyTechInfoLevelUpRep::Data>);
  SocketWorker::AddProtListener<LobbyShowPolicyTreeRep>(this, &Self::OnTreeRep<Policy, LobbyShowPolicyTreeRep::Data>);
  SocketWorker::AddProtListener<LobbyLearnPolicyRep>(this, &Self::OnLevelUpRep<Policy, LobbyLearnPolicyRep::Data>);
  SocketWorker::AddProtListener<LobbyRoleFreeLimitOrDiscountRep>(
      this, &Self::OnGetSaleOrFreeLimitInfos<LobbyRoleFreeLimitOrDiscountRep::Data>);
  SocketWorker::AddProtListener<LobbySynPoolRep>(this, &Self::OnLobbySynPoolRep<LobbySynPoolRep::Data>);
  // Only open offers count: a card whose free time is over, or that was unlocked since, isn't free
  // to the monitor.
  Monitor::IsFreelimit = [](int32_t id) { return GetFreelimitInfoById(id) != nullptr; };
  Run(PreparePictures());
}

// Levels.

void TechAndPolicyManager::RequestTechData() {
  // The answer is taken up by OnTreeRep, through the listener from Wake.
  Request<LobbyTechInfoTreeReq, LobbyTechInfoTreeRep>(Instance().Get(), {}, {.isMasked = false, .isRepeated = true});
}

void TechAndPolicyManager::RequestTree(CardKind kind) {
  if (kind == CardKind::Tech) {
    Request<LobbyTechInfoTreeReq, LobbyTechInfoTreeRep>(Instance().Get(), {}, {.isRepeated = true});
  } else {
    Request<LobbyShowPolicyTreeReq, LobbyShowPolicyTreeRep>(Instance().Get(), {}, {.isRepeated = true});
  }
}

const std::optional<CardTree>& TechAndPolicyManager::Tree(CardKind kind) { return DeckOf(kind).tree; }

// Policies come first, and by Contains, so that a policy stored at level 0 answers 0 and isn't
// looked for among the technologies.
int32_t TechAndPolicyManager::GetTechAndPolicyLevel(int32_t id) {
  if (policyDeck.tree && policyDeck.tree->levels.Contains(id)) return policyDeck.tree->LevelOf(id);
  return techDeck.tree ? techDeck.tree->LevelOf(id) : 0;
}

// The tab must be the card's own kind; an id not found under it gives false.
bool TechAndPolicyManager::GetTechAndPoliceCanDiamondUnlock(int32_t id, CardKind tab) {
  const auto card = FindCard(ResourceLoader::ConfigSets(), tab, id);
  return card && card->unlockByDiamond;
}

bool TechAndPolicyManager::GetTechAndPoliceCanDiamondLevelUp(int32_t id, CardKind tab) {
  const auto card = FindCard(ResourceLoader::ConfigSets(), tab, id);
  return card && card->levelUpByDiamond;
}

// These numbers, 1 for technologies and 0 for policies, aren't those of SaleOrFreeLimiteMsgType,
// so one can't be cast to the other.
void TechAndPolicyManager::ReqSynUpgrade(CardKind kind) {
  if (GameUtils::IsInBattle()) Tell<ls::protocol::login::LogicSyncReq>({.type = kind == CardKind::Tech ? 1 : 0});
}

// Offers.

void TechAndPolicyManager::InitSale() {
  // Marked before the answer is in, so calls made meanwhile send nothing. A failure clears the
  // mark, and the next call tries again.
  if (std::exchange(wereOffersAsked, true)) return;
  Request<LobbyRoleFreeLimitOrDiscountReq, LobbyRoleFreeLimitOrDiscountRep>(
      Instance().Get(), {.type = static_cast<int32_t>(SaleOrFreeLimiteMsgType::All)})
      .Else([](int32_t) { wereOffersAsked = false; });
}

// Asks every time, whatever InitSale has marked.
void TechAndPolicyManager::SendGetSaleOrFreeLimitInfos(SaleOrFreeLimiteMsgType type, bool needWait) {
  Request<LobbyRoleFreeLimitOrDiscountReq, LobbyRoleFreeLimitOrDiscountRep>(
      Instance().Get(), {.type = static_cast<int32_t>(type)}, {.isMasked = needWait, .isRepeated = true});
}

// Lets InitSale ask again. The trees, the hint flags and the stored days stay, and no event is
// raised.
void TechAndPolicyManager::Clear() {
  wereOffersAsked = false;
  TakeOffers(CardKind::Tech, {}, {});
  TakeOffers(CardKind::Policy, {}, {});
}

const std::vector<FreeLimitInfo>& TechAndPolicyManager::GetTechFrees() { return techDeck.frees; }
const std::vector<FreeLimitInfo>& TechAndPolicyManager::GetPolicyFrees() { return policyDeck.frees; }
const std::vector<SaleInfo>& TechAndPolicyManager::GetTechSales() { return techDeck.sales; }
const std::vector<SaleInfo>& TechAndPolicyManager::GetPolicySales() { return policyDeck.sales; }

// A technology offer that isn't open doesn't end the search; the policies are still looked at. The
// pointer holds until new offers come.
const FreeLimitInfo* TechAndPolicyManager::GetFreelimitInfoById(int32_t id) {
  for (Deck* deck : {&techDeck, &policyDeck}) {
    if (const FreeLimitInfo* free = OfferFor(deck->frees, id); free && free->IsOpen()) return free;
  }
  return nullptr;
}

// The end time is given even when the offer is over. Without an offer both members stay 0.
TechAndPolicyManager::FreeUse TechAndPolicyManager::GetFreeTimeAndLevelById(int32_t id) {
  if (const auto* free = OfferFor(techDeck.frees, id))
    return {free->_endTime, free->GetIsFinished() ? 0 : free->_level};
  if (const auto* free = OfferFor(policyDeck.frees, id)) return {free->_endTime, free->_level};
  return {};
}

int64_t TechAndPolicyManager::GetSaleTimeById(int32_t id) {
  const SaleInfo* sale = SaleOfCard(id);
  return sale ? sale->_endTime : 0;
}

// FULL_PRICE, not 0, stands for no sale.
int32_t TechAndPolicyManager::GetSalePercentById(int32_t id) {
  const SaleInfo* sale = SaleOfCard(id);
  return sale ? sale->_salePercent : FULL_PRICE;
}

bool TechAndPolicyManager::GetHasFreeTech() { return std::ranges::any_of(techDeck.frees, &CardOffer::IsOpen); }
bool TechAndPolicyManager::GetHasFreePolicy() { return std::ranges::any_of(policyDeck.frees, &CardOffer::IsOpen); }
bool TechAndPolicyManager::GetHasSaleTech() { return std::ranges::any_of(techDeck.sales, &CardOffer::IsOpen); }

std::vector<SaleInfo> TechAndPolicyManager::GetSaleActiveInfos() {
  std::vector<SaleInfo> sales;
  for (const Deck* deck : {&techDeck, &policyDeck}) {
    for (const SaleInfo& sale : deck->sales) {
      // While a deck has no tree, its cards count as not owned, so their sales show before the
      // levels are known.
      if (sale.IsOpen() && (!deck->tree || deck->tree->LevelOf(sale._id) < 1)) sales.push_back(sale);
    }
  }
  return sales;
}

int32_t TechAndPolicyManager::GetSaleActivityTabSort() {
  constexpr int32_t USUAL_PLACE = 200;
  const int32_t place = ClientNumber("eSaleActivityOrder", 0);
  // 0 counts as not set, so the setting can't put the tab at 0.
  return place != 0 ? place : USUAL_PLACE;
}

int32_t TechAndPolicyManager::GetSaleActivityTabJiaobiao() { return ClientNumber("eSaleActivityTab", 0); }

void TechAndPolicyManager::UnLockTechAndPolice(int32_t id) {
  // A card can be free and on sale at once, so all four lists are searched; null marks those
  // without it.
  CardOffer* const offers[] = {OfferFor(techDeck.frees, id), OfferFor(techDeck.sales, id),
                               OfferFor(policyDeck.frees, id), OfferFor(policyDeck.sales, id)};
  if (std::ranges::none_of(offers, std::identity())) return;
  for (CardOffer* offer : offers) {
    if (offer) offer->Unlock();
  }
  // Other cards may still be free, so a hint goes out only with the last open offer, which needs
  // the Unlock calls above. Set is used and not Follow: no day is stored, and new offers can light
  // the hint again today.
  if (blueFreeTech && !GetHasFreeTech()) FREE_TECH_HINT.Set(false);
  if (blueFreePolicy && !GetHasFreePolicy()) {
    FREE_POLICY_HINT.Set(false);
    BATTLE_POLICY_HINT.Set(false);
  }
}

// Hints.

void TechAndPolicyManager::FreshBlueTishi() {
  FREE_TECH_HINT.Offer(GetHasFreeTech());
  // Both policy hints have the same reason but separate days, so following the one in the lobby
  // leaves the one for battles lit.
  FREE_POLICY_HINT.Offer(GetHasFreePolicy());
  BATTLE_POLICY_HINT.Offer(GetHasFreePolicy());
  // Sales of cards that the player owns are no reason for this hint.
  SALE_HINT.Offer(!GetSaleActiveInfos().empty());
}

void TechAndPolicyManager::ClickedLobbyTech() { FREE_TECH_HINT.Follow(); }
void TechAndPolicyManager::ClickedLobbyPolicy() { FREE_POLICY_HINT.Follow(); }
void TechAndPolicyManager::ClickedBattlePolicy() { BATTLE_POLICY_HINT.Follow(); }
void TechAndPolicyManager::ClicedSaleActivity() { SALE_HINT.Follow(); }

// Levels on the pictures of troops and policies.

void TechAndPolicyManager::SetTechUI(int32_t techLevel, int32_t quality, const Ref<Label>& level,
                                     const Ref<SpriteWidget>& spQuality) {
  // With one widget missing, the other is left as it is.
  if (!level || !spQuality) return;
  const bool isShown = techLevel >= 1 && quality >= 1 && !GameLobbyManager::IsTeachBattle;
  level->GetObject().SetActive(isShown);
  spQuality->GetObject().SetActive(isShown);
  if (!isShown) return;
  level->SetText(std::to_string(techLevel));
  spQuality->SetSprite(Format("flag_quality_{0}", quality));
}

// A weapon without a card gets quality 0, which hides both widgets.
void TechAndPolicyManager::SetTechUI(int32_t techLevel, const Ref<Label>& level, const Ref<SpriteWidget>& spQuality,
                                     int32_t weaponId) {
  const auto card = FindCard(ResourceLoader::ConfigSets(), CardKind::Tech, weaponId);
  SetTechUI(techLevel, card ? QualityOfGoods(card->itemId) : 0, level, spQuality);
}

void TechAndPolicyManager::SetTechUI(int32_t weaponId, const Ref<Label>& level, const Ref<SpriteWidget>& spQuality) {
  const int32_t* owned = techDeck.tree ? techDeck.tree->levels.Find(weaponId) : nullptr;
  // A level in the tree goes before the free one. For a card that isn't in it, a free level of 3
  // shows 3; without an offer the 0 is raised to 1, so the flag still appears.
  SetTechUI(std::max(1, owned ? *owned : GetFreeTimeAndLevelById(weaponId).freeLevel), level, spQuality, weaponId);
}

void TechAndPolicyManager::SetPolicyUI(int32_t policyId, const Ref<Label>& level, const Ref<SpriteWidget>& quality) {
  const int32_t* learnt = policyDeck.tree ? policyDeck.tree->levels.Find(policyId) : nullptr;
  if (!learnt) return;
  level->SetText(std::to_string(*learnt));
  // The policy's id serves as the goods id here, while a technology goes through its card's
  // itemId.
  if (const int32_t grade = QualityOfGoods(policyId)) quality->SetSprite(Format("flag_quality_{0}", grade));
}

}  // namespace kx
