/*
 * Lists the places that can receive reinforcements and opens the panels for asking and for
 * answering. Start requests the list, and the listener registered in Wake draws the reply. Queue
 * replies and city records call Start again, so the page reloads as a whole instead of patching
 * single rows.
 */
#include "alliance/field/supply/PanelReinforceApply.hpp"
#include "alliance/field/supply/PanelReinforceInfo.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "net/shared_record.hpp"
#include "protocol/client.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

using namespace ls::protocol::gang;

/// The page of the alliance's window with the places that reinforcements can go to.
class PanelReinforceList : public Component {
  COMPONENT_CLASS(PanelReinforceList);

  void Wake() override;
  void Start() override {
    Request<CLManageReinforceListReq, LCManageReinforceListRes>(this, {}, {.isMasked = false, .isRepeated = true});
  }
  void OnLCManageReinforceListRes(const LCManageReinforceListRes::Data& reply);
  // The queue in the reply is not read; it only signals that the portions shown here may have
  // changed.
  void OnQueueTold(const ReinforceListRep::Data&) { Start(); }
  void OnSynCityList(const SharedRecord&) { Start(); }
  void OnLookAtClick(Ref<Object> button);
  // The request panel is addressed by the place's map object, while the rows here are identified
  // by cityId.
  void OnApplyClick(Ref<Object> button) { OpenPopup<PanelReinforceApply>()->SetData(_places.Of(button).objId); }
  void OnAnswerClick();

  Ref<PanelScrollView> _grid;
  Ref<Label> _lbCurrApply;
  Ref<Object> _objTitles, _objNoData;
  ShownList<PBReinforceListInfo> _places;
};

COMPONENT(PanelReinforceList) {
  Bind<&Self::_grid, &Self::_lbCurrApply, &Self::_objTitles, &Self::_objNoData, &Self::OnLookAtClick,
       &Self::OnApplyClick, &Self::OnAnswerClick>(type);
}

void PanelReinforceList::Wake() {
  SocketWorker::AddProtListener<LCManageReinforceListRes>(this, &Self::OnLCManageReinforceListRes);
  SocketWorker::AddProtListener<ReinforceListRep>(this, &Self::OnQueueTold);
  SocketWorker::AddProtListener<client::protocol::SynCityList>(this, &Self::OnSynCityList);
  _places.Bind(_grid, [](const Ref<Object>& row, const PBReinforceListInfo& place) {
    StandFor(*row, place.cityId);
    // Rows count from 0 and are shown from 1.
    WriteIn(row, "lbIndex", std::to_string(RowOf(row).value_or(0) + 1));
    WriteIn(row, "lbName", NameToShow(place.name));
    WriteIn(row, "lbLevel", std::to_string(place.level));
    WriteIn(row, "lbBelong", NameToShow(place.cityName));
    WriteIn(row, "lbHasApply", std::to_string(place.portion));
  });
}

void PanelReinforceList::OnLCManageReinforceListRes(const LCManageReinforceListRes::Data& reply) {
  _lbCurrApply->SetText(fmt::format("{}/{}", reply.curPortion, reply.maxPortion));
  _objNoData->SetActive(reply.allArmaments.IsEmpty());
  _objTitles->SetActive(!reply.allArmaments.IsEmpty());
  // The key is the same cityId that the row function passes to StandFor, so both identify a place
  // alike.
  _places.Update(reply.allArmaments, [](const PBReinforceListInfo& place) { return place.cityId; });
}

void PanelReinforceList::OnLookAtClick(Ref<Object> button) {
  const Vector2D place = _places.Of(button).pos;
  TerrainCamera::Instance()->LookAtLogicPos(place);
  ClosePopup(this);
}

void PanelReinforceList::OnAnswerClick() {
  // Only the two fields that Init reads are filled: id names this running battle, and battleId
  // finds its configuration and map. The empty callback means that this page asks for no notice
  // when the panel closes.
  lobby::protocol::battle::LobbyBattlecopyBean battle;
  battle.id = GameLobbyManager::EnterBattleData.id;
  battle.battleId = GameLobbyManager::CurrentBattlefield();
  OpenPopup<PanelReinforceInfo>()->Init(battle, {});
}

}  // namespace kx
