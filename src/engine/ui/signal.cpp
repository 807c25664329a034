/*
 * Keeps listeners and calls them in the order in which they were added. A listener is either a
 * closure with an owner, or the name of a handler that is looked up anew at each call, so another
 * component may answer the next time. A list is built anew rather than altered: adding and copying
 * make a fresh one, and a call keeps hold of the one it began with.
 */
#include "engine/ui/signal.hpp"

namespace engine {

void Signal::Add(Ref<Component> owner, std::function<void()> call) {
  Listener listener;
  listener.owner = owner;
  listener.call = [call = std::move(call)](const Arguments&) { call(); };
  Append(std::move(listener));
}

void Signal::Add(std::string handler, Ref<Object> target) {
  if (handler.empty()) return;
  Listener listener;
  listener.handler = std::move(handler);
  listener.target = target;
  Append(std::move(listener));
}

void Signal::Append(Listener listener) {
  auto changed =
      _listeners ? std::make_shared<std::vector<Listener>>(*_listeners) : std::make_shared<std::vector<Listener>>();
  changed->push_back(std::move(listener));
  _listeners = std::move(changed);
}

// With a target, its own components alone are asked and nothing above it. Without one the search
// climbs from `from` itself through its parents. The first match on an object wins, and none gives
// an empty Ref.
Ref<Component> Signal::FindReceiver(std::string_view handler, Ref<Object> target, Object* from) {
  Ref<Component> receiver;
  const auto search = [&](const Object& object) {
    object.EachComponent([&](Component& component) {
      if (!receiver && component.GetType().FindHandler(handler)) receiver = &component;
    });
  };
  if (target) {
    search(*target);
  } else {
    for (; from && !receiver; from = from->Parent().Get()) search(*from);
  }
  return receiver;
}

void Signal::Call(Object& sender, std::any value) const {
  const auto listeners = _listeners;
  if (!listeners) return;
  const Arguments arguments{&sender, std::move(value)};
  for (const Listener& listener : *listeners) {
    if (listener.handler.empty()) {
      // A closure whose owner is empty is passed over but stays in the list.
      if (listener.owner) Guard(typeid(*listener.owner), [&] { listener.call(arguments); });
      continue;
    }
    const auto receiver = FindReceiver(listener.handler, listener.target, &sender);
    if (!receiver) continue;
    const Handler* handler = receiver->GetType().FindHandler(listener.handler);
    Guard({typeid(*receiver), handler->name}, [&] { handler->Call(*receiver, arguments); });
  }
}

std::vector<std::string> Signal::Handlers() const {
  std::vector<std::string> names;
  if (!_listeners) return names;
  for (auto& listener : *_listeners) {
    if (!listener.handler.empty()) names.push_back(listener.handler);
  }
  return names;
}

void CopyValue(const Signal& from, Signal& to, const Twins& twins) {
  to._listeners.reset();
  if (!from._listeners) return;
  auto copied = std::make_shared<std::vector<Signal::Listener>>();
  for (auto& listener : *from._listeners) {
    if (listener.handler.empty()) continue;
    copied->push_back(listener);
    ValueOf<Ref<Object>>::Copy(listener.target, copied->back().target, twins);
  }
  // If `from` held closures alone, the list stays null, and Call returns at once.
  if (!copied->empty()) to._listeners = std::move(copied);
}

}  // namespace engine
