/*
 * Builds a button for each gift pack of the current battlefield and marks those with a prize to
 * collect. Start fills _giftList and _giftButtons in the same order, then asks for the packs'
 * states one at a time. GiftPackStates holds the answers and reports them through OnChange, which
 * leads to the next question and to RefreshButtons. A change of the player's level refreshes the
 * buttons too, since it can open further prizes.
 */
#include "store/battle/PanelDailyRewardEntry.hpp"

#include "app/GameUtils.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "events/PanelEvents.hpp"
#include "lobby/role/CharacterInfoManger.hpp"
#include "protocol/lobby/pay.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/PanelGameStore.hpp"
#include "store/battle/PanelBattleGift.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelDailyRewardEntry) {
  Bind<&Self::_btn_account, &Self::_btn_gift, &Self::_btn_ad, &Self::OnBtnDailyClick, &Self::OnBtnGift, &Self::OnBtnAd,
       &Self::OnBtnAccount>(type);
}

std::vector<path::BattlefieldGiftpackage> PanelDailyRewardEntry::GetBattleGiftList(int32_t battleId) {
  std::vector<path::BattlefieldGiftpackage> packs;
  for (const auto& pack : ResourceLoader::ConfigSets().GetConfig<path::TBattlefieldGiftpackage>()) {
    if (pack.sceneId == battleId) packs.push_back(pack);
  }
  return packs;
}

std::vector<path::BattlefieldGiftpackageInfo> PanelDailyRewardEntry::GetBattlefieldGiftpackageInfoList(int32_t giftId) {
  std::vector<path::BattlefieldGiftpackageInfo> levels;
  for (const auto& level : ResourceLoader::ConfigSets().GetConfig<path::TBattlefieldGiftpackageInfo>()) {
    if (level.id == giftId) levels.push_back(level);
  }
  return levels;
}

bool PanelDailyRewardEntry::CanReceiveGift(int32_t giftId, const GiftPackStates::State& data, int32_t level,
                                           bool& allReceived) {
  const auto prizes = GetBattlefieldGiftpackageInfoList(giftId);
  // Compares counts alone, so it relies on recieveList holding each collected level of this pack
  // once. With prizes at 5, 10 and 15, level 5 collected and a player of level 12 who bought the
  // pack, the prize of 10 waits and allReceived is false. It is set for packs that weren't bought
  // as well.
  allReceived = prizes.size() == data.recieveList.size();
  return data.bought && std::ranges::any_of(prizes, [&](const auto& prize) {
           return prize.level <= level && !data.recieveList.Contains(prize.level);
         });
}

void PanelDailyRewardEntry::Start() {
  GiftPackStates::OfScene().OnChange.Add(this, &Self::OnPackChange);
  PlayerManager::Instance()->OnSynMainPlayer.Add(this, &Self::OnSynMainPlayer);
  _giftList = GetBattleGiftList(GameLobbyManager::CurrentBattlefield());
  FillRows(_btn_gift->Parent(), _btn_gift, _giftList, [this](const Ref<Object>& button, const auto& pack) {
    button->FindDeep("Icon")->Get<SpriteWidget>()->SetSprite(pack.icon.Stored());
    button->FindDeep("Label")->Get<Label>()->SetText(pack.name);
    // Appended row by row, so index i means the same pack here and in _giftList. A second fill
    // would need the list emptied first.
    _giftButtons.push_back(button);
  });
  _btn_ad->SetActive(GameUtils::GetShowAd());
  AskForNextPack();
  Tell<lobby::protocol::pay::GetDailyBoonUIReq>({});  // for the windows that show the daily gift
}

void PanelDailyRewardEntry::AskForNextPack() {
  if (_giftIndex < _giftList.size()) GiftPackStates::OfScene().RequestGiftPackageRecieveList(_giftList[_giftIndex].id);
}

void PanelDailyRewardEntry::OnPackChange(int32_t giftId) {
  // Only the answer for the pack now being asked for moves the queue on. Changes of other packs,
  // such as later ones after a purchase, just redraw the buttons.
  if (_giftIndex < _giftList.size() && _giftList[_giftIndex].id == giftId) {
    ++_giftIndex;
    AskForNextPack();
  }
  RefreshButtons();
}

void PanelDailyRewardEntry::OnSynMainPlayer() {
  // RefreshButtons goes through the whole prize table for each known pack, so a sync that leaves
  // the level unchanged is passed over.
  if (_playerLevel != PlayerManager::Instance()->MainPlayer()._level) RefreshButtons();
}

void PanelDailyRewardEntry::RefreshButtons() {
  _playerLevel = PlayerManager::Instance()->MainPlayer()._level;
  for (size_t i = 0; i < _giftButtons.size(); ++i) {
    const auto* state = GiftPackStates::OfScene().Find(_giftList[i].id);
    // No answer for this pack yet, so its button stays as it was.
    if (!state) continue;
    bool allReceived = false;
    const bool isWaiting = CanReceiveGift(_giftList[i].id, *state, _playerLevel, allReceived);
    _giftButtons[i]->SetActive(!allReceived);
    _giftButtons[i]->FindDeep("spr_effect")->SetActive(isWaiting);
  }
}

void PanelDailyRewardEntry::OnBtnDailyClick() { PanelEvents::Open(); }

void PanelDailyRewardEntry::OnBtnGift(Ref<Object> button) {
  OpenPopup<PanelBattleGift>({.isDimming = false})->Init(_giftList.at(RowOf(button).value()).id);
}

void PanelDailyRewardEntry::OnBtnAd() { UIManager::ShowPayStore(StoreTab::panelGiftStore, false); }

void PanelDailyRewardEntry::OnBtnAccount() { CharacterInfoManger::ShowOwnRole("Account"); }

}  // namespace kx
