/*
 * Lets the player choose which hired officers serve in the current battle. The server's list fills
 * _ownedList, with one card for each officer, and clicks change only _localUsed there; SaveChoice
 * sends the result later. After each change RefreshCardPosition sorts the cards into the two rows
 * and records where each one starts and ends, and OnTween moves them between these points.
 * _tweenTransform marks the card just clicked and blocks further clicks until it is lowered.
 */
#include "officer/staff/PanelOfficerModify.hpp"

#include "app/GameUtils.hpp"
#include "engine/motion/motions.hpp"
#include "officer/officer_looks.hpp"
#include "officer/staff/PanelOfficerDetail.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

constexpr int MOVING_CARD_LIFT = 30;

void LiftCard(const Object& card, int depth) {
  // The change is relative, so each lift must be matched by exactly one call with the negative
  // value, or the card's depth drifts.
  for (const auto& widget : card.AllBelow<Widget>(true)) widget->depth += depth;
}

const path::OfficerInfoNew* HiredOfficerRow(int32_t id) {
  return ResourceLoader::ConfigSets().GetConfig<path::TOfficerInfoNew>().Get(id);
}

}  // namespace

COMPONENT(PanelOfficerModify) {
  Bind<&Self::_gridUsed, &Self::_gridIdle, &Self::_dragPanel, &Self::_itemProto, &Self::_linkBuy, &Self::_fullHint,
       &Self::_usedCount, &Self::OnAdd, &Self::OnItemClick>(type);
}

void PanelOfficerModify::Wake() { SocketWorker::AddProtListener<LobbyOfficerRep>(this, &Self::OnLobbyOfficerRep); }

void PanelOfficerModify::Shown() {
  SocketWorker::AddProtListener<LogicOfficerRep>(this, &Self::OnLogicOfficerRep);
  Request<ls::protocol::role::LogicOfficerReq, LogicOfficerRep>(this, {}, {.isRepeated = true});
  // The goods are asked for only until the first answer has arrived, while the list of officers is
  // requested each time the panel is shown.
  if (!_goodMap) Request<lobby::protocol::officer::LobbyOfficerReq, LobbyOfficerRep>(this, {}, {.isRepeated = true});
}

void PanelOfficerModify::Hidden() { SocketWorker::RemoveProtListener<LogicOfficerRep>(this, &Self::OnLogicOfficerRep); }

// In case the window was closed without `PanelOfficerFrame::OnClose`.
void PanelOfficerModify::Gone() {
  if (SocketWorker::Instance() && GameUtils::IsInBattle()) SaveChoice();
}

void PanelOfficerModify::SaveChoice() {
  bool hasChanged = false;
  List<int32_t> used;
  for (auto& [id, card] : _ownedList) {
    // The exchange stores the choice as the known state while comparing it, so a second call finds
    // no change and sends nothing. The operator |= doesn't short-circuit, so every card is brought
    // up to date even after the first difference.
    hasChanged |= std::exchange(card._info.use, card._localUsed) != card._localUsed;
    if (card._localUsed) used.Add(id);
  }
  if (hasChanged) Tell<ls::protocol::role::LogicOfficerModifyReq>({.officerList = used});
}

// Cards that exist already keep what the player has chosen.
void PanelOfficerModify::OnLogicOfficerRep(const LogicOfficerRep::Data& reply) {
  std::erase_if(_ownedList, [&](const auto& entry) {
    const bool isGone = std::ranges::count(reply.officerList, entry.first, &OfficerInfo::id) == 0;
    // The card's object has to be destroyed before the entry is erased, since the entry holds the
    // reference to it.
    if (isGone && entry.second._cardTransform) entry.second._cardTransform->Destroy();
    return isGone;
  });
  _linkBuy->SetActive(reply.officerList.IsEmpty());
  _dragPanel->GetObject().SetActive(!reply.officerList.IsEmpty());
  for (const OfficerInfo& info : reply.officerList) {
    // For a known id try_emplace leaves the entry alone, so _localUsed survives while the next
    // line refreshes level and experience. Only a new officer takes his choice from the server.
    OfficerCard& card = _ownedList.try_emplace(info.id, OfficerCard{._localUsed = info.use}).first->second;
    card._info = info;
    Fill(card);
  }
  RefreshCardPosition();
}

void PanelOfficerModify::Fill(OfficerCard& card) {
  const path::OfficerInfoNew* row = HiredOfficerRow(card._info.id);
  // Such an officer gets no card, yet he stays in the list: he still counts in UsedCount and is
  // sent by SaveChoice if he is in use.
  if (!row) return;
  Ref<Object>& object = card._cardTransform;
  if (!object) {
    object = Object::Copy(_itemProto, &_gridIdle->GetObject());
    object->name = ToText(row->id);
    // CardAround reads this number back to find the officer from a clicked object, so it must be
    // his id and not his place in the row.
    NumberRow(object, row->id);
    object->SetActive(true);
    object->FindDeep("img")->Get<TextureWidget>()->SetTexture(OfficerPortrait(*row));
    object->Find("name")->Get<Label>()->SetText(row->name);
  }
  const std::optional<float> share = ExperienceShare(*row, card._info);
  object->Find("Info/Level")->Get<Label>()->SetText(Format("Lv.{0}", card._info.level));
  object->Find("Info/max")->SetActive(!share);
  object->Find("Info/exp")->Get<Slider>()->SetValue(share.value_or(1));
}

void PanelOfficerModify::RefreshCardPosition() {
  const bool isFull = IsOfficerFull();
  for (auto& [id, card] : _ownedList) {
    if (!card._cardTransform) continue;
    Object& object = *card._cardTransform;
    Object& row = (card._localUsed ? _gridUsed : _gridIdle)->GetObject();
    // Keeping the world position lets the card start its move from where the player sees it. The
    // start must be read before Reposition and the end after it. Putting each card last in turn
    // leaves both rows in the order of the ids.
    if (object.Parent().Get() != &row) object.SetParent(&row, Placement::KeepWorld);
    object.SetSiblingIndex(row.ChildCount() - 1);
    card._startPos = object.Position();
    object.Find("name")->SetActive(!card._localUsed);
    object.Find("add")->SetActive(card._localUsed || !isFull);
    object.Find("add/Icon")->Get<SpriteWidget>()->SetSprite(card._localUsed ? "minus" : "plus");
  }
  _gridUsed->Reposition();
  _gridIdle->Reposition();
  for (auto& [id, card] : _ownedList) {
    if (card._cardTransform) card._position = card._cardTransform->Position();
  }
  _usedCount->SetText(Format("{0}/{1}", UsedCount(), PLACES));
  _fullHint->SetActive(isFull);
}

void PanelOfficerModify::OnTween(float t) {
  for (auto& [id, card] : _ownedList) {
    if (card._cardTransform) card._cardTransform->SetPosition(card._startPos + (card._position - card._startPos) * t);
  }
  // The card is lowered shortly before the move ends. The exchange empties _tweenTransform, so
  // this happens once for each click, and OnAdd accepts clicks again from then on.
  if (t > 0.7f && _tweenTransform) LiftCard(*std::exchange(_tweenTransform, {}), -MOVING_CARD_LIFT);
}

void PanelOfficerModify::ScrollIdleHome() {
  constexpr float STRENGTH = 8;
  const Object& row = _dragPanel->GetObject();
  _dragPanel->SpringTo(row.Position() + Vec3{row.Get<Panel>()->clipCenter.x, 0, 0}, STRENGTH);
}

int PanelOfficerModify::UsedCount() const {
  return static_cast<int>(std::ranges::count_if(_ownedList, [](const auto& entry) { return entry.second._localUsed; }));
}

PanelOfficerModify::OfficerCard& PanelOfficerModify::CardAround(const Ref<Object>& inside) {
  return _ownedList.at(static_cast<int32_t>(RowOf(inside).value()));
}

void PanelOfficerModify::OnAdd(Ref<Object> button) {
  OfficerCard& card = CardAround(button);
  // While one card is lifted no other may move. With all five places taken, an idle officer can't
  // be added, but one in use can still be removed.
  if (_tweenTransform || (!card._localUsed && IsOfficerFull())) return;
  card._localUsed = !card._localUsed;
  _tweenTransform = card._cardTransform;
  LiftCard(*_tweenTransform, MOVING_CARD_LIFT);
  RefreshCardPosition();
  ScrollIdleHome();
  // A click is accepted after 0.7 of the last move, so that move may still be running. It has to
  // stop, or two motions would set the same positions.
  StopMotions(&GetObject());
  Glide(&GetObject(), 0.0f, 1.0f, [this](float t) { OnTween(t); }, {.seconds = 0.3f, .curve = Curve::QuadOut});
  // Reposition has already put the cards at their ends, so they are set back to their starts at
  // once instead of waiting for the first step of the motion.
  OnTween(0);
}

void PanelOfficerModify::OnItemClick(Ref<Object> card) {
  if (!_goodMap) return;
  const OfficerInfo& info = CardAround(card)._info;
  // The row can be dereferenced because Fill makes a card only for an officer who has one. He is
  // hired already, so no product and no callback are passed.
  OpenPopup<PanelOfficerDetail>()->InitData(*_goodMap, {}, *HiredOfficerRow(info.id), info, {});
}

}  // namespace kx
