/*
 * Hosts the VIP view and feeds it from the lobby's messages. Start registers both listeners before
 * it calls RefreshView; a profile then shows and fills the view, and changed figures call
 * RefreshView again.
 */
#include "app/session/SocketWorker.hpp"
#include "store/vip/PanelVipView.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

/// The VIP view in a window of its own.
class PanelVip : public Component {
  COMPONENT_CLASS(PanelVip);

 public:
  void OnClose() { ClosePopup(this); }

 private:
  void Start() override {
    SocketWorker::AddProtListener<lobby::protocol::role::LobbyRoleInfoRep>(this, &Self::OnProfile);
    SocketWorker::AddProtListener<lobby::protocol::login::LobbySynRoleInfoRep>(this, &Self::OnFiguresChanged);
    UIManager::BeginWaiting();
    _view->RefreshView();
  }
  void OnProfile(const PanelVipView::Profile& profile) {
    if (_needLock) UIManager::EndWaiting();
    // Comes first, as UpdateView draws nothing on an inactive object.
    _view->GetObject().SetActive(true);
    // Only the first profile may turn the view to the player's own level.
    _view->UpdateView(profile, std::exchange(_needLock, false));
  }
  void OnFiguresChanged(const lobby::protocol::login::LobbySynRoleInfoRep::Data&) { _view->RefreshView(); }

  Ref<PanelVipView> _view;
  bool _needLock = true;
};

COMPONENT(PanelVip) { Bind<&Self::_view, &Self::OnClose>(type); }

}  // namespace kx
