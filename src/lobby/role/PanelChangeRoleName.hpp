#pragma once

#include <optional>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/common.hpp"

namespace kx {

enum class ChangeNameType { Role, City };

/// A city to be renamed.
struct CityChangeNameInfo {
  protocol::common::MapObjId id;
  int32_t num = 0;  ///< crystals that it costs
};

/// Gives the role, or one of its cities on the battlefield, another name.
class PanelChangeRoleName : public Component {
  COMPONENT_CLASS(PanelChangeRoleName);

 public:
  using ChangeNameCallBack = Callback<const std::string&>;

  /// `num` is the price of a role's name in diamonds; `callback` gets the new name when the server has taken it.
  /// Without `isShowClose` the role has no name yet: it gets the account's, and the player is asked only where that
  /// won't do.
  void Init(int32_t num, ChangeNameCallBack callback, bool isShowClose = true,
            const std::optional<CityChangeNameInfo>& info = {}, ChangeNameType type = ChangeNameType::Role);

 private:
  void Frame() override;
  void TakeAccountName();
  void OnConfirm();
  void RenameRole(const std::string& name);
  void RenameCity(const std::string& name);
  void Finish(const std::string& name);
  void OnClose();

  Ref<Label> _tip, _price;
  Ref<Label> _exchange;  ///< how many crystals are missing
  Ref<SpriteWidget> _currency;
  Ref<TextInput> _input;
  Ref<Button> _bt;

  ChangeNameType _changeNameType = ChangeNameType::Role;
  ChangeNameCallBack _callback;
  bool _isShowClose = true;
  CityChangeNameInfo _cityInfo;
};

}  // namespace kx
