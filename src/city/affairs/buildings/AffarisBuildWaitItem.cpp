/*
 * Shows one place of a waiting queue as free, run out or holding an order, and lets the player
 * delete that order. SetData stores the request that OnDeletClicked later sends.
 */
#include "city/affairs/buildings/AffarisBuildWaitItem.hpp"

#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/overhead/PanelActorHead.hpp"
#include "city/affairs/buildings/build_lists.hpp"
#include "resources/Localization.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(AffarisBuildWaitItem) {
  Bind<&Self::_deleteObj, &Self::_overTime, &Self::_lockObj, &Self::_nameLabel, &Self::_stateLabel, &Self::_iconTex,
       &Self::OnDeletClicked>(type);
}

void AffarisBuildWaitItem::SetData(UIType uitype, const MapObjId& centre, int32_t index,
                                   const ls::protocol::globallist::WaitQueueBean& order) {
  // The request names the order by its place in the queue, so it has to be filled again whenever
  // the orders move.
  _deletion = {centre, order.type, index};
  StandFor(GetObject(), IdentityOf(centre), order.type, order.weapType, order.pos.x, order.pos.y,
           IdentityOf(order.mapObjId));
  const bool hasOrder = uitype == UIType::Common, isOfGang = ActorKinds::IsMyGangId(centre.owner);
  _deleteObj->SetActive(hasOrder);
  _iconTex->GetObject().SetActive(hasOrder);
  _nameLabel->GetObject().SetActive(hasOrder);
  _stateLabel->GetObject().SetActive(uitype != UIType::OverTime);
  // A place that has run out shows a lock at a centre of the player's gang and `_overTime` at
  // others.
  _lockObj->SetActive(uitype == UIType::OverTime && isOfGang);
  _overTime->SetActive(uitype == UIType::OverTime && !isOfGang);
  if (!hasOrder) return _stateLabel->SetText("[18D80E]" + Localization::Get("WaitingQueue_Status_free"));

  // Pacifying means rebuilding for an ordinary building, which has its own text; a centre keeps
  // the general one.
  const bool isRebuilding = order.type == MapObjState::Pacifying && !build_lists::IsCentreKind(order.weapType);
  _stateLabel->SetText(isRebuilding ? Localization::Get("BuildingStatus_Wait_3")
                                    : PanelActorHead::GetWaitQueueProcessString(order.type));
  _nameLabel->SetText(ActorKinds::GetArmyTypeString(order.weapType));
  _iconTex->SetTexture(PortraitOf(ActorKinds::FindWeapon(order.weapType)));
}

/// Under the mask: a second tap would take out the order that moves up into this place.
void AffarisBuildWaitItem::OnDeletClicked() {
  // Only failure is handled here, with a reload; the page itself listens for the reply.
  Request<ls::protocol::globallist::BuildDelQueueReq, ls::protocol::globallist::BuildDelQueueRep>(this, _deletion)
      .Else([](int32_t) { PanelInternalAffarisBuild::Instance()->HandleOnCommandConfirm(); });
}

}  // namespace kx
