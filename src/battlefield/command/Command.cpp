/*
 * Answers the commands' questions about the selection from CommandManager and Selector at each
 * call, and keeps nothing itself.
 */
#include "battlefield/command/Command.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/command/Selector.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {

List<MapObjId> Command::ExecutorIds() {
  List<MapObjId> ids;
  // InvokeCmd admits only picks that passed UnderControl, which refuses those without an id.
  for (const PickInfo& executor : Executors()) ids.Add(*executor._id);
  return ids;
}

const Picks& Command::Selections() { return Selector::Instance()->Selections(); }

const PickInfo* Command::ActivePick() { return Selector::Instance()->ActiveSelection(); }

Ref<Actor> Command::ActiveActor() { return ActivePick() ? ActivePick()->FindActor() : nullptr; }

bool Command::IsFreeOf(std::initializer_list<int32_t> states) {
  // With none or several selected no state is tested, and ActivePick is not dereferenced.
  if (Selections().size() != 1) return true;
  const int32_t now = ActivePick()->StateNow();
  return std::ranges::none_of(states, [now](int32_t state) { return MapObjState::Has(now, state); });
}

void Command::Refuse(std::string_view key) { UIManager::ShowErrorMessage(Localization::Get(key)); }

}  // namespace kx
