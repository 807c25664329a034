#pragma once

#include <functional>
#include <string>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Keeps a label at what is left of a time, second by second, and tells when it is over. A new one takes the place of
/// the label's old one.
///
///     Countdown::Start(_time, 90, {this, &Self::OnOver});
///     Countdown::Until(_time, offer.endTime, {this, &Self::Refresh}, &UtilityTools::TimeParseToHms);
class Countdown : public Component {
  COMPONENT_CLASS(Countdown);

 public:
  /// Writes the milliseconds that are left.
  using Text = std::function<std::string(int64_t milliseconds)>;

  static void Start(const Ref<Label>& label, double seconds, Callback<> onOver = {}, Text text = {});
  /// To a moment of the server's clock, in milliseconds since 1970.
  static void Until(const Ref<Label>& label, int64_t serverTime, Callback<> onOver = {}, Text text = {});
  /// The label keeps its text.
  static void Stop(const Ref<Label>& label);

 private:
  using Component::Start;  // not hidden by the one above

  void Begin(std::function<int64_t()> left, Callback<> onOver, Text text);
  void Shown() override;
  void Frame() override;
  void Tick();

  std::function<int64_t()> _left;  ///< milliseconds
  Callback<> _onOver;
  Text _text;
  int64_t _shown = -1;  ///< seconds
};

}  // namespace kx
