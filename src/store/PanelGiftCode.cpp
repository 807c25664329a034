/*
 * Asks the lobby for the player's own code when the window starts, and sends it the codes that he
 * types. The two requests don't depend on each other: redeeming a code leaves the shown one as it
 * is.
 */
#include "store/PanelGiftCode.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "base/text.hpp"
#include "protocol/lobby/role.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace lobby::protocol::role;

COMPONENT(PanelGiftCode) {
  Bind<&Self::_iconDiamond, &Self::_countDiamond, &Self::_code, &Self::_input, &Self::OnSendCode, &Self::OnCopy,
       &Self::OnClose>(type);
}

void PanelGiftCode::Start() {
  Request<LobbyCdkeyReq, LobbyCdkeyRep>(this, {}, {.isRepeated = true}).Then([this](const LobbyCdkeyRep::Data& gift) {
    const TexturePtr icon = GoodsManager::GetGoodsTexture(gift.goodsId);
    // Goods without a picture get the placeholder, so the widget is never handed a null texture.
    _iconDiamond->SetTexture(icon ? icon : Texture::Missing());
    _countDiamond->SetText(std::to_string(gift.value));
    _code->SetText(gift.cdkey);
  });
}

void PanelGiftCode::OnSendCode() {
  const std::string code = _input->Text();
  if (code.empty()) return;
  // Typed instead of a code, in upper or lower case, this ends here and nothing is sent to the
  // lobby.
  if (EqualsIgnoringCase(code, "/deviceid")) return ShowDeviceId();  // for support
  // The handler looks at `success` itself, since a refusal has to be shown and counted too; the
  // gems are synchronised only after a success.
  Request<LobbyUseCdkeyReq, LobbyUseCdkeyRep>(this, {.cdkey = code}).Always([](const LobbyUseCdkeyRep::Data& reply) {
    ErrCodeManager::ShowServerError(reply.code, reply.success);
    if (reply.success) GameUtils::SynPlayerGem();
    Monitor::GetCDKey(reply.success);
  });
}

void PanelGiftCode::ShowDeviceId() {
  const std::string id = Utility::GetDeviceUniqueIdentifier();
  UIManager::ShowErrorMessage(id + " copied to clipboard", true);
  Utility::CopyToClipborad(id);
}

void PanelGiftCode::OnCopy() {
  Utility::CopyToClipborad(_code->Text());
  UIManager::ShowErrorMessage(Localization::Get("PanelGiftCode_CopyOK"), true);
  Monitor::ShareCDKey("Clipboard");
}

void PanelGiftCode::OnClose() { ClosePopup(this); }

}  // namespace kx
