/*
 * Collects a name and a portrait for a new role and sends them to the lobby. `Start` fills the row
 * of portraits from the tables and asks for a pool of names, from which the random button draws.
 * `SendLogin` checks the name, sends the choice and closes without waiting for an answer.
 */
#include "lobby/role/PanelCreateCharacter.hpp"

#include "app/session/ConnectErrorCode.hpp"
#include "base/random.hpp"
#include "base/text.hpp"
#include "chat/name_field.hpp"
#include "config/role.hpp"
#include "protocol/lobby/role.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using lobby::protocol::login::LobbyCreateRoleReq;
using lobby::protocol::role::LobbyRandNameRep;
using lobby::protocol::role::LobbyRandNameReq;

COMPONENT(PanelCreateCharacter) {
  Bind<&Self::_userName, &Self::_heads, &Self::OnBtnRandomClick, &Self::SendLogin>(type);
}

void PanelCreateCharacter::Start() {
  std::vector<HeadRow::Head> heads;
  for (const auto& row : ResourceLoader::ConfigSets().GetConfig<path::TLobbyAchievementHead>()) {
    // Portraits that need achievement points are left out, as a new role has none. A row with
    // `headIds` "3|7" adds `role_icon_3` and `role_icon_7`.
    if (row.achievementPoints > 0) continue;
    for (const std::string& number : SplitFilled(row.headIds.Stored(), "|")) heads.push_back({"role_icon_" + number});
  }
  _heads->Show(std::move(heads), 0);
  Request<LobbyRandNameReq, LobbyRandNameRep>(this, {}, {.isMasked = false, .isRepeated = true})
      .Then([this](const LobbyRandNameRep::Data& reply) {
        for (const Text& name : reply.firstNameList) _firstName.push_back(name.Stored());
      });
}

void PanelCreateCharacter::OnBtnRandomClick() {
  // Until the names arrive the button does nothing. The check also matters for the bound: `size()
  // - 1` is unsigned and would wrap around for an empty list.
  if (!_firstName.empty()) _userName->SetText(_firstName[Random::Main().Whole(0, _firstName.size() - 1)]);
}

void PanelCreateCharacter::SendLogin() {
  const std::string name = _userName->Text();
  const auto head = _heads->Chosen();
  if (name.empty()) UIManager::ShowErrorMessage(Localization::Get("CREATE_CHARACTER_NOT_NULL"));
  if (!HoldsName(_userName)) return;
  // The wait is registered before sending, so it is in place by the time an answer can come.
  GameLobbyManager::WaitFor(ConnectErrorCode::LobbyCreateRoleReq);
  SocketWorker::Send<LobbyCreateRoleReq>({.roleName = name,
                                          .userId = GameLobbyManager::EnterBattleData.userId,
                                          .headId = head ? _heads->Heads()[*head].id : ""});
  ClosePopup(this);  // the lobby signs the new role in
}

}  // namespace kx
