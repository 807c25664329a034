/*
 * Runs the page of areas, centres and buildings, and keeps it in step with the server. Requests go
 * out from here, and their replies arrive at the listeners set up in Wake. OnCityList stores the
 * list, finds the open area and the chosen centre again, redraws and asks for that centre's
 * buildings. `_openArea` is an index into the sorted `_data->citys` while `_centre` is an id, so
 * the index has to be derived anew from the id with each list. Other changes end in Reload, at
 * once or after the popups have closed.
 */
#include "city/affairs/buildings/PanelInternalAffarisBuild.hpp"

#include "battlefield/command/CommandManager.hpp"
#include "city/CommonInfoManager.hpp"
#include "city/affairs/buildings/AffarisBuildCityDetailItem.hpp"
#include "city/affairs/buildings/AffarisBuildCityItem.hpp"
#include "city/affairs/buildings/AffarisBuildQueueItem.hpp"
#include "protocol/client.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/ls/quick.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

namespace globallist = ls::protocol::globallist;

COMPONENT(PanelInternalAffarisBuild) {
  Bind<&Self::_showObj, &Self::_notShowObj, &Self::_item, &Self::_rightPanel, &Self::OnShowCityDetail>(type);
  Bind<&Self::_objItem, &Self::_commandItem, &Self::_moneyLabel, &Self::_steelLabel, &Self::_rubberLabel,
       &Self::_oilLabel, &Self::_buildTitle, &Self::_curOrderTypeLb, &Self::_curSelectBuildingName,
       &Self::OnRightBuildingClick, &Self::OnCmd, &Self::PopUpList>(type);
  Bind<&Self::_leftQueueItem, &Self::_rightQueueItem, &Self::_waitItem, &Self::_buyWaitObj, &Self::_saleWaitObj,
       &Self::_queueTitle, &Self::_waitTitle, &Self::_waitTimeLabel, &Self::_waitShopItemNameLabel,
       &Self::_waitPriceLabel, &Self::_yuanJiaWaitPriceLabel, &Self::BuyItem>(type);
}

void PanelInternalAffarisBuild::Wake() {
  SocketWorker::AddProtListener<BuildCityListRep>(this, &Self::OnCityList);
  SocketWorker::AddProtListener<globallist::BuildListInfoRes>(this, &Self::OnBuildingListRes);
  SocketWorker::AddProtListener<globallist::BuildDelQueueRep>(this, &Self::OnDelWait);
  SocketWorker::AddProtListener<globallist::InternalAffairsRequestRes>(this, &Self::OnChanged);
  SocketWorker::AddProtListener<globallist::BuySuccessRes>(this, &Self::OnRecvBuyWaitQueue);
  SocketWorker::AddProtListener<client::protocol::SynCityList>(this, &Self::OnSynCityList);
  SocketWorker::AddProtListener<lobby::protocol::common::LobbySynPoolRep>(this, &Self::OnLobbySynPoolRep);
  SocketWorker::AddProtListener<ls::protocol::quick::QuickProgressDiamondRes>(this, &Self::OnQuickProgressDiamondRes);
  CommonInfoManager::AffarisBuildPadChangeFunc.Add(this, &Self::FreshCityList);
  // Without a CommandManager this link is left out; the rows of the page still call the handler
  // themselves.
  if (const auto commands = CommandManager::Instance())
    commands->OnCommandConfirm.Add(this, &Self::HandleOnCommandConfirm);
}

void PanelInternalAffarisBuild::Show(bool isAuto, const PanelInternalAffaris::AutoSaveInfo* info) {
  // Drops a centre left over from an earlier showing whose list never came.
  _initMapObj.reset();
  // The saved object is empty if no centre was chosen, so its type is checked before it is read.
  if (isAuto && info && info->selectType == PanelInternalAffaris::UIType::Build && info->obj.Is<MapObjId>()) {
    _initMapObj = info->obj.As<MapObjId>();
  }
  if (!_data) RequestProdutcs();
  ShowOrder();
  // The mask is needed only while there is no list to look at; later the old one stays up until
  // the reply.
  Request<globallist::BuildCityListReq, BuildCityListRep>(this, {}, {.isMasked = !_data, .isRepeated = true});
}

PanelInternalAffaris::AutoSaveInfo PanelInternalAffarisBuild::GetAutoSaveInfo() {
  // The centre to open next is used once; after that the chosen one is saved again.
  const auto next = std::exchange(_nextOpenMapObj, std::nullopt);
  const auto centre = next ? next : _centre;
  return {.selectType = PanelInternalAffaris::UIType::Build, .obj = centre ? Any(*centre) : Any()};
}

// Keeping up with the server. A hidden page asks when it is shown again.

void PanelInternalAffarisBuild::Reload() {
  if (!IsRunning()) return;
  Request<globallist::BuildCityListReq, BuildCityListRep>(this, {}, {.isMasked = false, .isRepeated = true});
}

void PanelInternalAffarisBuild::HandleOnCommandConfirm() {
  if (!IsRunning()) return;
  // Drops a wait that is still going on, so several confirmations in a row lead to one reload.
  if (_freshFunc) _freshFunc.Stop();
  _freshFunc = Run(ReloadWhenUncovered());
}

Task PanelInternalAffarisBuild::ReloadWhenUncovered() {
  co_await Frames(3);
  // One popup may stay open; more than that holds the reload back.
  co_await Until([&] { return UIManager::PopupNum() <= 1; });
  // Reload checks again that the page is running, as it may have been closed during the wait.
  Reload();
}

void PanelInternalAffarisBuild::OnChanged(const SharedRecord& push) {
  // The cast relies on Wake registering this handler for InternalAffairsRequestRes alone.
  if (static_cast<const globallist::InternalAffairsRequestRes::Data&>(push).code == 0) Reload();
}

// The areas and their centres.

/// The order may have changed, so what was open and chosen is found again by its centre.
void PanelInternalAffarisBuild::OnCityList(const BuildCityListRep::Data& reply) {
  if (!IsRunning()) return;
  _data = reply;
  // Has to come before FindArea and OpenArea, whose indices refer to the sorted order.
  build_lists::SortCities(_data->citys);
  _showObj->SetActive(!reply.citys.IsEmpty());
  _notShowObj->SetActive(reply.citys.IsEmpty());

  // Both are used up by this list, so later reloads neither jump to the first area nor back to the
  // remembered centre.
  const bool isFirst = std::exchange(_firstTime, false);
  const auto remembered = std::exchange(_initMapObj, std::nullopt);
  if (const auto area = FindArea(remembered)) {
    _openArea = area;
    _centre = remembered;
  } else if (const auto chosen = FindArea(_centre); chosen && !isFirst) {
    // The area may have moved to another index. If the player has folded it, it stays folded.
    if (_openArea) _openArea = chosen;
  } else {
    _openArea.reset();
    // Emptied so that ChooseCentre sees a change and asks for the buildings, even if the first
    // centre is the one chosen before. That request is why this branch returns early.
    _centre.reset();
    ClearBuildSelect();
    _item->Above<ScrollArea>(true)->ResetPosition();
    if (!reply.citys.IsEmpty()) OpenArea(0);
    return;
  }
  FreshCityList();
  RequestBuildings();
  // Scrolls only on the return to a remembered centre, so that an ordinary reload doesn't move the
  // list under the player.
  if (remembered && remembered == _centre) Run(ScrollToCentre());
}

Task PanelInternalAffarisBuild::ScrollToCentre() {
  co_await Frames(2);  // until the lines are laid out
  const auto list = _item->Above<ScrollArea>(true);
  for (const auto& line : list->GetObject().AllBelow<AffarisBuildCityDetailItem>()) {
    if (line->Id() != _centre || !list->CanMove()) continue;
    const Object& window = *list->GetObject().Parent();
    // Dividing by the scale turns a world distance into the window's own units: with the window at
    // height 3, the line at 1 and a scale of 0.5, the list moves by 4.
    list->Move({0, (window.WorldPosition().y - line->GetObject().WorldPosition().y) / window.WorldScale().y});
    list->Restrict(true);
  }
}

std::optional<size_t> PanelInternalAffarisBuild::FindArea(const std::optional<MapObjId>& centre) const {
  // The loop doesn't start without a centre or before the first list, so both give an empty
  // result.
  for (size_t i = 0; centre && _data && i < _data->citys.Size(); ++i) {
    if (std::ranges::count(_data->citys[i].centers, *centre, &globallist::CityAreaCenter::id) > 0) return i;
  }
  return {};
}

void PanelInternalAffarisBuild::FreshCityList() {
  if (!_data) return;
  size_t index = 0;
  FillRows<AffarisBuildCityItem>(_item->Parent(), _item, _data->citys,
                                 [&](AffarisBuildCityItem& row, const globallist::CityList& area) {
                                   // Counts along with the rows, which must therefore be filled in
                                   // the order of the areas. With no area open, the comparison is
                                   // false for each.
                                   const bool isOpen = index++ == _openArea;
                                   row.SetData(area, isOpen, _centre);
                                   StandFor(row.GetObject(), isOpen);  // a double click folds it once
                                 });
}

void PanelInternalAffarisBuild::OnShowCityDetail(Ref<Object> header) {
  // Folding the open area leaves its centre chosen.
  if (RowOf(header) != _openArea) return OpenArea(*RowOf(header));
  _openArea.reset();
  FreshCityList();
}

void PanelInternalAffarisBuild::OpenArea(size_t area) {
  _openArea = area;
  // Needed even though ChooseCentre redraws too, since that does so only when the centre changes.
  FreshCityList();
  LeftSelectFirst();
}

void PanelInternalAffarisBuild::LeftSelectFirst() {
  if (!IsRunning() || !_openArea) return;
  // An area without centres leaves the former choice in place.
  if (const auto& centres = _data->citys[*_openArea].centers; !centres.IsEmpty()) ChooseCentre(centres.First().id);
}

void PanelInternalAffarisBuild::ClearLeft(bool resetFirst) {
  if (!IsRunning() || !_openArea) return;
  _openArea.reset();
  // Makes the next list start over at the first area; a request to do so that is already pending
  // isn't taken back.
  _firstTime |= resetFirst;
  Reload();
}

// The id is taken by value, because it may lie in a line that FreshCityList refills before the
// request reads it.
void PanelInternalAffarisBuild::ChooseCentre(MapObjId id) {
  // The exchange returns the former centre, so choosing the same one again sends nothing and only
  // takes away its pad mark below.
  if (std::exchange(_centre, id) != id) {
    ClearBuildSelect();
    _needFreshBuildBuildPos = true;
    FreshCityList();
    // A district may have been lost since the list came.
    Request<globallist::BuildListInfoReq, globallist::BuildListInfoRes>(this, {id}).Else([this](int32_t) {
      _rightPanel->SetActive(false);  // it still shows the former centre
      Reload();
    });
  }
  CommonInfoManager::RemoveInternalAffarisBuildPads(id);
}

// Refreshes the centre already chosen, without a mask and without clearing the selected building,
// unlike ChooseCentre.
void PanelInternalAffarisBuild::RequestBuildings() {
  if (!_centre) return;
  Request<globallist::BuildListInfoReq, globallist::BuildListInfoRes>(this, {*_centre},
                                                                      {.isMasked = false, .isRepeated = true});
}

}  // namespace kx
