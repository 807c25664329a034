/*
 * Makes a command wait for picks: arming adds a listener to the selector's offers and shows the
 * cancel bar, each offer is skipped and handed to `Take`, and stopping removes the listener.
 */
#include "battlefield/command/TargetCommand.hpp"

#include "resources/Localization.hpp"

namespace kx {

void TargetCommand::Run() {
  const std::string stem = "GAMEUNITFUNC_" + _word;
  Arm(Localization::Get(stem + "_TIP"), Localization::Get(stem + "_DETAIL"));
}

void TargetCommand::Arm(const std::string& tip, const std::string& detail) {
  Selector::Instance()->OnSelecting.Add(this, &TargetCommand::OnSelecting);
  CommandManager::Instance()->EnableCancel(tip, detail);
}

void TargetCommand::Stop() {
  // The instance can be null, and then there is no listener left to remove.
  if (const auto selector = Selector::Instance()) selector->OnSelecting.Remove(this, &TargetCommand::OnSelecting);
}

void TargetCommand::OnSelecting(const Picks& pis, Selector::EventBroadcast& filter) {
  filter.SkipEvent();
  Take(pis);
}

bool TargetCommand::IsPickedInScene(const Picks& pis) { return std::ranges::any_of(pis, &PickInfo::_pickedInScene); }

}  // namespace kx
