/*
 * Shows one commander from a stored copy of his data, which the abilities, the gains, the slots
 * and the click handler all read. Show fills the heading and then rebuilds the lists and the
 * slots. When the manager reports a change, the sheet looks the same officer up by his id and goes
 * through Show again. The lists of equipment and of its status run in parallel: one index gives
 * the piece, its status and its row on the screen.
 */
#include "officer/commanders/CommanderSheet.hpp"

#include "app/GameUtils.hpp"
#include "config/goods.hpp"
#include "officer/GameLobbyOfficerManager.hpp"
#include "officer/commanders/PanelEquipmentDetail.hpp"
#include "officer/officer_looks.hpp"
#include "officer/staff/PanelOfficerDetail.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

// A piece and its goods share one id. The result is null for an empty position, and callers also
// allow for a piece without goods.
const path::Goods* GoodsOfEquipment(const path::OfficerEquiment* piece) {
  return piece ? ResourceLoader::ConfigSets().GetConfig<path::TGoods>().Get(piece->id) : nullptr;
}

/// What a piece of equipment adds, in percent.
struct Gain {
  const char *icon, *key;
  float (*in)(const path::OfficerEquiment& piece);
};
// Turns a pointer to a field into a plain function, so that the table below can hold one for each
// field; the cast gives them all the same return type.
template <auto value>
float ValueIn(const path::OfficerEquiment& piece) {
  return static_cast<float>(piece.*value);
}
using Piece = path::OfficerEquiment;
// The order here is the order of the lines in the list of gains.
constexpr Gain GAINS[] = {{"tech_to_hp", "OFFICER_DISTRIBUTE_ARMY_HP", ValueIn<&Piece::hpVal>},
                          {"tech_to_defence", "OFFIER_DETAIL_DEFENCE", ValueIn<&Piece::defenceVal>},
                          {"tech_to_hum", "ACTOR_DETAIL_INFANTRY_ATTACK", ValueIn<&Piece::infantryVal>},
                          {"tech_to_vehicle", "ACTOR_DETAIL_VEHICLE_ATTACK", ValueIn<&Piece::vehicleVal>},
                          {"tech_to_tank", "ACTOR_DETAIL_ARMOR_ATTACK", ValueIn<&Piece::armorVal>},
                          {"tech_to_building", "ACTOR_DETAIL_BUILDING_ATTACK", ValueIn<&Piece::buildVal>},
                          {"tech_to_air", "ACTOR_DETAIL_AIR_ATTACK", ValueIn<&Piece::airVal>},
                          {"tech_to_ship", "ACTOR_DETAIL_SHIP_ATTACK", ValueIn<&Piece::shipVal>}};

}  // namespace

COMPONENT(CommanderSheet) {
  Bind<&Self::_rankName, &Self::_power, &Self::_rankIcon, &Self::_service, &Self::_abilities, &Self::_ability,
       &Self::_gains, &Self::_gain, &Self::_slots, &Self::_slot, &Self::OnEquipmentClick>(type);
}

void CommanderSheet::Wake() { GameLobbyOfficerManager::OnOfficersChange.Add(this, &Self::OnOfficersChange); }

void CommanderSheet::OnOfficersChange() {
  // If the manager no longer has this officer, the sheet keeps what it showed last.
  if (const auto* officer = GameLobbyOfficerManager::GetOfficerDataByOfficerId(_officer.officerDetail.officerId))
    Show(*officer);
}

void CommanderSheet::Show(const OfficerData& officer) {
  _officer = officer;
  // There may be no row for this rank; name and icon are then emptied, so that nothing stays from
  // the officer shown before.
  const path::OfficerRankPro* rank = FindOfficerRank(*officer.officer, officer.officerDetail.rank);
  _rankName->SetText(rank ? rank->rankName.Get() : "");
  _rankIcon->SetSprite(rank ? rank->icon.Stored() : "");
  _service->SetSprite(ServiceSprite(officer.officer->serviceType));
  _power->SetText(ToText(officer.officerDetail.power));
  ShowAbilities();
  ShowEquipment();
}

void CommanderSheet::ShowAbilities() {
  struct Ability {
    std::string icon, name, effect;
  };
  std::vector<Ability> abilities;
  const LobbyOfficerDetail& detail = _officer.officerDetail;
  int32_t service = 0;
  for (const auto& [key, addition] : {std::pair{"ARMY", detail.army_addition_land},
                                      {"NAVY", detail.army_addition_sea},
                                      {"AIR", detail.army_addition_air}}) {
    // Counts the services from 1, as ServiceSprite expects. It has to rise before the skip below:
    // with additions of 0, 5 and 0, the navy still gets 2 and its own sprite.
    ++service;
    if (addition <= 0) continue;
    abilities.push_back(
        {ServiceSprite(service), Localization::Get(key), Format(Localization::Get("OFFICER_ADDITION"), addition)});
  }
  for (const path::OfficerSkill* skill : _officer.skillData)
    abilities.push_back({skill->icon.Stored(), skill->name.Get(), skill->explain.Get()});

  // Serves both lists, so the templates of an ability and of a gain must each have the children
  // icon, name and effect.
  const auto show = [](const Ref<Object>& row, const Ability& ability) {
    row->Find("icon")->Get<SpriteWidget>()->SetSprite(ability.icon);
    row->Find("name")->Get<Label>()->SetText(ability.name);
    row->Find("effect")->Get<Label>()->SetText(ability.effect);
  };
  FillRows(_abilities, _ability, abilities, show);

  std::vector<Ability> gains;
  for (const Gain& gain : GAINS) {
    float sum = 0;
    for (size_t i = 0; i < _officer.equipmentData.size(); ++i) {
      // Skips empty positions and whatever isn't worn. Worn pieces with 3 and 5, and one in the
      // bag with 4, give a sum of 8. A gain whose sum is 0 gets no line.
      const bool isWorn = _officer.equipmentData[i] && _officer.equipmentStatus[i] == OfficerData::Worn;
      if (isWorn) sum += gain.in(*_officer.equipmentData[i]);
    }
    if (sum != 0) gains.push_back({gain.icon, Localization::Get(gain.key), Format("+{0}%", sum)});
  }
  FillRows(_gains, _gain, gains, show);
}

void CommanderSheet::ShowEquipment() {
  // Runs over the statuses and takes the piece by the row's index, so there must be an entry in
  // equipmentData, even if null, for each status.
  FillRows(_slots, _slot, _officer.equipmentStatus, [this](const Ref<Object>& slot, OfficerData::EquipStatus status) {
    const path::Goods* goods = GoodsOfEquipment(_officer.equipmentData[RowOf(slot).value()]);
    // Includes the test for goods, on which the reading of their quality below relies. A piece
    // that isn't worn is drawn faint in frame 0.
    const bool isWorn = goods && status == OfficerData::Worn;
    const auto icon = slot->FindDeep("icon")->Get<TextureWidget>();
    icon->SetTexture(goods ? IconBundleManager::Get(*goods) : nullptr);
    icon->SetAlpha(isWorn ? 1 : 0.25f);
    slot->Find("frame")->Get<SpriteWidget>()->SetSprite(Format("quality_{0}", isWorn ? goods->quality : 0));
    slot->FindDeep("worn")->SetActive(isWorn);
    slot->FindDeep("inBag")->SetActive(status == OfficerData::InBag && !GameUtils::IsInBattle());
  });
}

// In a battle, equipment can be looked at, but not put on.
void CommanderSheet::OnEquipmentClick(Ref<Object> slot) {
  const size_t index = RowOf(slot).value();
  const path::OfficerEquiment* piece = _officer.equipmentData[index];
  const path::Goods* goods = GoodsOfEquipment(piece);
  // Past this point the piece isn't null either, since an empty position has no goods.
  if (!goods) return;
  // The eight values of powerDes must keep the order of the lines in the window's template, which
  // are matched by position. Slots are keyed from 1, so the third row, with index 2, sends 3. In a
  // battle the parent is null, and the window hides its button.
  OpenPopup<PanelEquipmentDetail>()->InitData(
      {.rankIcon = _rankIcon->SpriteName(),
       .rankName = piece->rankCondition.Get(),
       .type = piece->typeCondition.Get(),
       .icon = goods->icon.Stored(),
       .name = goods->name.Get(),
       .description = Localization::Get("OFFICER_EQUIPMENT_ABOUT"),
       .powerDes = Format("{0},{1},{2},{3},{4},{5},{6},{7}", piece->hpVal, piece->defenceVal, piece->infantryVal,
                          piece->vehicleVal, piece->armorVal, piece->buildVal, piece->airVal, piece->shipVal),
       .quality = goods->quality,
       .status = _officer.equipmentStatus[index],
       .slots = {{static_cast<int32_t>(index) + 1, piece->id}},
       .id = piece->id,
       .price = goods->price,
       .officerDetail = _officer.officerDetail},
      GameUtils::IsInBattle() ? nullptr : GetObject().Above<PanelOfficerDetail>());
}

}  // namespace kx
