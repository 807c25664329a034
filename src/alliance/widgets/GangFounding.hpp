#pragma once

#include <string>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class BadgeRow;
class JoinRule;

/// The page to found an alliance, in the lobby or in a battle. The piece `GangFounding` has all of it.
class GangFounding : public Component {
  COMPONENT_CLASS(GangFounding);

 public:
  struct Wish {
    std::string name, badge;
    int32_t rule = 0, leastHonour = 0;
  };
  /// Gets only what has passed the checks.
  Callback<const Wish&> onFound;
  /// The server has refused, most likely the name.
  void OnRefused();

  /// Nothing can be founded before.
  void ShowTerms(int32_t price, int32_t leastHonour);
  /// Tells the founder that it is done.
  static void Congratulate(Callback<int> onClose);

 private:
  void Shown() override;
  void Frame() override;
  void OnCreatGangClick();

  Ref<TextInput> _inputGangName;
  Ref<BadgeRow> _badges;
  Ref<JoinRule> _rule;
  Ref<Label> _myMoney, _costMoney, _conditionValue;
  Ref<SpriteWidget> _levelIcon;
  Ref<Button> _found;
};

}  // namespace kx
