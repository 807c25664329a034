/*
 * Shows one chest of the day as picked, ready or still closed, and hands a tap on a ready one to
 * the PanelDayMissions above it, which sends the request.
 */
#include "mission/lobby/PanelMissions_Chest.hpp"

#include "mission/lobby/PanelDayMissions.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "ui/goods/PanelPart_Good.hpp"

namespace kx {

COMPONENT(PanelMissions_Chest) {
  Bind<&Self::_chestBtn, &Self::_goodPart, &Self::_starLabel, &Self::_stateLabel, &Self::OnClick>(type);
}

void PanelMissions_Chest::SetData(const MissionChest& chest, int32_t totalStarCount) {
  constexpr Color Yellow{241 / 255.0f, 194 / 255.0f, 30 / 255.0f}, Green{24 / 255.0f, 216 / 255.0f, 14 / 255.0f};
  _chestId = chest.goodId;
  _starLabel->SetText(std::to_string(chest.StarNum));
  if (const path::Goods* goods = GoodsManager::GetGoods(chest.goodId)) _goodPart->SetData(*goods, 0, false);

  // Reaching the number exactly is enough: with StarNum 30, a total of 30 opens the chest and 29
  // does not. A picked chest stays disabled whatever the total.
  const bool canPick = !chest.HasPicked && totalStarCount >= chest.StarNum;
  _stateLabel->SetText(Localization::Get(chest.HasPicked ? "MISSION_CHEST_HAS_PICKED"
                                         : canPick       ? "MISSION_CHEST_CAN_PICKED"
                                                         : "MISSION_CHEST_CANNOT_PICKED"));
  _stateLabel->SetColor(chest.HasPicked ? Yellow : canPick ? Green : Color());
  _chestBtn->SetSkin(canPick ? "tile.on" : "tile");
  _chestBtn->SetEnabled(canPick);
}

// Works only below a PanelDayMissions, since the result of the search is used unchecked.
void PanelMissions_Chest::OnClick() { GetObject().Above<PanelDayMissions>()->SendPickChestReq(_chestId); }

}  // namespace kx
