/*
 * Shows one piece of equipment from a copied description and, on the button, asks the lobby to put
 * it on the officer. Success updates the manager's data and closes the window. After an error the
 * equipment is requested again, and the window stays open unless no answer came.
 */
#include "officer/commanders/PanelEquipmentDetail.hpp"

#include "analytics/Monitor.hpp"
#include "app/device/AudioManager.hpp"
#include "base/text.hpp"
#include "officer/GameLobbyOfficerManager.hpp"
#include "officer/staff/PanelOfficerDetail.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

using lobby::protocol::officer::LobbyOfficerUseEquipRep;

COMPONENT(PanelEquipmentDetail) {
  Bind<&Self::_lbName, &Self::_lbDes, &Self::_lbRank, &Self::_lbType, &Self::_lbMoney, &Self::_lbNum, &Self::_spQuality,
       &Self::_spRank, &Self::_spIcon, &Self::_vals, &Self::_btn, &Self::OnBtnClick, &Self::OnClose>(type);
}

void PanelEquipmentDetail::InitData(const EquipmentDetailData& data, const Ref<PanelOfficerDetail>& parent) {
  _data = data;
  _lbName->SetText(data.name);
  _lbDes->SetText(data.description);
  _spQuality->SetSprite(Format("quality_{0}", data.quality));
  _spIcon->SetTexture(IconBundleManager::Get(IconBundleType::icon_equips, data.icon + "_b"));
  _lbRank->SetText(data.rankName);
  _spRank->SetSprite(data.rankIcon);
  _lbType->SetText(data.type);
  _lbMoney->SetText(ToText(data.price));
  _lbNum->SetText(Format("X{0}", GameLobbyOfficerManager::GetEquipmentNum(data.id)));
  // The test for slots also protects the handler of the reply, which reads the first entry.
  _btn->SetActive(parent && data.status == OfficerData::InBag && !data.slots.IsEmpty());

  const std::vector<std::string> values = Split(data.powerDes, ",");
  // Stops at the shorter of the two, so surplus values are dropped. Of "5,0,3", the first line
  // shows +5, the second is hidden and the third shows +3.
  for (size_t i = 0; i < std::min(values.size(), _vals->ChildCount()); ++i) {
    _vals->Child(i)->SetActive(values[i] != "0");
    _vals->Child(i)->Find("Value")->Get<Label>()->SetText(Format("+{0}", values[i]));
  }
}

void PanelEquipmentDetail::OnBtnClick() {
  Request<lobby::protocol::officer::LobbyOfficerUseEquipReq, LobbyOfficerUseEquipRep>(
      this, {.slots = _data.slots, .officerId = _data.officerDetail.officerId})
      .Then(&Self::OnLobbyOfficerUseEquipRep)
      .Else([this](int32_t code) {
        GameLobbyOfficerManager::RequestEquipList();
        if (code == NO_ANSWER) OnClose();  // he may wear it already
      });
  Monitor::EquipOfficer();
}

void PanelEquipmentDetail::OnLobbyOfficerUseEquipRep(const LobbyOfficerUseEquipRep::Data& reply) {
  using Officers = GameLobbyOfficerManager;
  AudioManager::Play("action_grow");
  // All data are changed before OnOfficersChange is raised, because CommanderSheet and
  // CommanderStrip read the manager again as soon as it calls them.
  Officers::RemoveEquipmentById(_data.id);
  Officers::UpdateSingleOfficerData(_data.officerDetail, reply.power,
                                    {{_data.slots.begin()->first, OfficerData::Worn}});
  Officers::UpdateAllOfficerEquipStatus();
  Officers::OnOfficersChange();
  OnClose();
}

void PanelEquipmentDetail::OnClose() { ClosePopup(this); }

}  // namespace kx
