/*
 * Shows a banner with the user's name and an icon for the way of signing in. Open builds and fills
 * it, then starts Show, which slides it in, lets it stay, slides it out and destroys it, so the
 * caller has nothing to clean up.
 */
#include "account/official/panelOfficialLoginSuc.hpp"

#include "account/AccountManager.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(panelOfficialLoginSuc) { Bind<&Self::_label, &Self::_icon, &Self::_tween>(type); }

void panelOfficialLoginSuc::Open(const std::string& userName) {
  const auto root = UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelOfficialLoginSuc");
  UIManager::SetDepth(root, UIManager::TOAST_DEPTH);
  // Leaves the anchor, so that the banner does not go down with its parent when the scene changes;
  // KeepWorld holds it in place.
  root->SetParent({}, Placement::KeepWorld);
  World::Current().Keep(root);

  const auto banner = root->Get<panelOfficialLoginSuc>();
  const OfficialLoginType type = AccountManager::officialLoginType;
  banner->_label->SetText(Format(Localization::Get("LOGIN_WELCOME_1"), Verbatim(userName)));
  banner->_icon->SetSprite(type == OfficialLoginType::Phone  ? "login_phone"
                           : type == OfficialLoginType::Mail ? "login_mail"
                                                             : "login_fast");
  banner->Run(banner->Show());
}

Task panelOfficialLoginSuc::Show() {
  constexpr float STAY = 2;
  _tween->Restart();
  // The wait covers the slide as well: a tween of 0.5 seconds gives 2.5 in all, of which the
  // banner rests for 2.
  co_await Seconds(_tween->duration + STAY);
  _tween->PlayReverse();
  co_await Seconds(_tween->duration);
  GetObject().Destroy();
}

}  // namespace kx
