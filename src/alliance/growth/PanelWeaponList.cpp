/*
 * Shows the alliance's refits as rows and lets the role give materials to one of them. One reply
 * fills both the list and the held amount, which is later handed to the box that asks how much to
 * give. A click on a row opens that box, its answer goes to Give, and after success or refusal
 * alike the list is requested again. Levels and materials on screen thus come from replies and are
 * not counted here.
 */
#include "alliance/membership.hpp"
#include "alliance/tech/GangTechFacts.hpp"
#include "alliance/widgets/PanelGangMessageBox.hpp"
#include "base/format.hpp"
#include "config/alliance.hpp"
#include "config/tech.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/ShownList.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {

using namespace lobby::protocol::gang;

/// The groups of weapons that the alliance refits on its proving ground, with the materials of members.
class PanelWeaponList : public Component {
  COMPONENT_CLASS(PanelWeaponList);

  void Wake() override;
  void Start() override { RequestRefits(); }
  void RequestRefits();
  void OnRefitClick(Ref<Object> button);
  void Give(int32_t group, int32_t materials);
  void OnClose() { ClosePopup(this); }

  Ref<PanelScrollView> _list;
  Ref<Label> _materials;
  ShownList<GangTechBean> _refits;
  int32_t _held = 0;  ///< materials
  Ref<PanelGangMessageBox> _amountBox;
};

COMPONENT(PanelWeaponList) { Bind<&Self::_list, &Self::_materials, &Self::OnRefitClick, &Self::OnClose>(type); }

// The row previews the level that comes next and falls back to the current one when the config has
// no next. At curlevel 3 it looks up level 4; if the table ends at 3, next is null, and the row
// shows the effect of level 3, "Max", a full slider and a disabled button.
static void FillRefit(const Ref<Object>& row, const GangTechBean& refit) {
  const auto& levels = ResourceLoader::ConfigSets().GetConfig<path::TLobbyTechLevel>();
  const auto* next = levels.Get(refit.techId, refit.curlevel + 1);
  const auto* shown = next ? next : levels.Get(refit.techId, refit.curlevel);
  const path::Policy* policy = shown ? PolicyOfEffect(shown->policy) : nullptr;
  // Without a config entry or a policy the icon and texts are set to empty, not left as they were.
  row->FindDeep("icon")->Get<SpriteWidget>()->SetSprite(policy ? policy->icon.Stored() : "");
  WriteIn(row, "name", policy ? policy->name.Get() : "");
  WriteIn(row, "effect", policy ? policy->describe.Get() : "");
  WriteIn(row, "level", Format("Lv.{0}", refit.curlevel));
  WriteIn(row, "exp", next ? Format("{0}/{1}", refit.exp, next->exp) : "Max");
  row->Below<Slider>()->SetValue(next ? ShareOf(refit.exp, next->exp) : 1);
  row->FindDeep("refit")->Get<Button>()->SetEnabled(next != nullptr);
}

void PanelWeaponList::Wake() { _refits.Bind(_list, FillRefit); }

void PanelWeaponList::RequestRefits() {
  Request<TechCenterInfoReq, TechCenterInfoRes>(this, {.gangId = GameLobbyManager::RoleData.gangId},
                                                {.isRepeated = true})
      .Then([this](const TechCenterInfoRes::Data& reply) {
        _held = reply.materials;
        _materials->SetText(std::to_string(_held));
        _refits.Update(reply.techlist);
      })
      .Else(FollowGangRefusal);
}

void PanelWeaponList::OnRefitClick(Ref<Object> button) {
  // The techId is copied at the click, because the list may be updated while the box is open.
  const auto give = [this, group = _refits.Of(button).techId](int32_t materials) { Give(group, materials); };
  _amountBox = PanelGangMessageBox::AskForMaterials(_held, {this, give});
}

void PanelWeaponList::Give(int32_t group, int32_t materials) {
  Request<LobbyGangTechDonateReq, LobbyGangTechDonateRes>(
      this, {.gangId = GameLobbyManager::RoleData.gangId, .materials = materials, .techId = group})
      .Then([this](const LobbyGangTechDonateRes::Data&) {
        if (_amountBox) _amountBox->OnClose();
        RequestRefits();
        GameLobbyManager::RequestSynRoleInfo();
      })
      .Else([this](int32_t code) {
        FollowGangRefusal(code);
        // Other refusals leave the box open, so that another amount can be tried.
        if (code == NO_ANSWER && _amountBox) _amountBox->OnClose();
        RequestRefits();  // another member may have brought the group to its limit
      });
}

}  // namespace kx
