/*
 * Shows the role's past battles and leads from each finished one to its result. `Start` binds the
 * list to `Fill` and then asks the lobby for the records. When a reward is collected in the result
 * window, `OnCollectReward` updates the local record, the rows and the red point of the message
 * centre.
 */
#include "mail/history/PanelBattlefieldHistory.hpp"

#include "base/format.hpp"
#include "battlefield/result/PanelNewBattlefieldResult.hpp"
#include "config/battlefield.hpp"
#include "mail/PanelMessages.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

using namespace lobby::protocol::battle;

COMPONENT(PanelBattlefieldHistory) {
  Bind<&Self::_heads, &Self::_scrollView, &Self::_emptyDescLabel, &Self::OnShowDetailBtnClick, &Self::OnClose>(type);
}

void PanelBattlefieldHistory::Start() {
  _records.Bind(_scrollView, &Self::Fill);
  Request<LobbyBattlefieldHistoryReq, LobbyBattlefieldHistoryRes>(this, {}, {.isRepeated = true})
      .Then([this](const LobbyBattlefieldHistoryRes::Data& reply) {
        // The minus puts later times first: 200 and 100 become -200 and -100. Widening comes
        // before it, so that the negation can't overflow.
        _records.Show(reply.battlefields, [](const Card& record) { return -int64_t{record.stopTime}; });
        _heads->SetActive(!reply.battlefields.IsEmpty());
        _emptyDescLabel->SetActive(reply.battlefields.IsEmpty());
      });
}

void PanelBattlefieldHistory::Fill(const Ref<Object>& row, const Card& record) {
  constexpr int32_t OF_ALLIANCES = 2;
  const auto* field = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(record.modelId);
  // A battle missing from the configuration still gets its row, with name, player count and type
  // left blank.
  WriteIn(row, "Name", field ? field->name.Get() : "");
  WriteIn(row, "Id", Format("id:{0}", record.id));
  WriteIn(row, "Count", field ? Format(Localization::Get("BATTLE_INFO_PLAYER_NUM"), field->playerLimit) : "");
  const bool isOfAlliances = field && field->memberType == OF_ALLIANCES;
  const char* type = isOfAlliances ? "LOBBY_BATTLE_HISTORY_TYPE_GANG" : "LOBBY_BATTLE_HISTORY_TYPE_ROLE";
  WriteIn(row, "Type", field ? Localization::Get(type) : "");

  const bool isEnd = record.currState == Card::End;
  // Widened before multiplying, as 1700000000 * 1000 doesn't fit 32 bits.
  const int64_t end = UtilityTools::UtcToServerTime(int64_t{record.stopTime} * 1000);
  WriteIn(row, "Date", isEnd ? FormatDate(end, "yyyy-MM-dd HH:mm") : "-");
  // `state` becomes true in `OnCollectReward`, which hides this at the next refresh.
  row->FindDeep("Tips")->SetActive(!record.state);
  row->FindDeep("Detail")->SetActive(isEnd);
  row->FindDeep("NotFinished")->SetActive(!isEnd);
}

void PanelBattlefieldHistory::OnShowDetailBtnClick(Ref<Object> button) {
  const Card record = _records.Of(button);
  const auto result = PanelNewBattlefieldResult::Open();
  result->Init(record.id, record.modelId);
  result->onCollectReward = {this, &Self::OnCollectReward};
}

void PanelBattlefieldHistory::OnCollectReward(int32_t battleInstanceId) {
  // The record may not be in the list, and then nothing is marked.
  if (Card* record = _records.Find([&](const Card& each) { return each.id == battleInstanceId; })) record->state = true;
  _records.Refresh();
  // There is no such window when the history is open by itself. The point goes out only when every
  // record has its `state` set: with two of three set it stays on.
  if (const auto window = GetObject().Above<PanelMessages>(true)) {
    window->SetHistoryPoint(!std::ranges::all_of(_records.Items(), &Card::state));
  }
}

void PanelBattlefieldHistory::OnClose() { ClosePopup(this); }

}  // namespace kx
