/*
 * Opens the game's pages outside or in a web view, and counts each visit with `Monitor`. The
 * social page has two ways in: one claims the reward for the visit while its red point is on, the
 * other leaves it alone. An address that is empty ends in a message and not in a browser.
 */
#include "lobby/LobbyLinks.hpp"

#include "account/AccountManager.hpp"
#include "analytics/Monitor.hpp"
#include "app/CommonConfig.hpp"
#include "app/GameUtils.hpp"
#include "app/scenes/Logo.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "config/client.hpp"
#include "engine/device/device.hpp"
#include "protocol/lobby/accountBind.hpp"
#include "protocol/lobby/common.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/widgets/RedPoint.hpp"

namespace kx {
namespace {

using lobby::protocol::accountBind::LobbyAccountBindRep;
using lobby::protocol::accountBind::LobbyAccountBindReq;
using lobby::protocol::common::RemindKey;

constexpr int32_t VISIT = 10;  ///< the kind of account that stands for the reward

/// Tells the player when the address of a page is unknown.
void Open(const std::string& url) {
  if (url.empty()) return UIManager::ShowErrorMessage(Localization::Get("LINK_NONE"));
  World::Current().Service<Device>().OpenUrl(url);
}

std::string SocialPage() {
  // A row in the client configuration goes before the built-in address, even if its value is
  // empty.
  const auto* row = ResourceLoader::ConfigSets().GetConfig<path::TClientConfig>().Get("eFacebookLikeURL");
  return row ? row->value.Get() : CommonConfig::Instance().UrlSocialPage();
}

// Waits three frames before it opens the page. The address is taken by value, because the task
// goes on after the caller's string is gone.
Task OpenSoon(std::string url) {
  co_await Frames(3);
  Open(url);
}

}  // namespace

void LobbyLinks::OpenForum() {
  // Uses `Open` only for its message about a missing address. Such a tap is not counted as a
  // visit.
  if (Logo::ForumUrl.empty()) return Open({});
  UIManager::ShowWebView(Logo::ForumUrl);
  Monitor::ClickBBS();
}

void LobbyLinks::OpenTwitter() {
  Open(CommonConfig::Instance().UrlTwitter());
  Monitor::ClickTwitter();
}

bool LobbyLinks::HasReward() { return RedPoint::IsOn(RemindKey::LikePage); }

void LobbyLinks::OpenSocialPage(Component& on) {
  // The red point is the only record here that a reward is waiting, so it is read before it is put
  // out below.
  if (HasReward()) {
    // The menu that holds the button may be gone before the diamonds are there.
    Request<LobbyAccountBindReq, LobbyAccountBindRep>(
        UIManager::Instance().Get(), {.type = VISIT, .account = AccountManager::CurrentAccount()}, {.isMasked = false})
        .Always([](const LobbyAccountBindRep::Data&) { GameUtils::SynPlayerGem(); });
    // Put out at once and not on the reply, so a second tap finds no reward to claim.
    RedPoint::Set(RemindKey::LikePage, false);
  }
  // The task belongs to `on`, so the caller should pass a component that lives for those few
  // frames.
  on.Run(OpenSoon(SocialPage()));
  Monitor::ClickFB();
}

void LobbyLinks::OpenSocialPage() {
  Monitor::ClickFB();
  Open(SocialPage());
}

void LobbyLinks::ShowFaceBookLike(const Ref<Object>& button, bool isShow) {
  // The reward is the button's child named "like"; the button itself stays as it is.
  GameUtils::SetActive(GameUtils::GetChild(button, "like"), isShow);
}

}  // namespace kx
