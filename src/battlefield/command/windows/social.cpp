// The commands on what belongs to another commander.

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/command/Command.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "chat/ChatManager.hpp"
#include "diplomacy/PanelDiplomacy.hpp"
#include "friends/FriendsManager.hpp"
#include "lobby/role/CharacterInfoManger.hpp"
#include "mail/MailManager.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

/// It remembers whom it was offered for, since his object may have left the view by the time of the tap.
class SocialCommand : public Command {
 protected:
  // Besides answering, it fills the fields that `Address` reads, so a command has to have been
  // offered before it runs. A refusal leaves them as they were.
  bool CanRun() override {
    const auto actor = ActiveActor();
    if (GameLobbyManager::IsTeachBattle || !actor || !actor->IsPlayer() || actor->IsMy()) return false;
    _roleId = actor->PlayerId();
    _roleName = actor->PlayerName();
    _gangName = actor->GangName();
    return true;
  }
  virtual void Address() = 0;

  int64_t _roleId = 0;
  std::string _roleName, _gangName;

 private:
  // Final, so that a subclass supplies just `Address`. The command ends right after it, and
  // whatever that has opened or requested goes on alone.
  void Run() final {
    Address();
    Finish();
  }
};

class CmdPrivateChat : public SocialCommand {
  static constexpr int64_t BY_NAME = -1;
  // The name alone says whom to talk to; the remembered `_roleId` isn't passed.
  void Address() override { ChatManager::ChatPrivate(_roleName, BY_NAME); }
};
COMMAND(CmdPrivateChat);

class CmdAddFriend : public SocialCommand {
  void Address() override { FriendsManager::RequestAddFriend(_roleName); }
};
COMMAND(CmdAddFriend);

class CmdMail : public SocialCommand {
  void Address() override { MailManager::SendPersonalMail(_roleName); }
};
COMMAND(CmdMail);

class CmdCommanderDetail : public SocialCommand {
  void Address() override { CharacterInfoManger::RequestCharacterInfo(_roleId, _roleName, {}); }
};
COMMAND(CmdCommanderDetail);

class CmdDiplomacy : public SocialCommand {
  bool CanRun() override {
    // The base check has to come first: it remembers the names and turns down a missing object
    // before the pick is read.
    return SocialCommand::CanRun() && ActivePick()->Relation() != DiplomacyType::Surrender &&
           !Actor::IsMyGangId(ActivePick()->_gangId);
  }

  void Address() override {
    // The relation and the gang's id are read from the pick now, while the names are those of the
    // offer.
    const PickInfo& pick = *ActivePick();
    // Both sides need a gang: with ids 7 and 0 this is false, since 0 stands for having none.
    const bool isBetweenGangs = pick._gangId > 0 && PlayerManager::Instance()->MainPlayer()._ganId > 0;
    const auto panel = OpenPopup<PanelDiplomacy>();
    if (panel) panel->Init(_roleName, _gangName, pick._gangId, isBetweenGangs, pick.Relation(), _roleId);
  }
};
COMMAND(CmdDiplomacy);

/// Tables may name it, but war is declared through `CmdDiplomacy`.
class CmdHostile : public Command {
  bool CanRun() override { return false; }
  void Run() override {}
};
COMMAND(CmdHostile);

}  // namespace
}  // namespace kx
