/*
 * Lists the spoils and lets the player apply for a lot or withdraw. The list is asked for at the
 * start and again after each such tap, and the replies reach the page through the listener set in
 * Wake. A tap on a row opens a popup with the lot's applicants. The page remembers the id of that
 * lot, so later replies can refresh the popup too.
 */
#include "alliance/field/field_gang.hpp"
#include "alliance/field/supply/PanelBootApplyMember.hpp"
#include "alliance/widgets/goods_cell.hpp"
#include "analytics/Monitor.hpp"
#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

using namespace ls::protocol::gang;

/// The page of the alliance's window with the spoils that its members can apply for.
class PanelBootApply : public Component {
  COMPONENT_CLASS(PanelBootApply);

  void Wake() override;
  void Start() override { RequestInfo(); }
  void RequestInfo() {
    Request<BootyApplyInfoReq, BootyApplyInfoRes>(this, {.id = OwnFieldGangId()}, {.isRepeated = true});
  }
  void OnBootyApplyInfoRes(const BootyApplyInfoRes::Data& reply);
  void OnItemClick(Ref<Object> row);
  void OnItemBtYesClick(Ref<Object> button);

  Ref<PanelScrollView> _grid;
  Ref<Label> _myContribution;
  Ref<Object> _none;
  ShownList<BootyApply> _lots;
  Ref<PanelBootApplyMember> _applicants;  ///< of the lot that was tapped
  // The id and not the lot itself, because each reply replaces the list.
  Text _tappedLot;
};

COMPONENT(PanelBootApply) {
  Bind<&Self::_grid, &Self::_myContribution, &Self::_none, &Self::OnItemClick, &Self::OnItemBtYesClick>(type);
}

void PanelBootApply::Wake() {
  SocketWorker::AddProtListener<BootyApplyInfoRes>(this, &Self::OnBootyApplyInfoRes);
  _lots.Bind(_grid, [](const Ref<Object>& row, const BootyApply& lot) {
    ShowGoodsIn(row, lot.goodsId, lot.num);
    WriteIn(row, "con", std::to_string(lot.contribution));
    WriteIn(row, "num", std::to_string(lot.applylist.Size()));
    WriteIn(row, "state", Localization::Get(lot.state ? "GANG_APPLICATION_ALREADY" : "GANG_NO_APPLICATION"));
    // `state` tells whether the player has applied, so exactly one of the two buttons is active.
    row->FindDeep("btApply")->SetActive(!lot.state);
    row->FindDeep("btCancel")->SetActive(lot.state);
  });
}

void PanelBootApply::OnBootyApplyInfoRes(const BootyApplyInfoRes::Data& reply) {
  _myContribution->SetText(std::to_string(reply.contributions));
  _none->SetActive(reply.applys.IsEmpty());
  _lots.Update(reply.applys);
  // Looked up after the update, so the popup gets the new data. If the lot is no longer listed,
  // the popup keeps what it shows.
  const BootyApply* tapped = _lots.Find([this](const BootyApply& lot) { return lot.id == _tappedLot; });
  if (_applicants && tapped) _applicants->InitData(*tapped);
}

void PanelBootApply::OnItemClick(Ref<Object> row) {
  const BootyApply lot = _lots.Of(row);
  _tappedLot = lot.id;
  _applicants = OpenPopup<PanelBootApplyMember>();
  _applicants->InitData(lot);
}

/// It has no answer, so the list is asked for behind it.
void PanelBootApply::OnItemBtYesClick(Ref<Object> button) {
  // One handler applies and withdraws. The copy holds the state from before the tap: false sends a
  // `flag` of true and is reported as an application, true sends false and is reported as a
  // cancellation.
  const BootyApply lot = _lots.Of(button);
  Tell<BootyApplyReq>({.gangId = OwnFieldGangId(), .id = lot.id, .flag = !lot.state});
  RequestInfo();
  const path::Goods* goods = GoodsManager::GetGoods(lot.goodsId);
  const auto& report = lot.state ? Monitor::CancelApplyLoots : Monitor::ApplyLoots;
  // Goods unknown to the configuration are reported with an empty name. The number of applicants
  // is the one from before this tap.
  report(goods ? goods->name.Get() : "", static_cast<int32_t>(lot.applylist.Size()),
         static_cast<int32_t>(lot.contribution));
}

}  // namespace kx
