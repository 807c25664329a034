#pragma once

#include <functional>
#include <initializer_list>
#include <utility>
#include <vector>

namespace server {

/// One thing that a feature adds to the server: an answer (`On`), a part in an occasion (`When`), a saved state
/// (`Saved`), a testers' command (`Command`).
struct Addition {
  std::function<void()> enlist;
};

/// All that a source file adds to the server. It stands at the file's end, and nothing else has to know of it:
///
///   const Feature mail = {
///       Saved<Mailbox>("mail"),
///       On<LobbyMailListReq, LobbyMailListRes>(ListMail),
///       When(DayBegins, DropOldMail),
///   };
struct Feature {
  Feature(std::initializer_list<Addition> additions) {
    for (const Addition& addition : additions) addition.enlist();
  }
};

/// Something that happens in the server and that features take part in. Who owns it declares and calls it:
///
///   inline constinit Occasion<World&, Role&> DayBegins;
///   DayBegins(world, role);
///
/// The parts of one file run in the order of its list; nobody may rely on an order among files.
template <class... Args>
class Occasion {
 public:
  using Part = std::function<void(Args...)>;

  void operator()(Args... args) const {
    for (const Part& part : _parts) part(args...);
  }
  void Add(Part part) { _parts.push_back(std::move(part)); }

 private:
  std::vector<Part> _parts;
};

/// Has `part` called at each such occasion.
template <class... Args>
Addition When(Occasion<Args...>& occasion, typename Occasion<Args...>::Part part) {
  return {[&occasion, part = std::move(part)] { occasion.Add(part); }};
}

}  // namespace server
