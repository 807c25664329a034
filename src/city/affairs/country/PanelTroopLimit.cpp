/*
 * Shows what the player's troop limit is made up of: his level, his cities and his VIP bonus, with
 * a list of the cities and what each adds. Start binds the list and asks the server; the reply
 * fills the labels and the rows. The selection is a row number that serves as an index into
 * _data.cityList, so the list must show the cities in the order of the reply. Selecting a row
 * enables the button that jumps to that city on the map.
 */
#include "city/affairs/country/PanelTroopLimit.hpp"

#include "battlefield/detail/unit_looks.hpp"
#include "city/affairs/PanelPart_Outputs.hpp"
#include "resources/Localization.hpp"
#include "store/vip/VipBonus.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

COMPONENT(PanelTroopLimit) {
  Bind<&Self::_scrollview, &Self::_lbl_troopLimit, &Self::_lbl_level, &Self::_lbl_levelAddition, &Self::_lbl_cityCount,
       &Self::_lbl_cityAddition, &Self::_lbl_additionTip, &Self::_lbl_vip_label, &Self::_lbl_vip_value, &Self::_btnJump,
       &Self::_nothing, &Self::OnSelect, &Self::OnBtnJump, &Self::Close>(type);
}

void PanelTroopLimit::Start() {
  // Bound before the request, so that the rows can be drawn when the reply updates the list.
  _cities.Bind(_scrollview, [this](const Ref<Object>& row, const TroopsCityInfo& city) { OnFillData(row, city); });
  _lbl_vip_label->GetObject().Parent()->SetActive(!GameLobbyManager::IsHideVip());
  _btnJump->SetEnabled(false);
  SocketWorker::AddProtListener<TroopsMaxLimitRep>(this, &Self::OnTroopsMaxLimitRep);
  Request<ls::protocol::login::TroopsMaxLimitReq, TroopsMaxLimitRep>(this, {}, {.isRepeated = true});
}

void PanelTroopLimit::OnTroopsMaxLimitRep(const TroopsMaxLimitRep::Data& reply) {
  // Must be stored before the list is updated, because OnFillData takes the required level and the
  // step from it.
  _data = reply;
  // The old row number may mean another city in the new list, so the choice is dropped and the
  // button disabled until a row is picked again.
  _select.reset();
  _btnJump->SetEnabled(false);
  const auto source = [](const char* key, int32_t count) { return Format("{0} ({1})", Localization::Get(key), count); };
  _lbl_troopLimit->SetText(ToText(reply.totalArmy));
  _lbl_level->SetText(source("PanelTroopLimit_BattleLevel", reply.level));
  _lbl_levelAddition->SetText(ToText(reply.levelValue));
  _lbl_cityCount->SetText(source("PanelTroopLimit_CityAddtition", reply.cityNum));
  _lbl_cityAddition->SetText(ToText(reply.cityValue));
  _lbl_additionTip->SetText(Format(Localization::Get("PanelTroopLimit_AdditionTip"), reply.limitLevel));
  // The VIP level and bonus come from the client's own data, not from this reply.
  _lbl_vip_label->SetText(source("PanelTroopLimit_vip", GameLobbyManager::RoleData.vipLevel));
  _lbl_vip_value->SetText(ToText(VipPrivileges().armyPlusNum));
  _nothing->SetActive(reply.cityList.IsEmpty());
  _cities.Update(reply.cityList);
}

void PanelTroopLimit::OnFillData(const Ref<Object>& row, const TroopsCityInfo& city) const {
  // A city adds the full step or nothing. With a required level of 5 and a step of 100, level 5
  // gives a green "+100" and "Lv.5≥5", level 4 a red "+0" and "Lv.4<5".
  const bool counts = city.level >= _data.limitLevel;
  const std::string colour = counts ? "[00ff00]" : "[ff0000]", name = city.name;
  listed::LabelIn(*row, "lbl_cityName").SetText(Localization::Has(name) ? Localization::Get(name) : Verbatim(name));
  listed::LabelIn(*row, "lbl_addition").SetText(Format("{0}+{1}[-]", colour, counts ? _data.step : 0));
  listed::LabelIn(*row, "lbl_levelCondition")
      .SetText(Format("Lv.{0}{1}{2}{3}[-]", city.level, colour, counts ? "≥" : "<", _data.limitLevel));
  row->FindDeep("tex_city")->Get<TextureWidget>()->SetTexture(PortraitOf(ActorKinds::FindWeapon(city.weaponType)));
  listed::ShowIn(*row, "spr_select", _select && RowOf(row) == _select);
}

void PanelTroopLimit::OnSelect(Ref<Object> row) {
  _select = RowOf(row);
  _btnJump->SetEnabled(true);
  // The mark is set only while a row is filled, so the rows have to be drawn again for it to move.
  _cities.Refresh();
}

void PanelTroopLimit::OnBtnJump() {
  if (!_select) return;
  // The position and the close action are copied before Close, since the members of this panel
  // must not be relied on once it is closed. The jump then receives the action for the window
  // below.
  const Vector2D place = _data.cityList[*_select].position;
  const auto closeBelow = _onCloseAction;
  Close();
  JumpToMap(place, {}, closeBelow);
}

void PanelTroopLimit::Close() { ClosePopup(this); }

}  // namespace kx
