/*
 * Lists the chests that wait for the role, divided by remaining time into those that can be opened
 * and those that can only be removed. A reply is sorted, counted and handed to _chests; opening
 * and removing send a request and then reload the list, whether it succeeded or not. The second
 * panel needs no server: it lists the shareable goods and how to gain them from a configuration
 * table.
 */
#include "alliance/growth/PanelGangRewardChests.hpp"

#include "analytics/Monitor.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "config/goods.hpp"
#include "protocol/lobby/officer.hpp"
#include "pushes/push_kinds.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/goods/PanelPart_Good.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

using namespace lobby::protocol::gang;

namespace {

// The one test behind the label, the buttons, the counts and the choice of request. A time of
// exactly 0 already counts as expired.
bool IsOpenable(const RewardChestBean& chest) { return chest.time > 0; }

void ShowChestGoods(const Ref<Object>& line, int32_t goodsId) {
  const path::Goods* goods = GoodsManager::GetGoods(goodsId);
  const auto icon = line->Below<PanelPart_Good>(true);
  // Goods without configuration hide the icon and empty the name, so the line doesn't keep what it
  // showed before.
  icon->GetObject().SetActive(goods != nullptr);
  if (goods) icon->SetData(*goods, 1, true);
  WriteIn(line, "lbl_name", goods ? UIManager::GetQualityColor(goods->quality) + goods->name.Get() : "");
}

void FillChestLine(const Ref<Object>& line, const RewardChestBean& chest) {
  ShowChestGoods(line, chest.goodsId);
  WriteIn(line, "lbl_playerName", NameToShow(chest.playerName));
  WriteIn(line, "lbl_time",
          IsOpenable(chest) ? UtilityTools::TimeParseToDHOrHM(chest.time)
                            : "[FF0000]" + Localization::Get("GangReward_expire"));
  line->Find("btn_open")->SetActive(IsOpenable(chest));
  line->Find("btn_remove")->SetActive(!IsOpenable(chest));
}

}  // namespace

COMPONENT(PanelGangRewardChests) {
  Bind<&Self::_scrollview, &Self::_count, &Self::_openAll, &Self::_removeAll, &Self::_none, &Self::OnOperateItem,
       &Self::OnOpenAllRewardChest, &Self::OnRemoveAllRewardChest, &Self::OnInfo, &Self::OnClose>(type);
}

void PanelGangRewardChests::Wake() {
  SocketWorker::AddProtListener<LobbyGangRewardChestsRes>(this, &Self::OnLobbyGangRewardChestsRes);
  SocketWorker::AddProtListener<lobby::protocol::push::LobbyNewPushInfoRep>(this, &Self::OnNewPushes);
  _chests.Bind(_scrollview, FillChestLine);
}

void PanelGangRewardChests::OnNewPushes(const lobby::protocol::push::LobbyNewPushInfoRep::Data& news) {
  // Only asks; the reply is drawn by the listener from Wake.
  if (TellOf(news.lobbyPushInfoList, {PushMsgType::GangGift})) Tell<LobbyGangRewardChestsReq>({});
}

void PanelGangRewardChests::RefreshPanel() {
  Request<LobbyGangRewardChestsReq, LobbyGangRewardChestsRes>(this, {}, {.isRepeated = true});
}

void PanelGangRewardChests::OnLobbyGangRewardChestsRes(const LobbyGangRewardChestsRes::Data& reply) {
  if (_order.IsLate()) return;
  List<RewardChestBean> chests = reply.rewardChests.Copy();
  // Longest time first, which leaves the expired chests at the end, and equal times keep the
  // server's order: 0, 50, 300 becomes 300, 50, 0. The reply is const, so a copy is sorted.
  std::ranges::stable_sort(chests, std::greater(), &RewardChestBean::time);
  const auto openable = static_cast<size_t>(std::ranges::count_if(chests, IsOpenable));
  _count->SetText(std::to_string(openable));
  _openAll->SetEnabled(openable > 0);
  // With 5 chests of which 3 can be opened, both buttons are enabled; with 5 of 5 only opening is,
  // and with none neither is.
  _removeAll->SetEnabled(openable < chests.Size());
  _none->SetActive(chests.IsEmpty());
  _chests.Update(chests);
}

void PanelGangRewardChests::OnOperateItem(Ref<Object> button) {
  const RewardChestBean& chest = _chests.Of(button);
  // Tests the stored chest from which FillChestLine chose the visible button, so the request
  // matches that button.
  IsOpenable(chest) ? RequestOpenRewardChest(chest.chestId) : RequestRemoveRewardChest(chest.chestId);
}

void PanelGangRewardChests::RequestOpenRewardChest(int64_t chestId) {
  using lobby::protocol::officer::LobbyExchangeGoodsRep;
  // The answer comes as an exchange reply, which is what the result popup takes. The reload is
  // started before that popup opens.
  Request<OpenRewardChestReq, LobbyExchangeGoodsRep>(this, {.chestId = chestId})
      .Then([this](const LobbyExchangeGoodsRep::Data& reply) {
        RefreshPanel();
        OpenPopup<PanelGoodsResultShow>({.isDimming = false})->Init(reply, {}, "");
      })
      .Else([this](int32_t) { RefreshPanel(); });
  // Recorded on sending, not on success. ALL travels in the place of a chest id.
  chestId == ALL ? Monitor::OpenGangGiftAll() : Monitor::OpenGangGift();
}

void PanelGangRewardChests::RequestRemoveRewardChest(int64_t chestId) {
  Request<RemoveRewardChestReq>(this, {.chestId = chestId}).Then(&Self::RefreshPanel).Else([this](int32_t) {
    RefreshPanel();
  });
  // Removing all chests is recorded like removing one, unlike opening.
  Monitor::DeleteGangGift();
}

void PanelGangRewardChests::OnInfo() { OpenPopup<PanelGangRewardChestsInfoShow>(); }
void PanelGangRewardChests::OnClose() { ClosePopup(this); }

COMPONENT(PanelGangRewardChestsInfoShow) { Bind<&Self::_scrollview, &Self::OnClose>(type); }

void PanelGangRewardChestsInfoShow::Start() {
  const auto& table = ResourceLoader::ConfigSets().GetConfig<path::TGangMemberShareGoods>();
  const std::vector<path::GangMemberShareGoods> rows(table.begin(), table.end());
  // The function holds its own copy of the rows, because the scroll view may call it for a line
  // after Start has returned.
  const auto fill = [rows](Ref<Object> line, int index) {
    ShowChestGoods(line, rows[index].goodsId);
    WriteIn(line, "lbl_getMethod", rows[index].howToGain.Get());
  };
  _scrollview->Init({}, static_cast<int>(rows.size()), fill, false);
}

void PanelGangRewardChestsInfoShow::OnClose() { ClosePopup(this); }

}  // namespace kx
