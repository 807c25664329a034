/*
 * Finishes or cancels the process that a building's state stands for. Both ways of finishing first
 * get a quote: AskToFinish puts it before the player and pays when he agrees, FinishUnasked pays
 * as soon as it arrives. A cancellation needs no quote, only a confirmation. The callbacks hold
 * copies of the building, so they act on the state it had when the call was made.
 */
#include "battlefield/command/buildings/processes.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "mission/tutorial/CreateCommonBuildingReqHandle.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/processes.hpp"
#include "resources/Localization.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/boxes/LeftTimeChangeCrystalInfo.hpp"

namespace kx {
namespace {

using ls::protocol::ProcessToFinish;
using ls::protocol::quick::QuickFunction;
using QuickQuote = ls::protocol::quick::QuickProgressDiamondRes::Data;

// How a finish is asked for, priced and reported. The defaults stand for whatever a case below
// leaves out: a finish without a `purchase` is not reported, and one without a `question` gets an
// empty text.
struct QuickFinishKind {
  const char* question = nullptr;
  CrystalPriceType price = CrystalPriceType::Common;
  Monitor::PurchaseType purchase = Monitor::PurchaseType::None;
};

QuickFinishKind QuickFinishKindOf(const WorkingObject& building) {
  using enum CrystalPriceType;
  using Purchase = Monitor::PurchaseType;
  // Pacifying an annex is put to the player as a rebuilding, though its price and its report stay
  // those of pacifying.
  const bool isAnnex = ActorKinds::IsSubBuildingTp(building.armyType);
  switch (ProcessToFinish(building.state).type) {
    case QuickFunction::Build:
      return {"PROGRESS_FINISH_BUILD_QUICK", BuildingLeftTime};
    case QuickFunction::BuildUpLevel:
      return {"PROGRESS_FINISH_LEVELUP_QUICK", BuildingLeftTime, Purchase::finishBuild};
    case QuickFunction::Rebuild:
      return {"PROGRESS_FINISH_REBUILD_QUICK", BuildingLeftTime, Purchase::finishRebuild};
    case QuickFunction::Pacify:
      return {isAnnex ? "PROGRESS_FINISH_REBUILD" : "PROGRESS_FINISH_PACIFYING_QUICK", RepireLeftTime,
              Purchase::finishPacify};
    case QuickFunction::Destroy:
      return {"PROGRESS_FINISH_DESTROYBUILDING_QUICK", BuildingLeftTime};
    default:  // only the founding of a citadel has no name there
      return {MapObjState::Has(building.state, MapObjState::MiracleRebuilding) ? "PROGRESS_FINISH_REBUILD_QUICK"
                                                                               : nullptr};
  }
}

std::string QuickFinishQuestion(const WorkingObject& building) {
  const char* key = QuickFinishKindOf(building).question;
  return key ? Format(Localization::Get(key), building.name) : "";
}

void PayToFinish(const WorkingObject& building, int32_t price) {
  // Reported before the request is sent, while the balance doesn't yet reflect this payment. A
  // price of 120 against 50 crystals reports 70; against 200 it reports 0, not a negative number.
  if (const auto purchase = QuickFinishKindOf(building).purchase; purchase != Monitor::PurchaseType::None) {
    Monitor::Purchase(purchase, 1, std::max(0, price - GameUtils::CrystalNum()));  // what diamonds make up for
  }
  if (GameLobbyManager::IsTeachBattle) return CreateCommonBuildingReqHandle::FinishBuild(building.id);
  // The price is not part of the request: it serves the box and the report.
  SocketWorker::Send<ls::protocol::quick::QuickProgressReq>({building.id, ProcessToFinish(building.state)});
}

/// The tutorial has no server to ask, and gives it away.
void QuoteFinish(Component* owner, const WorkingObject& building, std::function<void(const QuickQuote&)> onQuote) {
  if (GameLobbyManager::IsTeachBattle) return onQuote({.id = building.id});
  Request<ls::protocol::quick::QuickProgressDiamondReq, ls::protocol::quick::QuickProgressDiamondRes>(
      owner, {building.id, ProcessToFinish(building.state)})
      .Always([id = building.id, onQuote](const QuickQuote& quote) {
        // A failed quote, or one for another building, is dropped: no box opens and nothing is
        // paid.
        if (quote.retCode == 0 && quote.id == id) onQuote(quote);
      });
}

}  // namespace

void AskToFinish(Component* owner, const WorkingObject& building, Callback<> onSent) {
  // Captured by value, since the caller's object may be gone when the quote arrives.
  QuoteFinish(owner, building, [owner, building, onSent](const QuickQuote& quote) {
    const auto finish = [building, price = quote.diamond, onSent] {
      PayToFinish(building, price);
      onSent();
    };
    UIManager::ShowCrystalCostBoxWithLeftTime(QuickFinishQuestion(building), quote.diamond, {owner, finish}, {},
                                              quote.restTime, QuickFinishKindOf(building).price);
  });
}

void FinishUnasked(Component* owner, const WorkingObject& building) {
  QuoteFinish(owner, building, [building](const QuickQuote& quote) { PayToFinish(building, quote.diamond); });
}

void AskToCancel(Component* owner, const WorkingObject& object, Callback<> onSent) {
  using State = MapObjState;
  // Fixed now, not when the player answers: the request names the process he was asked about, even
  // if the building has moved on meanwhile.
  const int32_t process = ls::protocol::ProcessToCancel(object.state);
  // Chooses the text only. Pacifying counts as paid for an annex, but not for other buildings; the
  // request is the same either way.
  const bool wasPaid = process == State::Buiding || process == State::Leveluping ||
                       process == State::RebuildingToCity || process == State::RebuildingToDistrict ||
                       (process == State::Pacifying && ActorKinds::IsSubBuildingTp(object.armyType));
  const auto cancel = [process, id = object.id, onSent] {
    SocketWorker::Send<ls::protocol::army::CancelProcessReq>({process, id});
    onSent();
  };
  UIManager::Confirm(Localization::Get(wasPaid ? "MESSAGEBOX_CANCELPROCESS" : "MESSAGEBOX_CANCELSIMPLE"),
                     {owner, cancel}, Localization::Get("GANG_TIPS"));
}

}  // namespace kx
