/*
 * Keeps the selection bar in step with Selector. A change of the selection switches on the half
 * for one object or the half for many. One object is drawn from its pick at once, again when the
 * server's short info comes in, and every fifth frame its view reads the actor anew. Many are
 * sorted into groups that fill a scroll list, thinned out as troops fall; its items hand a new
 * selection back to Selector. The static combine switch has to be set before that selection, since
 * building the list reads it.
 */
#include "battlefield/selection/PanelActorSelectInfo.hpp"

#include <set>

#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/command/troops/CmdCombine.hpp"
#include "battlefield/detail/PanelActorDetail.hpp"
#include "battlefield/detail/PanelActorDetailBuff.hpp"
#include "battlefield/detail/PanelActorDetail_Tooltips.hpp"
#include "battlefield/hud/PanelCityMenu.hpp"
#include "battlefield/selection/PickInfoGroupItem.hpp"
#include "battlefield/selection/SingleSelectView.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "city/affairs/PanelInternalAffaris.hpp"
#include "config/combat.hpp"
#include "engine/motion/tween.hpp"
#include "mission/guide/UIGuide.hpp"
#include "protocol/ls/login.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {

namespace view = ls::protocol::view;

COMPONENT(PanelActorSelectInfo) {
  Bind<&Self::_go_singleSelect, &Self::_go_multiSelect, &Self::_hint, &Self::_buffGrid, &Self::_buffTemplate,
       &Self::_single, &Self::_tip, &Self::_go_scrollview, &Self::OnBtnInfoClick, &Self::OnBtnResClick>(type);
}

// Slot 0 takes both an unknown army type and a service outside the table; a negative service fails
// the bound too, since the cast makes it huge. Service 4 gives "navy" just as 2 does, while 5
// gives "noConfig".
std::string_view PanelActorSelectInfo::GetIconByArmyType(int32_t armyType) {
  constexpr std::string_view BY_SERVICE[] = {"noConfig", "army", "navy", "air", "navy"};
  const auto* kind = ResourceLoader::ConfigSets()._configArmy.armyTypeMap.Find(armyType);
  return BY_SERVICE[kind && static_cast<size_t>(kind->serviceType) < std::size(BY_SERVICE) ? kind->serviceType : 0];
}

void PanelActorSelectInfo::Wake() {
  constexpr int OVER_THE_HUD = 10;
  // One offset for all keeps the panels' order among themselves.
  for (const auto& panel : GetObject().AllBelow<Panel>(true)) panel->depth += OVER_THE_HUD;
}

void PanelActorSelectInfo::Start() {
  SocketWorker::AddProtListener<view::ShortcutInfoRes>(this, &Self::OnShortcutInfoRes);
  CmdCombine::StatuChange.Add(this, &Self::OnCmdCombineChange);
  if (const auto selector = Selector::Instance()) selector->OnSelectionChange.Add(this, &Self::OnSelChange);
  if (const auto relations = DiplomacyManager::Instance())
    relations->OnDiplomacyChange.Add(this, &Self::OnDiplomacyChange);
}

void PanelActorSelectInfo::Frame() {
  constexpr uint64_t EVERY = 5;
  if (World::Current().FrameCount() % EVERY != 0) return;
  if (_selected) {
    FollowAlliance();
    _single->RefreshFromActor();
  }
  // A command that waits for its target takes the taps on the list.
  _hint->SetActive(!CommandManager::Instance()->isShowCancel);
  if (_go_multiSelect->IsActive()) FollowLosses();
}

void PanelActorSelectInfo::OnSelChange() {
  const Picks& picks = Selector::Instance()->Selections();
  // Cleared before anything else, so that an answer still under way for the former object is
  // dropped by the id checks.
  _selected.reset();
  if (picks.empty()) return;
  if (picks.size() == 1 && picks.front()._id) _selected = picks.front();
  _go_singleSelect->SetActive(_selected.has_value());
  _go_multiSelect->SetActive(picks.size() > 1);
  StandForPicks(GetObject(), picks);
  _tip->Hide();
  if (picks.size() > 1) return UpdateMultiUI();
  if (!_selected) return;
  ShowBuffs({});
  // An answer made up here with nothing but the id draws the object at once, so the former one's
  // figures don't linger until the server replies.
  OnShortcutInfoRes({.targetId = *_selected->_id});
  RequestShortcutInfo(*_selected->_id);
}

// One object.

/// Its colours go by the relation to its owner.
void PanelActorSelectInfo::OnDiplomacyChange(DiplomacyManager&) {
  if (_selected) RequestShortcutInfo(*_selected->_id);
}

/// Its owner may join another one while it is selected.
void PanelActorSelectInfo::FollowAlliance() {
  const auto actor = _selected->FindActor();
  // The exchange stores the new alliance and returns the old one, so each change asks once. With 7
  // stored and 9 on the actor, 7 differs from 9 and a request goes out; next time 9 meets 9.
  if (actor && std::exchange(_selected->_gangId, actor->GangId()) != actor->GangId()) {
    RequestShortcutInfo(*_selected->_id);
  }
}

// The two answers come back by different ways: the short info through the listener added in Start,
// the buffs through the continuation below. A teach battle asks for the short info alone.
void PanelActorSelectInfo::RequestShortcutInfo(const MapObjId& id) {
  SocketWorker::Send<view::ShortcutInfoReq>({id});
  if (GameLobbyManager::IsTeachBattle) return;
  Request<view::CLMapObjInfoReq, view::LCMapObjInfoRes>(this, {id}, {.isMasked = false})
      .Then([this, id](const view::LCMapObjInfoRes::Data& data) {
        if (_selected && _selected->_id == id) ShowBuffs(data.buffList);
      });
}

void PanelActorSelectInfo::OnShortcutInfoRes(const view::ShortcutInfoRes::Data& data) {
  if (!_selected || data.targetId != *_selected->_id) return;
  _single->UpdateSingleUI(*_selected, data);
  if (_single->LacksSupplies()) ShowSupplyTip();
}

void PanelActorSelectInfo::ShowSupplyTip() {
  // Each answer for a troop without supplies leads here, so this keeps a second guide from being
  // attached.
  if (GetObject().Get<UIGuide>()) return;
  UIGuide::Attach(&GetObject(), UIGuide::SUPPLIES, GuideStepEnum::Step7, {{.description = "Lobby_Guide_Tip10"}});
}

void PanelActorSelectInfo::ShowBuffs(const List<PNBuff>& all) {
  constexpr float LAST_SECONDS = 10;
  auto buffs = BuffInfo::Listed(all);
  // The prototype's lifetime decides whether a buff is listed; the pulse below goes by the
  // lifetime the server has sent.
  std::erase_if(buffs, [](const BuffInfo& buff) { return buff._protoBuff->lifetime < 1; });
  FillRows<PanelActorDetailBuff>(_buffGrid, _buffTemplate, buffs,
                                 [this](PanelActorDetailBuff& icon, const BuffInfo& buff) {
                                   icon._tip = _tip;
                                   icon.SetBuff(buff, false);
                                   // It pulses when it is about to end.
                                   const auto pulse = icon.GetObject().Get<TweenScale>();
                                   // With 45 seconds left the pulse waits 35. The delay is set
                                   // before the restart so that the new run uses it.
                                   pulse->delay = static_cast<float>(buff._pnBuff.lifetime) - LAST_SECONDS;
                                   pulse->Restart();
                                   pulse->SetEnabled(buff._pnBuff.lifetime > 0);
                                 });
}

void PanelActorSelectInfo::OnBtnInfoClick() {
  if (_selected && !GameLobbyManager::IsTeachBattle) OpenPopup<PanelActorDetail>()->Initialize(*_selected->_id);
}

void PanelActorSelectInfo::OnBtnResClick() {
  if (!_selected || GameLobbyManager::IsTeachBattle) return;
  constexpr auto TAB = PanelInternalAffaris::UIType::Resource;
  const auto* city = PanelCityMenu::GetCurrCityInfo();
  PanelInternalAffaris::OpenUI(
      TAB, false, PanelInternalAffaris::AutoSaveInfo{.selectType = TAB, .str = city ? city->name.Get() : "--"});
}

// Many.

void PanelActorSelectInfo::SelectOneByOne(Picks picks) {
  SetComineArmy(false);
  Selector::Instance()->SetMultiSelections(std::move(picks));
  SetComineArmy(true);  // a running command may have taken the offer, and then no list has used the switch up
}

void PanelActorSelectInfo::UpdateMultiUI() {
  // Reading the switch also turns it back to true, so one by one holds for this list only.
  _pgList = PickInfoGroup::Of(Selector::Instance()->Selections(), std::exchange(_needCombineArmy, true));
  ShowGroups(true);
}

/// The fallen leave the selection without a word.
void PanelActorSelectInfo::FollowLosses() {
  const Picks& picks = Selector::Instance()->Selections();
  if (picks.size() < 2) return OnSelChange();
  const auto isLost = [&](const PickInfo& pick) { return std::ranges::count(picks, pick._id, &PickInfo::_id) == 0; };
  size_t lost = 0;
  for (PickInfoGroup& group : _pgList) lost += std::erase_if(group.pis, isLost);
  if (lost > 0) {
    // The groups are thinned out rather than built anew, so a list that was one by one stays so.
    std::erase_if(_pgList, [](const PickInfoGroup& group) { return group.pis.empty(); });
    ShowGroups(false);
  }
  for (const auto& item : _go_multiSelect->AllBelow<PickInfoGroupItem>()) item->ShowCount();
}

void PanelActorSelectInfo::ShowGroups(bool isFromTheTop) {
  constexpr int MOST_LINES = 2;  // the others are scrolled to
  constexpr float SCROLL_BAR = 14;
  const auto count = static_cast<int>(_pgList.size());
  // Rounds up: with 5 to a line, 5 groups take one line and 6 take two, while 11 would take three
  // and are held at two. No groups still give one line.
  const int lines = std::clamp((count - 1) / _go_scrollview->PerLine() + 1, 1, MOST_LINES);
  const Grid& grid = *_go_scrollview->GetGrid();
  const int perLine = std::min(count, _go_scrollview->PerLine());  // what lies beside them can be tapped
  _go_scrollview->GetObject().Get<Widget>()->SetSize(
      {static_cast<float>(perLine) * grid.cellWidth + SCROLL_BAR, static_cast<float>(lines) * grid.cellHeight});
  World::Current().Service<Screen>().Settle();
  _go_scrollview->Init(
      {}, count, [this](Ref<Object> item, int index) { OnFillData(item, index); }, isFromTheTop);
}

void PanelActorSelectInfo::OnFillData(const Ref<Object>& item, size_t index) {
  // Rows are filled by index, so ShowGroups has to follow whenever _pgList changes.
  StandForPicks(*item, _pgList[index].pis);
  item->Below<PickInfoGroupItem>(true)->InitData(_pgList[index], {this, &Self::RemoveOnePick});
}

void PanelActorSelectInfo::RemoveOnePick(const PickInfoGroup& info) {
  const auto isOfGroup = [&](const PickInfo& pick) {
    return std::ranges::count(info.pis, pick._id, &PickInfo::_id) > 0;
  };
  Picks picks;
  std::set<std::pair<DiplomacyType, int32_t>> keys;
  bool isGrouped = true;
  for (const PickInfoGroup& group : _pgList) {
    // Matched by pick id, not by key, since in a one-by-one list several groups can share a key.
    if (std::ranges::any_of(group.pis, isOfGroup)) continue;
    picks.insert(picks.end(), group.pis.begin(), group.pis.end());
    // A key met twice among the remaining groups shows that the list was one by one, and it stays
    // so. Weapons 3 and 3 of one relation fail at the second insert; 3 and 4 pass, and combining
    // them would change nothing.
    isGrouped = isGrouped && keys.insert(group.Key()).second;
  }
  isGrouped ? Selector::Instance()->SetMultiSelections(std::move(picks)) : SelectOneByOne(std::move(picks));
}

void PanelActorSelectInfo::OnCmdCombineChange(bool change) {
  for (const auto& item : _go_multiSelect->AllBelow<PickInfoGroupItem>()) item->CmdCombineStatuChange(change);
}

}  // namespace kx
