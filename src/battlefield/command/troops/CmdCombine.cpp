/*
 * Merges the selected troops into one that the player taps next. Run arms the command and hands
 * Sortor to the selector, so that in a crowd the pick comes down to own troops of the right
 * weapon. Take then refuses a doubtful pick or sends a single request with all executor ids, and
 * the answer reaches the listener set up in Start.
 */
#include "battlefield/command/troops/CmdCombine.hpp"

#include "app/session/SocketWorker.hpp"
#include "battlefield/actors/Actor.hpp"
#include "config/combat.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMMAND(CmdCombine);

void CmdCombine::Start() { SocketWorker::AddProtListener<MergeObjectRes>(this, &CmdCombine::OnMergeObjectRes); }

/// Troops may need a while to get to each other, and from afar nobody sees them march.
void CmdCombine::OnMergeObjectRes(const MergeObjectRes::Data& reply) {
  if (reply.retCode == 0) UIManager::ShowErrorMessage(Localization::Get("COMBINE_ORDERED"), true);
}

bool CmdCombine::CanRun() {
  return std::ranges::all_of(Selections(), [](auto& pick) { return pick._weaponType == ActivePick()->_weaponType; });
}

void CmdCombine::Run() {
  // Set before StatuChange is raised, so a listener that asks GetIsActive gets the new value; Stop
  // keeps the same order.
  _IsActive = true;
  Selector::Instance()->SetSelectSortor(&Sortor);
  const CommandType& row = *CommandManager::Instance()->GetCommandType(*this);
  Arm(row.tip, row.detail);
  StatuChange(true);
}

void CmdCombine::Stop() {
  _IsActive = false;
  TargetCommand::Stop();
  StatuChange(false);
}

/// In a crowd the finger finds only those that would do.
void CmdCombine::Sortor(Picks& selectList) {
  std::erase_if(selectList, [](const PickInfo& pick) {
    return !pick.IsMy() || (!Executors().empty() && pick._weaponType != Executors().front()._weaponType);
  });
  Selector::Instance()->DefaultSortor(selectList);
}

/// The bar shows the selected as pictures when there are several.
static bool HasPictureOfAny(const Picks& pile) {
  const auto& selected = Selector::Instance()->Selections();
  return selected.size() > 1 && std::ranges::any_of(pile, [&](const PickInfo& pick) {
           return std::ranges::count(selected, pick._id, &PickInfo::_id) > 0;
         });
}

void CmdCombine::Take(const Picks& pis) {
  if (pis.size() > 1) return Refuse(HasPictureOfAny(pis) ? "COMBINE_PILE" : "COMBINE_PILE_UNSELECTED");
  // This has to come before front() is read below.
  if (Executors().empty()) return;
  const PickInfo &into = pis.front(), &first = Executors().front();
  // Tapping one of several selected troops is allowed: with A and B selected and A tapped, both
  // ids go out and A is the goal. Alone, A would be merged into itself.
  const bool isItself = Executors().size() == 1 && into._id == first._id;
  if (!into._id || into._weaponType != first._weaponType || isItself) return Refuse("COMBINE_MISSED");
  SocketWorker::Send<client::protocol::MergeObjectReq>({.choosedObjectsList = ExecutorIds(), .mergeObjId = *into._id});
  Finish();
}

}  // namespace kx
