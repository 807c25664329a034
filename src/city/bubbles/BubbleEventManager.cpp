/*
 * Keeps one record for each timed event of the player and brings it in line with the server's
 * messages. A ready event gets a bubble over the map, and a tap on it sends the event back as an
 * action; a cooling one runs a countdown that sends the action by itself at the end. Replies to
 * actions pass through the same update as the event lists. Records that have ended are dropped
 * after their bubble and countdown are gone.
 */
#include "city/bubbles/BubbleEventManager.hpp"

#include "battlefield/actors/zoom.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/overhead/PanelHudText.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/bubbles/PanelBubble.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/boxes/PanelDialogBox.hpp"

namespace kx {

COMPONENT(BubbleEventManager) {}

void BubbleEventManager::Start() {
  // The teaching battle has no such events: neither listeners nor, in Init, requests.
  if (GameLobbyManager::IsTeachBattle) return;
  SocketWorker::AddProtListener<BubbleEventRes>(this, &Self::OnBubbleEventRes);
  SocketWorker::AddProtListener<BubbleEventOprateRes>(this, &Self::OnBubbleEventOprateRes);
  TerrainCamera::Instance()->OnLayerChange.Add(this, &Self::OnLayerChange);
}

void BubbleEventManager::Init() {
  if (GameLobbyManager::IsTeachBattle) return;
  RequestBubbleEvent(BubbleEvent::Type_All);
  // The right to move the capital has a request of its own beside the one for all types.
  RequestBubbleEvent(BubbleEvent::Type_MoveCapital);
}

void BubbleEventManager::RequestBubbleEvent(int32_t type) {
  Request<ls::protocol::bubble::BubbleEventReq, BubbleEventRes>(Instance().Get(), {type},
                                                                {.isMasked = false, .isRepeated = true});
}

void BubbleEventManager::RequestBubbleEventOprate(const BubbleEvent& be) { SendOprate(be, true); }

void BubbleEventManager::SendOprate(const BubbleEvent& be, bool isMasked) {
  // When the action fails, the events are asked for again, so the records return to what the
  // server holds.
  Request<ls::protocol::bubble::BubbleEventOprateReq, BubbleEventOprateRes>(Instance().Get(), {be},
                                                                            {.isMasked = isMasked})
      .Else([](int32_t) { Instance()->Init(); });
}

void BubbleEventManager::AskToMoveCapital(const MapObjId& city, const std::string& name, Callback<> onSent) {
  const BubbleEventTimer* right = GetBubbleEventTimer(BubbleEvent::Type_MoveCapital, city);
  // Without a record, or while it isn't ready, no box opens and `onSent` isn't called.
  if (!right || right->bubble.state != BubbleEvent::State_Trigger) return;
  // A copy: the kept record is sent by itself when its cool-down is over, and must not name another city then.
  BubbleEvent move = right->bubble;
  move.id = city;
  // Holds copies, as the box is answered after this method has returned. `onSent` runs once the
  // request is on its way, without waiting for the reply.
  const auto confirm = [move, onSent] {
    RequestBubbleEventOprate(move);
    onSent();
  };
  UIManager::ShowCrystalCostBox(Format(Localization::Get("Goldmine_Tip"), name), move.price, {this, confirm});
}

// What the server tells.

BubbleEventManager::BubbleEventTimer* BubbleEventManager::FindTimer(const BubbleEvent& event) const {
  const auto found = std::ranges::find_if(_bubbleList, [&](const auto& bet) { return bet->bubble.IsSame(event); });
  return found == _bubbleList.end() ? nullptr : found->get();
}

const BubbleEventManager::BubbleEventTimer* BubbleEventManager::GetBubbleEventTimer(int32_t type,
                                                                                    const MapObjId& id) const {
  return FindTimer({.type = type, .id = id});
}

std::vector<Vec3> BubbleEventManager::BubblePlaces() const {
  std::vector<Vec3> places;
  for (const auto& bet : _bubbleList) {
    if (bet->goBubble && bet->goBubble->IsRunning()) places.push_back(PanelBubble::PlaceOf(bet->bubble));
  }
  return places;
}

// Merges the message into the list: known events are overwritten, new ones added, and those it
// doesn't mention stay as they are.
void BubbleEventManager::OnBubbleEventRes(const BubbleEventRes::Data& events) {
  for (const BubbleEvent& event : events.bubleEventList) {
    BubbleEventTimer* bet = FindTimer(event);
    // Each record has its own allocation, so its address holds while the list grows. The running
    // countdowns keep references to these records.
    if (!bet) bet = _bubbleList.emplace_back(std::make_unique<BubbleEventTimer>()).get();
    bet->bubble = event;
    UpdatePerBubble(*bet);
  }
  // Comes after UpdatePerBubble, which has stopped the countdown and removed the bubble of an
  // ended event. Erased earlier, the record would leave its bubble on the map.
  std::erase_if(_bubbleList, [](const auto& bet) { return bet->bubble.state == BubbleEvent::State_End; });
  CommandManager::Instance()->UpdateCommandsBar(false);  // it offers taxes only while there is such an event
}

void BubbleEventManager::OnBubbleEventOprateRes(const BubbleEventOprateRes::Data& reply) {
  // Affairs show their dialogue first and the gains when it is done; other events show the gains
  // at once.
  if (!reply.goods.IsEmpty()) reply.bubble.type == BubbleEvent::Type_Affairs ? ShowDialogue(reply) : ShowHUDText(reply);
  OnBubbleEventRes({{reply.bubble}});
  if (reply.bubble.type != BubbleEvent::Type_MoveCapital) return;
  PlayerManager::Instance()->MainPlayer()._capitalId = reply.bubble.id.instance;
  // OnBubbleEventRes has refreshed the bar already, but before the new capital was set, so it is
  // needed once more.
  CommandManager::Instance()->UpdateCommandsBar(false);
}

// What the player sees.

void BubbleEventManager::OnLayerChange(int32_t, int32_t) {
  // A cooling event gets its countdown restarted here too. It goes on from the remaining time,
  // which is kept in the record.
  for (const auto& bet : _bubbleList) UpdatePerBubble(*bet);
}

void BubbleEventManager::UpdatePerBubble(BubbleEventTimer& bet) {
  const int32_t state = bet.bubble.state;
  if (state < BubbleEvent::State_Trigger || state > BubbleEvent::State_End) return;
  // Must come before a new countdown starts, or two would lower the same `cd`.
  if (bet.countdown) bet.countdown.Stop();
  if (state == BubbleEvent::State_Trigger) return CreateOrUpdateBubble(bet);
  // The reference is cleared along with the removal, so a later ready state makes a new bubble.
  if (const auto shown = std::exchange(bet.goBubble, nullptr)) UIManager::RemoveSceneUI(&shown->GetObject());
  if (state != BubbleEvent::State_CD) return;
  if (bet.maxCD == 0) bet.maxCD = bet.bubble.cd_max;
  bet.countdown = Run(CountDownBubbleEventTimer(bet));
}

void BubbleEventManager::CreateOrUpdateBubble(BubbleEventTimer& bet) {
  // This right is offered by AskToMoveCapital, not by a bubble on the map.
  if (bet.bubble.type == BubbleEvent::Type_MoveCapital) return;
  if (!bet.goBubble) bet.goBubble = UIManager::AddSceneUI("Panels", "panelBubble")->Get<PanelBubble>();
  // The callback carries its own copy of the event, so a tap doesn't depend on the record still
  // being there.
  bet.goBubble->Show(bet.bubble, {this, [event = bet.bubble] { RequestBubbleEventOprate(event); }});
  // On the far layer the bubble is kept but hidden; OnLayerChange comes back here to show it.
  bet.goBubble->GetObject().SetActive(!IsFarLayer());
}

/// The server answers the action of an event that was cooling down with what has become of it.
Task BubbleEventManager::CountDownBubbleEventTimer(BubbleEventTimer& bet) {
  // `cd` is in milliseconds and drops once a second. From 2500 it goes to 1500, 500 and 0, and the
  // action is sent after the fourth second, so not before the cool-down is over.
  co_await Seconds(1);
  while (bet.bubble.cd > 0) {
    bet.bubble.cd = std::max<int64_t>(bet.bubble.cd - 1000, 0);
    co_await Seconds(1);
  }
  SendOprate(bet.bubble, false);  // the player is at something else
}

void BubbleEventManager::ShowDialogue(const BubbleEventOprateRes::Data& reply) {
  // Shows the first of the goods; the caller has checked that there is one.
  const auto& [goods, count] = *reply.goods.begin();
  UIManager::AddFlatPanel(UIManager::Instance()->_anchorBottom, "Panels", "panelDialogBox")
      ->Get<PanelDialogBox>()
      ->Init(reply.dialogue, goods,
             goods == Good::EXPERIENCE ? ToInt(static_cast<float>(count) * reply.expRate) : count, {},
             {this, [reply](const Any&) { ShowHUDText(reply); }});
}

void BubbleEventManager::ShowHUDText(const BubbleEventOprateRes::Data& reply) {
  std::string text;
  for (const auto& [id, count] : reply.goods) {
    // Goods that the table doesn't know are left out, and if none remain no text is shown.
    if (const path::Goods* goods = GoodsManager::GetTGoods().Get(id))
      text += Format("+{0} {1} \n", goods->name.Get(), count);
  }
  if (text.empty()) return;
  // The event's flat position gives x and z; its height is 0.
  const Vec3 place = TerrainCamera::LogicPosToWorldPos({reply.bubble.pos.x, 0, reply.bubble.pos.y});
  UIManager::AddSceneUI("Panels", "panelHUDText")->Get<PanelHudText>()->Add(text, place, "", 0);
}

}  // namespace kx
