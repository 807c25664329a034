// The commands that split and disband troops.

#include "app/session/SocketWorker.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/command/Command.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "protocol/ls/army.hpp"
#include "resources/Localization.hpp"
#include "troops/PanelSplitArmy.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

/// Its dialog goes on after it has finished.
class CmdSplit : public Command {
  void Run() override {
    if (!Executors().empty()) Offer(Executors().front());
    Finish();
  }

  /// One that is out of view counts as it was last seen.
  void Offer(const PickInfo& troop) {
    const PlayerInfo& player = PlayerManager::Instance()->MainPlayer();
    const auto actor = troop.FindActor();
    const int32_t count = actor ? actor->Attr().curNum : troop._num;
    if (!actor && count == 0) return;  // picked from a list, and the map is still on its way there
    if (!player.HasRoomForTroop()) return Refuse("PanelSplitArmy_ReachLimit");
    if (count < 2) return Refuse("PanelSplitArmy_TooLittle");
    const auto split = [this, id = *troop._id](int32_t num) {
      SocketWorker::Send<ls::protocol::army::ClientSplitArmyReq>({.srcid = id, .num = num});
      AwaitNewState(id);
    };
    const std::string name = TroopTitle(troop._name, count, troop._weaponType);
    OpenPopup<PanelSplitArmy>({.isDimming = false})
        ->Init(troop._weaponType, count, name, {this, split}, actor ? actor->Attr().objAttr.woundedNum : 0);
  }
};
COMMAND(CmdSplit);

class CmdDissolve : public Command {
  void Run() override {
    _box = UIManager::ShowMessageBox({.title = Localization::Get("FORM_TROOP_DISSOLVE_DOUBLE_CONFIRM_TITLE"),
                                      .text = Localization::Get("FORM_TROOP_DISSOLVE_DOUBLE_CONFIRM"),
                                      .buttons = {Localization::Get("MsgBox_OK"), Localization::Get("MsgBox_Cancel")}},
                                     {this, &CmdDissolve::OnConfirm});
  }

  /// The troops may fall while the player thinks it over.
  void Stop() override {
    if (_box) UIManager::RemovePopupPanel(_box);
  }

  void OnConfirm(int btIndex) {
    _box = nullptr;  // it closes by itself
    if (btIndex == 0) SocketWorker::Send<client::protocol::DissolveObjectReq>({.choosedObjectsList = ExecutorIds()});
    Finish();
  }

  Ref<Object> _box;
};
COMMAND(CmdDissolve);

}  // namespace kx
