/*
 * Shows one relation, sends the player's wish to change it and closes on the server's reply. Init
 * fills the labels and keeps the target; each button then leads through AskFor to the manager,
 * which is given an alliance id or a commander's name depending on `_gangDip`. The two kinds of
 * reply meet in Conclude. A change reported by the manager only redraws the current relation and
 * leaves the popup open.
 */
#include "diplomacy/PanelDiplomacy.hpp"

#include "app/session/SocketWorker.hpp"
#include "base/text.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "diplomacy/PanelWarNewsDiplomacy.hpp"
#include "resources/Localization.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

using ls::protocol::battlearrange::LogicDipRelationChangeRes;
using ls::protocol::relation::AddRelationRes;

// By relation, from 1.
constexpr const char* RELATION_COLORS[] = {"[ff0000]", "[00ff00]", "[ff00ff]"};
constexpr const char* RELATION_NAMES[] = {"Diplomacy_Enemy", "Diplomacy_Friend", "Diplomacy_Neutral"};

}  // namespace

COMPONENT(PanelDiplomacy) {
  Bind<&Self::_lbl_title, &Self::_note, &Self::_lbl_curDt, &Self::ToEnemy, &Self::ToFriend, &Self::ToNormal,
       &Self::Close>(type);
}

void PanelDiplomacy::Wake() {
  SocketWorker::AddProtListener<AddRelationRes>(this, &Self::OnAddRelationRes);
  SocketWorker::AddProtListener<LogicDipRelationChangeRes>(this, &Self::OnLogicDipRelationChangeRes);
  // Without a manager the popup keeps showing the relation that Init was given.
  if (const auto manager = DiplomacyManager::Instance()) manager->OnDiplomacyChange.Add(this, &Self::OnDiplomacyChange);
}

void PanelDiplomacy::Init(const std::string& targetPlayerName, const std::string& targetGangName, int64_t targetGangId,
                          bool gangDip, DiplomacyType curDt, int64_t targetPlayerId) {
  _targetPlayerName = targetPlayerName;
  _targetPlayerId = targetPlayerId;
  _targetGangId = targetGangId;
  _gangDip = gangDip;
  _lbl_title->SetText(Localization::Get(gangDip ? "Diplomacy_Gang_Title" : "Diplomacy_Title"));
  _note->SetText(Format(Localization::Get(gangDip ? "Diplomacy_Gang_Note" : "Diplomacy_Note"),
                        Verbatim(targetPlayerName), Verbatim(targetGangName)));
  ShowRelation(curDt);
}

void PanelDiplomacy::ShowRelation(DiplomacyType relation) {
  // The parsed relation has to lie between 1 and 3, as it indexes both tables after 1 is taken
  // off: 3 gives entry 2, "[ff00ff]" and "Diplomacy_Neutral".
  _curDip = static_cast<int32_t>(DiplomacyManager::ParseRelation(static_cast<int32_t>(relation)));
  _lbl_curDt->SetText(Format(Localization::Get("Diplomacy_Current"), RELATION_COLORS[_curDip - 1],
                             Localization::Get(RELATION_NAMES[_curDip - 1])));
}

void PanelDiplomacy::OnDiplomacyChange(DiplomacyManager& manager) {
  ShowRelation(_gangDip ? manager.GetDiplomacy(_targetGangId, _targetGangId, 0)
                        : manager.GetDiplomacy(_targetPlayerId, manager.NO_GANG, 0));
}

void PanelDiplomacy::AskFor(DiplomacyType relation) {
  // A copy is needed because OnDiplomacyChange may overwrite `_curDip` before the reply arrives,
  // and the message depends on where the change began.
  _srcDip = _curDip;  // the reply between alliances doesn't tell it
  _destDip = static_cast<int32_t>(relation);
  if (_gangDip) {
    DiplomacyManager::Instance()->ChangeGangRelation(_targetGangId, _destDip);
  } else {
    DiplomacyManager::Instance()->ChangeRelation(_targetPlayerName, _destDip);
  }
}

void PanelDiplomacy::OnAddRelationRes(const AddRelationRes::Data& reply) {
  Conclude(reply.retCode, reply.fromRelationType, reply.typeId);
}

void PanelDiplomacy::OnLogicDipRelationChangeRes(const LogicDipRelationChangeRes::Data& reply) {
  Conclude(reply.retCode, _srcDip, _destDip);
}

// Any result but 0 is shown as a server error. The popup closes in both cases, so another try
// needs it opened again.
void PanelDiplomacy::Conclude(int32_t result, int32_t from, int32_t to) {
  if (result != 0) {
    ErrCodeManager::ShowServerError(result);
  } else {
    PanelWarNewsDiplomacy::ShowMessage_ChangeDiplogmacy(from, to, _gangDip);
  }
  Close();
}

void PanelDiplomacy::Close() { ClosePopup(this); }

}  // namespace kx
