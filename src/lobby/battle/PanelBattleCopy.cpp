/*
 * Lists the running copies of one battle and lets the player search them by number and enter one.
 * Init requests the list, and Fill keeps it in _copies and builds a row for each entry, so a row's
 * index is what later leads a click or a search back to its copy. Entering goes through the room
 * when Init was given a positive room id, and otherwise straight to the chosen copy.
 */
#include "lobby/battle/PanelBattleCopy.hpp"

#include "analytics/Monitor.hpp"
#include "app/Utility.hpp"
#include "base/format.hpp"
#include "config/battlefield.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

using namespace lobby::protocol::battle;

COMPONENT(PanelBattleCopy) {
  Bind<&Self::_item, &Self::_empty, &Self::_input, &Self::OnLoginBattleClick, &Self::OnSearchBtnClick,
       &Self::OnCloseBtnClick>(type);
}

void PanelBattleCopy::Init(int32_t battleId, int64_t roomId, Callback<> callback) {
  _battleId = battleId;
  _roomId = roomId;
  _callback = std::move(callback);
  Request<ShowBattlecopyListReq, ShowBattlecopyListRep>(this, {.battleId = battleId}, {.isRepeated = true})
      .Then([this](const ShowBattlecopyListRep::Data& reply) { Fill(reply.battlecopyList); });
}

void PanelBattleCopy::Fill(const List<LobbyBattlecopyBean>& copies) {
  _copies = copies;
  _empty->SetActive(copies.IsEmpty());
  const auto* battlefield = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(_battleId);
  // Name and player limit come from this row, so without it no rows are filled, though the copies
  // are kept and the empty mark is set.
  if (!battlefield) return;
  // Progress arrives as a share: 0.256 is shown as 25.6%.
  FillRows(_item->Parent(), _item, copies, [&](const Ref<Object>& row, const LobbyBattlecopyBean& copy) {
    const auto set = [&](const char* name, const std::string& text) {
      row->FindDeep(name)->Get<Label>()->SetText(text);
    };
    set("id", std::to_string(copy.id));
    set("name", battlefield->name);
    set("startTime", Utility::SecondsToTimeLeftString(copy.elapsed));
    set("playerNum", Format("{0}/{1}", copy.joinBattleNum, battlefield->playerLimit));
    set("progress", Format("{0:0.#}%", copy.progress * 100));
  });
}

void PanelBattleCopy::OnLoginBattleClick(Ref<Object> button) {
  constexpr int32_t NOT_JOINABLE = 178;
  // The index has to fit _copies, so the list and the rows must change together. A button outside
  // a numbered row would make value() throw.
  const LobbyBattlecopyBean& copy = _copies[RowOf(button).value()];
  if (!copy.joinable) return ErrCodeManager::ShowServerError(NOT_JOINABLE);
  // The room's request belongs to the UI manager's object instead of this panel, so the panel can
  // close right after sending it.
  if (_roomId > 0) {
    // The window closes before the answer. The cards lead into the battle as soon as they know of it.
    Request<LobbyRoomIntoBattleInstance>(UIManager::Instance().Get(), {.roomId = _roomId, .instanceId = copy.id})
        .Then(&GameLobbyManager::RequestDoingBattleCopy)
        .Else(&GameLobbyManager::AskAfterLoss);
    _callback();
    return ClosePopup(this);
  }
  Monitor::ChooseBattleServerEnter(copy.battleId, fmt::format("{}:{}", copy.ip.Stored(), copy.port.Stored()));
  GameLobbyManager::RequestEnterBattle(copy);
}

/// Shows the copies whose number has what was typed in it.
void PanelBattleCopy::OnSearchBtnClick() {
  const std::string& wanted = _input->Text();
  const auto rows = _item->Parent();
  for (auto& row : rows->Children()) {
    // The template row gets no index and is passed over, as are rows past the end of the present
    // list; both keep their visibility.
    const auto index = row == _item ? std::nullopt : RowOf(row);
    if (!index || *index >= _copies.Size()) continue;
    // Typing "12" keeps 12, 112 and 120. An empty text is found in every number, so it shows all
    // copies just as "ALL" does.
    row->SetActive(wanted == "ALL" || std::to_string(_copies[*index].id).find(wanted) != wanted.npos);
  }
  // Arranging follows the change of visibility, so that the rows left can close the gaps before
  // the scroll position is reset.
  ArrangeRows(rows);
  rows->Above<ScrollArea>()->ResetPosition();
}

void PanelBattleCopy::OnCloseBtnClick() { ClosePopup(this); }

}  // namespace kx
