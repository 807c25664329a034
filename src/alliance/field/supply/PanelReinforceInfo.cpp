/*
 * Shows the goods that an alliance's cities ask for in one battle and sends the player's grants
 * and cancellations. Init stores the battle and asks for the list; an accepted reply replaces
 * _cities, and UpdateView redraws from it. Grants and cancellations don't alter the shown rows
 * themselves: they send a request and then fetch the list again. Pushes, city records, finished
 * countdowns and a poll every five seconds all end in FollowNews.
 */
#include "alliance/field/supply/PanelReinforceInfo.hpp"

#include "alliance/membership.hpp"
#include "alliance/widgets/goods_cell.hpp"
#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "config/battlefield.hpp"
#include "protocol/client.hpp"
#include "pushes/push_kinds.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {

namespace lobby_gang = lobby::protocol::gang;

// The mark on a city's tab, the counter and the state of _sendAll all rest on this count, so they
// agree with each other.
static size_t CountAnswered(const lobby_gang::CityReinforceBean& city) {
  return std::ranges::count(city.reinforces, lobby_gang::PBReinforceObj::eApplied, &lobby_gang::PBReinforceObj::state);
}

COMPONENT(PanelReinforceInfo) {
  Bind<&Self::_battleInfo, &Self::_nextReinforceTime, &Self::_lbApplyNum, &Self::_cityGrid, &Self::_cityItem,
       &Self::_none, &Self::_content, &Self::_grid, &Self::_sendAll, &Self::OnToggleCatalog, &Self::OnSingleApplyClick,
       &Self::OnAllApplyClick, &Self::OnClose>(type);
}

void PanelReinforceInfo::Wake() {
  SocketWorker::AddProtListener<lobby_gang::BCReinforceInfoRes>(this, &Self::OnBCReinforceInfoRes);
  SocketWorker::AddProtListener<LobbyNewPushInfoRep>(this, &Self::OnNewPushes);
  SocketWorker::AddProtListener<client::protocol::SynCityList>(this, &Self::OnSynCityList);
  _needs.Bind(_grid, [this](const Ref<Object>& row, const Need& need) { FillNeed(row, need); });
}

void PanelReinforceInfo::Init(const lobby::protocol::battle::LobbyBattlecopyBean& bean, Callback<> callback) {
  _callback = std::move(callback);
  _battleInstanceID = bean.id;
  const auto* battlefield = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(bean.battleId);
  // For a battle without configuration the id and callback are already stored, but nothing is
  // requested here.
  if (!battlefield) return;
  _battlefieldName = battlefield->name.Get();
  RequestUpdateView();
  // The names of its cities come with its map, which the lobby may not have yet.
  Localization::LoadMaps({bean.battleId}, Callback<>(this, [this] {
                           // If the maps load before the first reply, there is nothing to redraw
                           // yet, and the reply will find the names in place.
                           if (!_cities.IsEmpty()) UpdateView();
                         }));
}

void PanelReinforceInfo::RequestUpdateView() {
  // There is no Then, because the listener registered in Wake draws the reply.
  Request<lobby_gang::CBReinforceInfoReq, lobby_gang::BCReinforceInfoRes>(this, {.sceneId = _battleInstanceID},
                                                                          {.isRepeated = true})
      .Else(&Self::OnRefused);
}

void PanelReinforceInfo::OnNewPushes(const LobbyNewPushInfoRep::Data& news) {
  if (TellOf(news.lobbyPushInfoList, {PushMsgType::ReinforceApply})) FollowNews();
}

/// Fellow officers ask for more, withdraw and answer, too.
void PanelReinforceInfo::FollowNews() {
  Request<lobby_gang::CBReinforceInfoReq, lobby_gang::BCReinforceInfoRes>(this, {.sceneId = _battleInstanceID},
                                                                          {.isMasked = false, .isRepeated = true})
      .Else(&Self::OnRefused);
}

/// The battle is over, or he has no say in it any more.
void PanelReinforceInfo::OnRefused(int32_t code) {
  FollowGangRefusal(code);
  OnClose();
}

void PanelReinforceInfo::FollowNewsIn(float seconds) {
  // Dropping the pending call leaves at most one scheduled, and the newest delay wins: a countdown
  // that ends asks at once instead of waiting for the five-second poll.
  CancelCalls(&Self::FollowNews);
  CallLater(&Self::FollowNews, seconds);
}

void PanelReinforceInfo::OnBCReinforceInfoRes(const lobby_gang::BCReinforceInfoRes::Data& reply) {
  // A late reply is dropped before any field changes, so _cities and _replyTime come from the same
  // reply.
  if (_order.IsLate()) return;
  // Has to precede CountDown and UpdateView, since both turn the reply's remaining seconds into
  // end times with it.
  _replyTime = GameLobbyManager::ServerTime();
  _cities = reply.applyList;
  _battleInfo->SetText(fmt::format("{}(ID:{})", _battlefieldName, reply.sceneId));
  CountDown(_nextReinforceTime, reply.nextReinforceTime);
  UpdateView();
  constexpr float PERIOD = 5;
  const bool isItsBattle = GameUtils::IsInBattle() && _battleInstanceID == GameLobbyManager::EnterBattleData.id;
  // Each accepted reply schedules the next poll. Inside this very battle there is none, and news
  // comes from pushes and city records.
  if (!isItsBattle) FollowNewsIn(PERIOD);  // the lobby tells of a city's first request only
}

void PanelReinforceInfo::UpdateView() {
  _none->SetActive(_cities.IsEmpty());
  _content->SetActive(!_cities.IsEmpty());
  // _selectCity is kept while the list is empty, so the same city is selected again if it returns.
  if (_cities.IsEmpty()) return;
  const City* selected = std::ranges::find(_cities, _selectCity, &City::instanceId);
  // Falls back to the first city when the selected one has left the list or none was chosen yet.
  if (selected == _cities.end()) selected = _cities.begin();
  // Written before FillRows, whose function compares each city with it to mark the selected tab.
  _selectCity = selected->instanceId;
  FillRows(_cityGrid, _cityItem, _cities, [this](const Ref<Object>& tab, const City& city) {
    const bool isSelected = city.instanceId == _selectCity;
    StandFor(*tab, city.instanceId);
    WriteIn(tab, "Label", NameToShow(city.name))
        ->SetColor(isSelected ? UIManager::ColorTabSelect() : UIManager::ColorTab2Normal());
    tab->FindDeep("Selected")->SetActive(isSelected);
    // Shown while a request is unanswered: with 2 of 3 applied it is visible, with 3 of 3 or no
    // requests it is hidden.
    tab->FindDeep("pad")->SetActive(CountAnswered(city) < city.reinforces.Size());
  });
  _lbApplyNum->SetText(fmt::format("{}/{}", CountAnswered(*selected), selected->reinforces.Size()));
  StandFor(_sendAll->GetObject(), _selectCity, selected->reinforces.Size());  // both may change by themselves
  _sendAll->SetEnabled(CountAnswered(*selected) < selected->reinforces.Size());
  _needs.Update(selected->reinforces);
}

void PanelReinforceInfo::FillNeed(const Ref<Object>& row, const Need& need) {
  const bool isApplied = need.state == Need::eApplied;
  ShowGoodsIn(row, need.goodsId, need.needNum);
  WriteIn(row, "id", std::to_string(RowOf(row).value_or(0) + 1));
  WriteIn(row, "needNum", std::to_string(need.needNum));
  WriteIn(row, "storageNum", std::to_string(need.storageNum))
      ->SetColor(need.storageNum < need.needNum ? UIManager::ColorRed() : UIManager::ColorGreen());
  WriteIn(row, "state", Localization::Get(isApplied ? "REINFOCE_APPLY_ALREADY" : "REINFOCE_NO_APPLY"));
  row->FindDeep("btApply")->SetActive(!isApplied);
  row->FindDeep("btCancel")->SetActive(isApplied);
  const auto time = WriteIn(row, "leftTime", "");
  // A row that was applied before may still have a timer running, so the other case must stop it
  // explicitly.
  isApplied ? CountDown(time, need.leftTime) : Countdown::Stop(time);
}

/// From the moment of the reply. A time that had run out when it was sent starts no request, or each reply could lead
/// to the next. Those that run out together ask once.
void PanelReinforceInfo::CountDown(const Ref<Label>& label, int64_t seconds) {
  const auto ask = [this] { FollowNewsIn(0); };
  // The server's clock counts milliseconds: a reply at 5,000,000 with 90 seconds left ends at
  // 5,090,000.
  if (seconds > 0) return Countdown::Until(label, _replyTime + seconds * 1000, {this, ask});
  Countdown::Stop(label);
  label->SetText(Utility::SecondsToTimeLeftString(0, true));
}

void PanelReinforceInfo::OnToggleCatalog(Ref<Object> tab) {
  // The tab's row serves as an index into _cities, which works because UpdateView fills the tabs
  // from that list in its order. Switching needs no request, only a redraw.
  _selectCity = _cities[RowOf(tab).value()].instanceId;
  UpdateView();
}

template <class Req>
void PanelReinforceInfo::Answer(int32_t index) {
  // Success and refusal both fetch the list again, so the rows follow the server's state and not
  // an assumption about the outcome.
  Request<Req>(this, {.sceneId = _battleInstanceID, .instanceId = _selectCity, .index = index})
      .Then(&Self::RequestUpdateView)
      .Else([this](int32_t) { RequestUpdateView(); });
  // Recorded on sending, whatever the answer; true stands for a grant and false for a
  // cancellation.
  Monitor::ExamineGangHelp(std::same_as<Req, lobby_gang::CBReinforceApplyReq>);
}

void PanelReinforceInfo::OnSingleApplyClick(Ref<Object> button) {
  const Need& need = _needs.Of(button);
  if (need.state == Need::eApplied) return Answer<lobby_gang::CBReinforceCancelReq>(need.id);
  Answer<lobby_gang::CBReinforceApplyReq>(need.id);
}

/// The server grants whatever the city asks for by then, so nothing is sent when more has come than the player has
/// seen.
void PanelReinforceInfo::OnAllApplyClick() {
  // City and needs are captured as they were at the click, because another reply or a change of
  // tab may replace both before the fresh list arrives.
  const auto answerSeen = [this, city = _selectCity,
                           seen = _needs.Items()](const lobby_gang::BCReinforceInfoRes::Data& reply) {
    constexpr int32_t ALL_OF_THE_CITY = -1;
    const City* asking = std::ranges::find(reply.applyList, city, &City::instanceId);
    // Answer sends _selectCity and not the captured city, so a change of tab in the meantime must
    // end it here.
    if (asking == reply.applyList.end() || city != _selectCity) return;
    const auto isSeen = [&](const Need& need) { return std::ranges::count(seen, need.id, &Need::id) > 0; };
    // Needs are matched by id: if 1 and 2 were seen, a fresh list of only 2 passes, while 1, 2 and
    // 3 sends nothing.
    if (std::ranges::all_of(asking->reinforces, isSeen)) Answer<lobby_gang::CBReinforceApplyReq>(ALL_OF_THE_CITY);
  };
  Request<lobby_gang::CBReinforceInfoReq, lobby_gang::BCReinforceInfoRes>(this, {.sceneId = _battleInstanceID})
      .Then(answerSeen)
      .Else(FollowGangRefusal);
}

void PanelReinforceInfo::OnClose() {
  // OnRefused ends here too, so the callback also runs when a refused request closes the panel.
  _callback();
  ClosePopup(this);
}

}  // namespace kx
