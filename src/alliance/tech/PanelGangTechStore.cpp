/*
 * Lets an officer choose which studied effects are in force. _data holds the lobby's last known
 * state and _setChoose the player's draft; UpdatePanel redraws both lists and the figures from
 * these two. TakeEffects merges a fresh state into the draft, and Toggle changes the draft alone.
 * OnCommitChoose fetches the state once more, merges it and only then lets Commit send the draft.
 */
#include "alliance/tech/PanelGangTechStore.hpp"

#include "alliance/membership.hpp"
#include "analytics/Monitor.hpp"
#include "base/format.hpp"
#include "config/tech.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/widgets/SetGreyed.hpp"

namespace kx {

using namespace lobby::protocol::gang;

namespace {

/// Those that the table knows.
std::vector<GangTech> EffectsOf(const Set<int32_t>& ids) {
  std::vector<GangTech> effects;
  for (const int32_t id : ids) {
    if (const auto* tech = ResourceLoader::ConfigSets().GetConfig<path::TLobbyGangTechinfo>().Get(id))
      effects.push_back(*tech);
  }
  return effects;
}

void ShowEffect(const Ref<Object>& row, const GangTech& tech) {
  row->FindDeep("spr_head")->Get<TextureWidget>()->SetTexture(PictureOf(tech));
  WriteIn(row, "lbl_name", tech.name.Get());
}

}  // namespace

COMPONENT(PanelGangTechStore) {
  Bind<&Self::_scrollView_tech, &Self::_chosenRows, &Self::_listItem_choose, &Self::_noneChosen, &Self::_maintenance,
       &Self::_gold, &Self::_count, &Self::_use, &Self::_tip, &Self::_commit, &Self::OnChoose, &Self::OnUnchoose,
       &Self::OnInfo, &Self::OnCommitChoose, &Self::OnClose>(type);
}

void PanelGangTechStore::Wake() {
  _effects.Bind(_scrollView_tech, [this](const Ref<Object>& row, const GangTech& tech) { OnFillData_tech(row, tech); });
}

void PanelGangTechStore::RequestEffects() {
  Request<LobbyGangTechInfoEffectReq, LobbyGangTechInfoEffectRep>(this, {.gangId = GameLobbyManager::RoleData.gangId},
                                                                  {.isMasked = false, .isRepeated = true})
      .Then(&Self::TakeEffects)
      .Else(FollowGangRefusal);
}

/// The choice follows what other officers have put in force or withdrawn. What the player has changed himself stays.
void PanelGangTechStore::TakeEffects(const Effects& reply) {
  // The former active set is kept to tell the lobby's changes from the player's. With 1 and 2
  // active before, a draft of 1 and 3, and a reply of 2 and 4, effect 1 is dropped and 4 added. 3
  // stays, and 2 is not brought back, since the player had removed it. On the first reply the
  // former set is empty, so the draft takes over what is active.
  const auto before = std::exchange(_data, reply).activeEffects;
  std::erase_if(_setChoose, [&](const GangTech& tech) {
    return before.Contains(tech.id) && !reply.activeEffects.Contains(tech.id);
  });
  for (const GangTech& tech : EffectsOf(reply.activeEffects)) {
    if (!before.Contains(tech.id) && !IsChosen(tech)) _setChoose.push_back(tech);
  }
  UpdatePanel();
}

void PanelGangTechStore::UpdatePanel() {
  int32_t upkeep = 0;
  // Upkeep and count describe what is in force, not the draft.
  for (const GangTech& tech : EffectsOf(_data.activeEffects)) upkeep += tech.maintenanceGold;
  _maintenance->SetText(std::to_string(upkeep));
  _gold->SetText(GangGoldText(_data.gangGold));
  _count->SetText(fmt::format("{}/{}", _data.activeEffects.Size(), MOST_CHOSEN));
  _use->SetText(Localization::Get(_data.valid ? "GangTechStore_EnabelUse" : "GangTechStore_DisableUse"));
  _use->SetColor(_data.valid ? UIManager::ColorGreen() : UIManager::ColorRed());
  _tip->SetText(Format(Localization::Get("GangTechStore_Tip"), _data.checkTime.Get()));
  // Depends on the draft as well as on _data, so a change to either has to end in UpdatePanel.
  _commit->SetEnabled(CanCommit());

  List<GangTech> effects;
  for (const GangTech& tech : ResourceLoader::ConfigSets().GetConfig<path::TLobbyGangTechinfo>()) {
    if (tech.IsEffect()) effects.Add(tech);
  }
  _effects.Update(effects);
  FillRows(_chosenRows, _listItem_choose, _setChoose, ShowEffect);
  _noneChosen->SetActive(_setChoose.empty());
}

/// What is in force already costs nothing to keep.
bool PanelGangTechStore::CanCommit() const {
  int32_t cost = 0;
  // Equal sizes with no new member mean the same set, which holds because the draft has no
  // duplicates. With 1 and 2 active, a draft of 1 and 3 costs only 3's price. A draft of just 1
  // differs by its size and costs 0.
  bool isSame = _setChoose.size() == _data.activeEffects.Size();
  for (const GangTech& tech : _setChoose) {
    if (_data.activeEffects.Contains(tech.id)) continue;
    cost += tech.chooseGold;
    isSame = false;
  }
  return !isSame && _data.gangGold >= static_cast<float>(cost);
}

bool PanelGangTechStore::IsChosen(const GangTech& tech) const {
  return std::ranges::count(_setChoose, tech.id, &GangTech::id) > 0;
}

void PanelGangTechStore::OnFillData_tech(const Ref<Object>& row, const GangTech& tech) const {
  const bool isStudied = _data.studiedEffects.Contains(tech.id);
  const auto showCost = [&](std::string_view label, int32_t gold, std::string_view unit) {
    // A price turns red only for a studied effect; one that cannot be chosen yet keeps white
    // figures.
    const bool isLacking = isStudied && _data.gangGold < static_cast<float>(gold);
    WriteIn(row, label, fmt::format("{}/{}", gold, Localization::Get(unit)))
        ->SetColor(isLacking ? UIManager::ColorRed() : UIManager::ColorWhite());
  };
  StandFor(*row, tech.id, IsChosen(tech));  // a double click sets it once
  ShowEffect(row, tech);
  showCost("lbl_chooseCost", tech.chooseGold, "Unit_Time");
  showCost("lbl_maintenanceCost", tech.maintenanceGold, "GANG_PER_DAY");
  SetGreyed(row->FindDeep("spr_head"), !isStudied);
  row->Find("lbl_unstudied")->SetActive(!isStudied);
  row->Find("spr_choose")->SetActive(isStudied);
  row->Find("spr_choose")->Get<SpriteWidget>()->SetSkin(IsChosen(tech) ? "check.on" : "check");
}

// The technology is taken by value, so its id stays intact while erase_if moves the elements of
// the draft.
void PanelGangTechStore::Toggle(GangTech tech) {
  if (IsChosen(tech)) {
    // Removal is tried first, so an entry can be taken out even when the draft is full or the
    // effect is no longer listed as studied.
    std::erase_if(_setChoose, [&](const GangTech& each) { return each.id == tech.id; });
  } else if (!_data.studiedEffects.Contains(tech.id)) {
    return;
  } else if (_setChoose.size() < MOST_CHOSEN) {
    _setChoose.push_back(std::move(tech));
  } else {
    UIManager::ShowErrorMessage(Localization::Get("GangTechStore_Tip_MaxSelect"));
  }
  UpdatePanel();
}

void PanelGangTechStore::OnInfo(Ref<Object> button) {
  // An effect without a policy opens no info.
  if (const path::Policy* policy = PolicyOfEffect(_effects.Of(button).effectId))
    UIManager::ShowInfo(policy->describe.Get());
}

/// The whole choice is sent, so it has to begin with what is in force now.
void PanelGangTechStore::OnCommitChoose() {
  Request<LobbyGangTechInfoEffectReq, LobbyGangTechInfoEffectRep>(this, {.gangId = GameLobbyManager::RoleData.gangId})
      .Then([this](const Effects& reply) {
        // Merging before sending keeps the changes of other officers: the set that Commit sends
        // replaces the active one, and a stale draft would undo them.
        TakeEffects(reply);
        Commit();
      })
      .Else(FollowGangRefusal);
}

void PanelGangTechStore::Commit() {
  // Toggle keeps to the limit, but the merge just before can exceed it, for example when another
  // officer has activated an effect while the player filled the last place.
  if (_setChoose.size() > MOST_CHOSEN)
    return UIManager::ShowErrorMessage(Localization::Get("GangTechStore_Tip_MaxSelect"));
  // Checked again because the fresh state may have less gold or already equal the draft.
  if (!CanCommit()) return;
  Set<int32_t> ids;
  for (const GangTech& tech : _setChoose) {
    ids.Add(tech.id);
    Monitor::ChooseGangTech(tech.name.Stored());
  }
  Request<LobbyGangChangeTechInfoEffectReq, LobbyGangChangeTechInfoEffectRep>(
      this, {.gangId = GameLobbyManager::RoleData.gangId, .activeEffects = ids})
      .Then([this, ids](const LobbyGangChangeTechInfoEffectRep::Data& reply) {
        _data.gangGold = reply.gangGold;
        _data.activeEffects = ids;
        _data.valid = true;
        UpdatePanel();
      })
      .Else([this](int32_t code) {
        FollowGangRefusal(code);
        // Without an answer it is unknown whether the lobby has made the change, so its state is
        // asked for again.
        if (code == NO_ANSWER) RequestEffects();
      });
}

void PanelGangTechStore::OnClose() { ClosePopup(this); }

}  // namespace kx
