/*
 * Runs the construction menu from the request for its list to the choice of a kind. The reply
 * fills the cards and `_held`; a tap on a card goes through Choose and reports the kind at once,
 * so OnCommit merely warns of a lack and closes. Meanwhile a task renews the queue count each
 * second, and Frame closes the menu when the building has left the view. Every way out through
 * OnClose reports NONE.
 */
#include "city/construction/PanelConstruct.hpp"

#include "battlefield/actors/ActorManager.hpp"
#include "city/CommonInfoManager.hpp"
#include "city/construction/shortage.hpp"
#include "config/combat.hpp"
#include "protocol/ls/build.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelConstruct) {
  Bind<&Self::_viewPanel, &Self::_grid, &Self::_objItem, &Self::_rightBottom, &Self::_objToogleDetail, &Self::_lbDetail,
       &Self::_lbChoice, &Self::_lbQueues, &Self::_btnCommit, &Self::_stocks, &Self::OnCard, &Self::OnCommit,
       &Self::OnClose, &Self::OnHideDetail>(type);
}

void PanelConstruct::Init(const MapObjId& centerBuildingId, Callback<int32_t> onOk) {
  _onOk = std::move(onOk);
  _centre = centerBuildingId;
  // Nothing is chosen yet, which also keeps the commit button disabled until a card is tapped.
  Choose(NONE);
  Run(FollowQueues());
  SocketWorker::AddProtListener<BuildingListRes>(this, &Self::OnBuildingListRes);
  // Without a list there is nothing to choose, so a failed request closes the menu and the caller
  // gets NONE.
  Request<ls::protocol::build::BuildBuildingListReq, BuildingListRes>(this, {centerBuildingId}).Else([this](int32_t) {
    OnClose();
  });
}

void PanelConstruct::Frame() {
  if (_watch.HasLeft(_centre, *this)) OnClose();
}

Task PanelConstruct::FollowQueues() {
  while (true) {
    ShowQueues(_centre);
    co_await Seconds(1);
  }
}

/// Who finds them all busy needn't go on to choose a plot.
void PanelConstruct::ShowQueues(const MapObjId& centre) {
  constexpr int32_t WORKS[] = {MapObjState::Buiding,          MapObjState::Leveluping,
                               MapObjState::Destroying,       MapObjState::Pacifying,
                               MapObjState::RebuildingToCity, MapObjState::RebuildingToDistrict};
  const auto isAtWork = [&](const Ref<Actor>& building) {
    return std::ranges::any_of(WORKS, [&](int32_t work) { return building->HasState(work); });
  };
  const auto city = ActorManager::Instance()->TryGetActor(centre);
  const int64_t queues = city ? CommonInfoManager::GetCurBattleHaveQueueNum(city->WeaponType()) : 0;
  // This also covers a centre that can't be found, so the code below may rely on `city`.
  if (queues == 0) return _lbQueues->SetText("");
  // The centre takes up a queue like its sub-buildings. With 3 queues, a centre that is levelling
  // up and one sub-building at work, 2 are busy and the label gets 1/3.
  const int64_t busy = isAtWork(city) + std::ranges::count_if(Actor::GetSubBuildings(city), isAtWork);
  // More buildings may be at work than there are queues; the count of idle ones then stays at 0.
  const int64_t idle = std::max<int64_t>(0, queues - busy);
  _lbQueues->SetText(Format(Localization::Get("CanBuildNum"),
                            Format("[{0}]{1}/{2}[-]", idle == 0 ? "FF2F2F" : "FFFFFF", idle, queues)));
}

void PanelConstruct::OnBuildingListRes(const BuildingListRes::Data& reply) {
  using ls::protocol::army::CreateUnitInfo;
  _held = StocksOf(reply.money, reply.people, reply.ress);
  _stocks->Show(_held);
  std::vector<CreateUnitInfo> kinds(reply.createUnitInfoList.begin(), reply.createUnitInfoList.end());
  // Kinds on offer come first, then those built to their maximum, then the rest. The sort is
  // stable, so the server's order holds within each group.
  std::ranges::stable_sort(kinds, {}, [](const CreateUnitInfo& kind) {
    return kind.IsOffered() ? 0 : kind.currnum == kind.maxnum ? 1 : 2;
  });
  std::optional<Stocks> firstPrice;
  bool canPayForAny = false;
  FillRows<PanelConstructItem>(_grid, _objItem, kinds, [&](PanelConstructItem& card, const CreateUnitInfo& kind) {
    card.SetData(kind, _held);
    if (!kind.IsOffered()) return;
    // The rows are filled in sorted order, so this is the price of the first kind on offer, and
    // the message below explains the lack by it.
    if (!firstPrice) firstPrice = card.Price();
    canPayForAny |= CanPay(card.Price(), _held);
  });
  // The cards have just been filled anew, so the mark of the current choice has to be set on them
  // again.
  Choose(_curSelectUnit);
  // The order of the tests matters: the exchange is reached only when something is on offer and
  // none of it can be paid. So the flag is set just when the message is shown, and later replies
  // don't repeat it.
  if (!firstPrice || canPayForAny || std::exchange(_hasToldOfLack, true)) return;
  UIManager::ShowErrorMessage(ExplainShortage(_centre, *firstPrice, _held));
}

void PanelConstruct::Choose(int32_t type) {
  _curSelectUnit = type;
  for (const auto& card : _grid->AllBelow<PanelConstructItem>(true)) card->SetToggle(card->Type() == type);
  const WeaponInfoBean* building = ActorKinds::FindWeapon(type);
  _lbChoice->SetText(building ? building->description.Get() : Localization::Get("CONSTRUCT_CHOOSE"));
  _btnCommit->SetEnabled(type != NONE);
}

void PanelConstruct::OnCard(Ref<Object> card) {
  Choose(card->Get<PanelConstructItem>()->Type());
  _onOk(_curSelectUnit);
}

/// What the city lacks may still arrive while the player looks for a plot: he is only told.
void PanelConstruct::OnCommit() {
  for (const auto& card : _grid->AllBelow<PanelConstructItem>(true)) {
    const std::string lack = card->Type() == _curSelectUnit ? ExplainShortage(_centre, card->Price(), _held) : "";
    if (!lack.empty()) UIManager::ShowErrorMessage(lack);
  }
  ClosePopup(this);
}

void PanelConstruct::OnClose() {
  // Copied first, so that the call after closing doesn't reach into a panel that may be gone.
  const auto onOk = _onOk;
  ClosePopup(this);
  onOk(NONE);
}

void PanelConstruct::OnShowDetail(const std::string& info) {
  _lbDetail->SetText(info);
  _objToogleDetail->SetActive(!info.empty());
  // The cards and the text take turns: an empty text hides the detail and brings the cards back,
  // which is how OnHideDetail works.
  _viewPanel->SetActive(info.empty());
  _rightBottom->SetActive(info.empty());
}

}  // namespace kx
