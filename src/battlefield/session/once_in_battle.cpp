/*
 * Runs a call at once when the main player's id is set, and otherwise parks it in a component
 * beside the `PlayerManager`, which runs its calls in order on `OnInitialized`.
 */
#include "battlefield/session/once_in_battle.hpp"

#include "battlefield/session/PlayerManager.hpp"

namespace kx {
namespace {

class CallsOnEntry : public Component {
  COMPONENT_CLASS(CallsOnEntry);

 public:
  void Add(std::function<void()> call) { _calls.push_back(std::move(call)); }

 private:
  void Wake() override { PlayerManager::Instance()->OnInitialized.Add(this, &Self::CallAll); }
  void CallAll() {
    // The list is emptied first, so a further `OnInitialized` repeats nothing and a call added
    // meanwhile doesn't disturb the loop.
    for (const auto& call : std::exchange(_calls, {})) Guard("entry", call);
  }

  std::vector<std::function<void()>> _calls;
};

COMPONENT(CallsOnEntry) {}

}  // namespace

void OnceInBattle(std::function<void()> call) {
  const auto players = PlayerManager::Instance();
  if (!players) return;
  players->MainPlayer()._id != 0 ? call() : players->GetObject().GetOrAdd<CallsOnEntry>()->Add(std::move(call));
}

}  // namespace kx
