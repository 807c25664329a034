/*
 * Shows received things in one window or in a chain of them. EntriesOf makes a sorted list of a
 * server's reply, Init keeps the list, reports horns and diamonds and draws the entries, and OnOk
 * closes the window, runs the callback and asks for fresh data. The chain hangs on that callback:
 * for all pages but the last it opens the next one.
 */
#include "store/boxes/PanelGoodsResultShow.hpp"

#include <algorithm>

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/device/AudioManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "engine/motion/motions.hpp"
#include "resources/GoodsManager.hpp"
#include "store/boxes/PanelPart_Reward.hpp"
#include "store/wallet.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

constexpr size_t ENTRIES_IN_LINE = 5, ENTRIES_ON_PAGE = 10;
constexpr int32_t OFFICER_GOODS = 18;  // the type of these

// Null for officers and medals, whose ids belong to other tables, and for goods that the table
// doesn't have.
const path::Goods* GoodsOf(const ShowInfo& info) {
  return info.type == InfoType::Goods ? GoodsManager::GetTGoods().Get(info.id) : nullptr;
}

// Some goods concern officers as well, so the type of the entry alone doesn't decide.
bool ConcernsOfficers(const ShowInfo& info) {
  const auto* goods = GoodsOf(info);
  return info.type == InfoType::Officer || (goods && goods->goodsType == OFFICER_GOODS);
}

/// Officers and medals have no quality, and go before all goods.
int32_t Worth(const ShowInfo& info) {
  if (info.type != InfoType::Goods) return INT32_MAX;
  const auto* goods = GoodsOf(info);
  // Unknown goods count as quality 0 and so go behind those with a higher one.
  return goods ? goods->quality : 0;
}

/// One thing after the other comes up to its size.
void PopUpInTurn(const Object& shelf) {
  constexpr float SMALL = 0.5f, APART = 0.07f;
  float delay = 0.08f;
  for (const auto& entry : shelf.Children()) {
    // Hidden children are passed over without using up a delay: three visible entries start after
    // 0.08, 0.15 and 0.22 seconds.
    if (!entry->IsActiveSelf()) continue;
    entry->SetScale({SMALL, SMALL, 1});
    ScaleTo(entry, {1, 1, 1}, {.seconds = 0.28f, .curve = Curve::BackOut, .delay = delay});
    delay += APART;
  }
}

}  // namespace

COMPONENT(PanelGoodsResultShow) {
  Bind<&Self::_line, &Self::_scrollView, &Self::_listItem, &Self::_message, &Self::OnOk>(type);
}

void PanelGoodsResultShow::ShowSinglePageGetGoods(std::vector<ShowInfo> showInfoList, Callback<> callback,
                                                  std::string chestName) {
  OpenPopup<PanelGoodsResultShow>({.isDimming = false})->Init(std::move(showInfoList), std::move(callback), chestName);
}

void PanelGoodsResultShow::ShowMulteGetGoods(std::vector<ShowInfo> showInfoList, Callback<> callback,
                                             std::string chestName) {
  // With 23 entries the pages hold 10, 10 and 3. Exactly 10 make one page, with no empty one after
  // it.
  if (showInfoList.size() > ENTRIES_ON_PAGE) {
    std::vector<ShowInfo> rest(showInfoList.begin() + ENTRIES_ON_PAGE, showInfoList.end());
    showInfoList.resize(ENTRIES_ON_PAGE);
    // It has no owner and holds copies, since this function has long returned when the player
    // confirms. The caller's callback travels along with the rest and reaches the last page.
    callback = {nullptr, [rest, callback, chestName] { ShowMulteGetGoods(rest, callback, chestName); }};
  }
  ShowSinglePageGetGoods(std::move(showInfoList), std::move(callback), std::move(chestName));
}

std::vector<ShowInfo> PanelGoodsResultShow::EntriesOf(const Exchanged& reply) {
  std::vector<ShowInfo> entries = {{Good::GOLD, reply.money},
                                   {Good::DIAMONDS, reply.diamond},
                                   {Good::EXPERIENCE, reply.exp},
                                   {Good::CRYSTALS, reply.crystal}};
  // This comes before goods and officers are added, so their counts are not filtered.
  std::erase_if(entries, [](const ShowInfo& info) { return info.num < 1; });
  for (const auto& [key, count] : reply.goods) {
    // A medal can come among the goods. The entry then carries the medal's own id instead of the
    // key, and is looked up as a medal later.
    const int32_t medal = lobby::protocol::officer::MedalOf(key);
    entries.push_back(medal != 0 ? ShowInfo{medal, count, InfoType::Medal} : ShowInfo{key, count});
  }
  for (const auto& [id, count] : reply.officers) entries.push_back({id, count, InfoType::Officer});
  // Being stable, the sort keeps entries of equal worth in the order in which they were added:
  // currencies, goods, officers.
  std::ranges::stable_sort(entries, std::greater(), Worth);
  return entries;
}

void PanelGoodsResultShow::Init(const Exchanged& reply, Callback<> callback, const std::string& chestName) {
  Init(EntriesOf(reply), std::move(callback), chestName);
}

void PanelGoodsResultShow::Init(std::vector<ShowInfo> showInfoList, Callback<> callback, const std::string& chestName) {
  _showInfoList = std::move(showInfoList);
  _callback = std::move(callback);
  UpdatePanel();
  // Each page of a chain comes here with its own entries only, so nothing is reported twice. A
  // second Init with the same list would report it again.
  for (const ShowInfo& info : _showInfoList) {
    if (info.type != InfoType::Goods) continue;
    if (info.id == Good::HORN) GainHorns(info.num);
    if (info.id != Good::DIAMONDS) continue;
    Monitor::Reward(info.num, chestName);
    if (info.msg.empty()) continue;
    // If several diamond entries bring a message, the last one stays.
    _message->SetText(info.msg);
    _message->GetObject().SetActive(true);
  }
  AudioManager::Play("action_sell");
}

void PanelGoodsResultShow::UpdatePanel() {
  // Five entries still stand in the line; the sixth moves them all to the grid.
  const bool areFew = _showInfoList.size() <= ENTRIES_IN_LINE;
  _line->SetActive(areFew);
  _scrollView->SetActive(!areFew);
  const auto shelf = areFew ? _line : _scrollView->FindDeep("Grid");
  PanelPart_Reward::Fill(shelf, _listItem, _showInfoList);
  PopUpInTurn(*shelf);
}

void PanelGoodsResultShow::OnOk() {
  const bool hasOfficers = std::ranges::any_of(_showInfoList, ConcernsOfficers);
  // What is needed of the members is read before ClosePopup, so nothing after it depends on the
  // window. The callback follows the closing, so a next page opens when this one has been
  // dismissed.
  const Callback<> callback = _callback;
  ClosePopup(this);
  Guard("received goods", callback);
  GameUtils::SynPlayerGem(true);
  // The list is that of this page, so in a chain each page with officers sends its own request.
  if (hasOfficers && GameUtils::IsInBattle()) {
    Tell<ls::protocol::role::LogicSycOfficerReq>({.roleId = PlayerManager::Instance()->MainPlayer()._id});
  }
}

}  // namespace kx
