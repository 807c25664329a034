/*
 * Shows one technology with its power, its figures as bars and its needs, and sends the request
 * that unlocks or raises it. Init sets the card and draws what is known at once; after that both
 * tree events lead to OnTree, which rebuilds _state and redraws from it. The level before the
 * change decides whether the bars grow or are drawn afresh. Technology points run in a loop of
 * their own: ask, reply, countdown, ask again.
 */
#include "tech/tree/panelTechDeblock.hpp"

#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/PanelTechAndPolicy.hpp"
#include "tech/card_values.hpp"
#include "tech/tree/panelTechnologyTree.hpp"
#include "tech/tree/tech_power.hpp"
#include "tech/tree/vok_slider.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::gang;

struct PowerKind {
  const char* caption;
  float path::LobbyTechCost::*factor;
};
// The window shows one line for each entry, in this order. The member pointer picks the column, so
// the same code reads all the figures.
constexpr PowerKind TECHDEBLOCK_POWER[] = {{"ACTOR_DETAIL_INFANTRY_ATTACK", &path::LobbyTechCost::infantryFactor},
                                           {"ACTOR_DETAIL_VEHICLE_ATTACK", &path::LobbyTechCost::vehicleFactor},
                                           {"ACTOR_DETAIL_ARMOR_ATTACK", &path::LobbyTechCost::armorFactor},
                                           {"ACTOR_DETAIL_BUILDING_ATTACK", &path::LobbyTechCost::buildFactor},
                                           {"ACTOR_DETAIL_SHIP_ATTACK", &path::LobbyTechCost::shipFactor},
                                           {"ACTOR_DETAIL_AIR_ATTACK", &path::LobbyTechCost::airFactor},
                                           {"TECH_TREE_SUBMARINE_ATTACK", &path::LobbyTechCost::subFactor},
                                           {"ACTOR_DETAIL_UNITS", &path::LobbyTechCost::hpFactor},
                                           {"ACTOR_DETAIL_INFO_DEFENSE", &path::LobbyTechCost::dfFactor}};

// Cuts the figure to a whole number, so 12.9 shows as 12. A level without figures counts as 0.
int32_t FigureAt(int32_t weaponId, int32_t level, const PowerKind& kind) {
  const auto figures = TechFiguresAt(weaponId, level);
  return figures ? static_cast<int32_t>(*figures.*kind.factor) : 0;
}

// A weapon without technology rows is looked up at level 0.
int32_t HighestFigure(int32_t weaponId, const PowerKind& kind) {
  const auto* highest = HighestLevelOf(weaponId);
  return FigureAt(weaponId, highest ? highest->level : 0, kind);
}

/// Bars compare a weapon with the best of its kind, such as heavy tanks.
int32_t BestOfItsKind(int32_t weaponId, const PowerKind& kind) {
  const auto& weapons = ResourceLoader::ConfigSets()._configGameUnit.weapons;
  const auto* weapon = weapons.Find(weaponId);
  // Stays 0 for a weapon that isn't in the table, since no other weapon can then match its type.
  int32_t best = 0;
  for (const auto& [id, other] : weapons) {
    if (weapon && other.armyType == weapon->armyType) best = std::max(best, HighestFigure(id, kind));
  }
  return best;
}

// A level without a row in the cost table adds nothing.
int32_t PowerAddedAt(int32_t weaponId, int32_t level) {
  const auto* row = ResourceLoader::ConfigSets()._configLobbyTechCost.Get(weaponId, level);
  return row ? PowerOfLevel(*row) : 0;
}

}  // namespace

COMPONENT(panelTechDeblock) {
  Bind<&Self::_textureIcon, &Self::_name, &Self::_powerLabel, &Self::_spPelIcon, &Self::_vokSlider,
       &Self::_sciencePointTransform, &Self::_MaxLevelLabel, &Self::_consumeResourceObj, &Self::_buttonObj,
       &Self::_button1Obj, &Self::OnButtonClick, &Self::OnButtonClick1, &Self::OnClose>(type);
}

void panelTechDeblock::Wake() {
  TechAndPolicyManager::OnTechChange.Add(this, &Self::OnTree);
  TechAndPolicyManager::OnTechLevelUpChange.Add(this, &Self::OnTree);
  SocketWorker::AddProtListener<LobbysynTechInfoRep>(this, &Self::OnTechPoint);
}

void panelTechDeblock::Init(const Card& info, Ref<panelTechnologyTree> parentTree) {
  // Replacing the whole state also drops the level of a card shown before, so that it isn't taken
  // for this card's former level.
  _state = {.card = info};
  _parentTree = parentTree;
  _spPelIcon->SetSprite(DefenceIconOf(info.id));
  // The tree may not have arrived yet; an empty one fills the window until an event brings the
  // real one.
  OnTree(TechAndPolicyManager::Tree(CardKind::Tech).value_or(CardTree()));
  AskTechPoints();
}

void panelTechDeblock::OnTree(const CardTree& tree) {
  // Must be read before the next line replaces the state, or growth could no longer be noticed.
  const int32_t formerLevel = _state.level;
  _state = CardState::Of(_state.card, tree, tree.CountOf(Good::GOLD));
  _textureIcon->Show(_state.Goods(), _state.level);
  ShowQualityName(*_name, _state.Goods());
  ShowPower(formerLevel);

  _MaxLevelLabel->SetActive(_state.isMaxLevel);
  _consumeResourceObj->GetObject().SetActive(!_state.isMaxLevel);
  if (!_state.isMaxLevel) _consumeResourceObj->Show(_state);
  _buttonObj->GetObject().SetActive(_state.IsLock());
  _button1Obj->GetObject().SetActive(!_state.IsLock() && !_state.isMaxLevel);
  for (const auto& button : {_buttonObj, _button1Obj}) button->SetEnabled(!_state.LackOfResource());
}

void panelTechDeblock::ShowPower(int32_t formerLevel) {
  // At the highest level next equals level, so every gain below comes out as 0 and no green text
  // is added.
  const int32_t id = _state.card.id, level = _state.level, next = _state.isMaxLevel ? level : level + 1;
  // Both values are totals for their level, so the gain is their difference: 40 at level 3 and 52
  // at level 4 give "+12".
  const int32_t gain = PowerAddedAt(id, next) - PowerAddedAt(id, level);
  _powerLabel->SetText(PowerText(id, PowerAddedAt(id, level)) + (gain > 0 ? Format(" [-][00ff00]+{0}", gain) : ""));

  // Only a step of exactly one level from a level above 0 is animated. Going from 3 to 4 grows the
  // bars, while 0 to 1, 3 to 3 or 3 to 5 draws them afresh.
  const bool hasGrown = formerLevel > 0 && level == formerLevel + 1;
  FillRows(_vokSlider->Parent(), _vokSlider, std::span(TECHDEBLOCK_POWER), [&](auto& line, const PowerKind& kind) {
    const int32_t now = FigureAt(id, level, kind), increase = FigureAt(id, next, kind) - now;
    const Object& row = *line;
    row.Find("key")->Get<Label>()->SetKey(kind.caption);
    row.Find("num")->Get<Label>()->SetText(now < 1 ? "--" : std::to_string(now));
    row.Find("add")->Get<Label>()->SetText(increase > 0 ? Format("+{0}", increase) : "");
    const auto bar = row.Below<vok_slider>();
    // The bar already holds the increase promised last time and adds that itself, so it needs only
    // the next one.
    if (hasGrown) return bar->GrowLevel(increase);
    bar->Init(BestOfItsKind(id, kind), HighestFigure(id, kind), now, increase);
  });
}

// Technology points, where the lobby has any.

void panelTechDeblock::AskTechPoints() { Tell<LobbysynTechInfoReq>({}); }

void panelTechDeblock::OnTechPoint(const LobbysynTechInfoRep::Data& points) {
  _sciencePointTransform->SetActive(points.max > 0);
  _sciencePointTransform->Find("num")->Get<Label>()->SetText(std::to_string(points.techPoint));
  const auto time = _sciencePointTransform->Find("time")->Get<Label>();
  if (points.techPoint >= points.max) {
    // With the points full there is nothing to wait for, and a countdown left running would ask
    // the lobby again.
    Countdown::Stop(time);
    return time->SetText("");
  }
  const auto seconds = static_cast<double>(std::max<int64_t>(points.time, 1));  // it asks no more often than that
  // At its end the countdown asks for the points again, and the reply starts the next one. The
  // time left comes in milliseconds, hence the division.
  Countdown::Start(time, seconds, {this, &Self::AskTechPoints}, [](int64_t left) {
    return "(" + Utility::SecondsToTimeLeftString(static_cast<double>(left / 1000)) + ")";
  });
}

// Buttons.

void panelTechDeblock::OnButtonClick() {
  Request<LobbyTechInfoUnLockReq, LobbyTechInfoUnLockRep>(this, {.techId = _state.card.id})
      .Then([this](const LobbyTechInfoUnLockRep::Data& reply) {
        NoticeTechChange(reply.tech.weaponId);
        GameUtils::SynPlayerGem(true);
        AskTechPoints();
        // The tree's window may have gone before the answer came.
        if (!_parentTree) return;
        // RefreshTree hides the display of the running unlock and OnUnlockBegun shows it again, so
        // the order matters: the other way round the display would vanish at once.
        _parentTree->RefreshTree();
        _parentTree->OnUnlockBegun(reply.tech);
      })
      .Else([](int32_t code) {
        // Without an answer it is unknown whether the lobby carried out the unlock, so the tree is
        // fetched to find out.
        if (code == NO_ANSWER) TechAndPolicyManager::RequestTree(CardKind::Tech);
      });
}

void panelTechDeblock::OnButtonClick1() { PanelTechAndPolicy::SendLobbyTechInfoLevelUpReq(_state.card.id); }

void panelTechDeblock::OnClose() { ClosePopup(this); }

}  // namespace kx
