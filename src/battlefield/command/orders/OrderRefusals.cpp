/*
 * Collects refused orders for a moment and then reports them grouped by result code. OnReply files
 * each refusal under its code, and the first one starts the timer for Tell, which compares the ids
 * with the current selection to decide whether names are needed.
 */
#include "battlefield/command/orders/OrderRefusals.hpp"

#include "app/session/SocketWorker.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "protocol/client.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/result.hpp"
#include "resources/Localization.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(OrderRefusals) {}

void OrderRefusals::Start() {
  Listen<client::protocol::MoveFindPathRep, client::protocol::AttackToRep, client::protocol::MapObjHoldRep,
         ls::protocol::army::EnterRep, ls::protocol::army::OccupyRep>();
}

// Adds one listener for each message type, all served by the same OnReply template.
template <class... Messages>
void OrderRefusals::Listen() {
  (SocketWorker::AddProtListener<Messages>(this, &Self::OnReply<typename Messages::Data>), ...);
}

template <class Data>
void OrderRefusals::OnReply(const Data& reply) {
  constexpr float GATHERING_SECONDS = 0.3f;
  const int32_t code = *ResultIn(reply);
  if (code == 0) return;
  Log::Info("{}", ToString(reply));
  const auto selector = Selector::Instance();
  // With fewer than two selected there is nobody to tell apart, so the error is shown at once.
  if (!selector || selector->Selections().size() < 2) return ErrCodeManager::ShowServerError(code);
  // Only the first refusal starts the timer; those that follow join it.
  if (_refusals.empty()) CallLater(&Self::Tell, GATHERING_SECONDS);
  // The messages name the ordered unit differently, some as `srcid`, the others as `id`.
  if constexpr (requires { reply.srcid; }) {
    _refusals[code].push_back(reply.srcid);
  } else {
    _refusals[code].push_back(reply.id);
  }
}

void OrderRefusals::Tell() {
  constexpr size_t MOST_NAMES = 3;
  const Picks& selected = Selector::Instance()->Selections();
  // Emptied first, so that the next refusal starts a new timer.
  for (const auto& [code, ids] : std::exchange(_refusals, {})) {
    std::vector<std::string> names;
    size_t count = 0;
    for (const PickInfo& pick : selected) {
      // The count goes on past the limit while the names stop: 5 refusals among 8 selected give
      // three names and "…".
      if (!pick._id || std::ranges::count(ids, *pick._id) == 0 || ++count > MOST_NAMES) continue;
      names.push_back(TroopTitle(pick._name, pick._num, pick._weaponType));
    }
    // Names would not help when all have refused, or when none of those that did is still
    // selected.
    if (count == 0 || count == selected.size()) {
      ErrCodeManager::ShowServerError(code);
    } else {
      const std::string who = Localization::List(names) + (count > MOST_NAMES ? "…" : "");
      UIManager::ShowErrorMessage(Format(Localization::Get("NAMED_VALUE"), who, Localization::GetErrMsg(code)));
    }
  }
}

}  // namespace kx
