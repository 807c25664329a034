#pragma once

#include <vector>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/officer.hpp"
#include "store/boxes/ShowInfo.hpp"

namespace kx {

/// Shows what the player has just received, in the lobby and in battles. When he confirms, the servers are asked for
/// his currencies anew.
///
///     PanelGoodsResultShow::ShowSinglePageGetGoods({{Good::DIAMONDS, 50}, {301, 1, InfoType::Officer}});
///     PanelGoodsResultShow::ShowMulteGetGoods(entries, {this, &Self::Refresh}, "mail");
///
/// `chestName` tells analytics where diamonds among them came from.
class PanelGoodsResultShow : public Component {
  COMPONENT_CLASS(PanelGoodsResultShow);

 public:
  using InfoType = kx::InfoType;
  using ShowInfo = kx::ShowInfo;
  using Exchanged = lobby::protocol::officer::LobbyExchangeGoodsRep::Data;

  /// All in one window. `callback` is called when the player has confirmed.
  static void ShowSinglePageGetGoods(std::vector<ShowInfo> showInfoList, Callback<> callback = {},
                                     std::string chestName = {});
  /// Ten at a time, one window after the other; `callback` follows the last one.
  static void ShowMulteGetGoods(std::vector<ShowInfo> showInfoList, Callback<> callback = {},
                                std::string chestName = {});
  /// What a chest or an exchange brought, the best first.
  static std::vector<ShowInfo> EntriesOf(const Exchanged& reply);

  void Init(std::vector<ShowInfo> showInfoList, Callback<> callback, const std::string& chestName);
  void Init(const Exchanged& reply, Callback<> callback, const std::string& chestName);
  const std::vector<ShowInfo>& Entries() const { return _showInfoList; }

  void OnOk();

 private:
  void UpdatePanel();

  Ref<Object> _line, _scrollView;  ///< a few stand in one line, more in a grid that scrolls
  Ref<Object> _listItem;
  Ref<Label> _message;
  std::vector<ShowInfo> _showInfoList;
  Callback<> _callback;
};

}  // namespace kx
