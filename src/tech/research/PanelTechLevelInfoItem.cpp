/*
 * Writes a technology level and its study costs onto labels. SetData fills everything, leaning on
 * ShowLevel for the part that describes the level; calling ShowLevel alone later swaps that part
 * and leaves year, costs and time. SetLabelsColor compares the costs with the player's means, so
 * it should get the same row as SetData.
 */
#include "tech/research/PanelTechLevelInfoItem.hpp"

#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "tech/research/research_texts.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

/// "1h2m5s", without the parts that are 0.
static std::string StudyTimeText(int32_t seconds) {
  // A count of 0 adds nothing, not even its unit. 3725 seconds give 1, 2 and 5; 3600 give the
  // hours alone, and 0 seconds give an empty text.
  const auto part = [](int32_t count, const char* unit) {
    return count > 0 ? std::to_string(count) + Localization::Get(unit) : "";
  };
  return part(seconds / 3600, "CN_TIME_H") + part(seconds % 3600 / 60, "CN_TIME_M") + part(seconds % 60, "CN_TIME_S");
}

COMPONENT(PanelTechLevelInfoItem) {
  Bind<&Self::_lbName, &Self::_lbTech2Name, &Self::_lbPoint, &Self::_lbDifficulty, &Self::_lbYear, &Self::_lbInfo,
       &Self::_lbDesc, &Self::_lbCostPeople, &Self::_lbCostTime, &Self::_lbCostMoney, &Self::_lbCostResource,
       &Self::_spCostResource>(type);
}

void PanelTechLevelInfoItem::ShowLevel(const TechInfo& row) {
  const TechSecondType* node = TechnologyManager::FindNode(row.secondType);
  _lbName->SetText(row.name);
  // Cleared first, so that a level whose node is unknown doesn't keep the name of the one before.
  _lbTech2Name->SetText("");
  if (node) WriteText(_lbTech2Name, "TechOverview_ProjectLv", node->name.Get(), row.level);
  WriteText(_lbPoint, "TechOverview_ProjectPt", row.techScore);
  WriteText(_lbDifficulty, "TechInfoview_Diff", row.difficulty);
  _lbInfo->SetText(row.description);
  _lbDesc->SetText(row.tips);
}

void PanelTechLevelInfoItem::SetData(const TechInfo& row, int32_t seconds) {
  ShowLevel(row);
  WriteText(_lbYear, "TechInfoview_Age", row.historicalYear);
  _lbCostMoney->SetText(std::to_string(row.costMoney));
  _lbCostPeople->SetText(std::to_string(row.costPeople));
  _lbCostTime->SetText(StudyTimeText(seconds));

  const path::Goods* resource = GoodsManager::GetTGoods().Get(row.resId_key1);
  // The label's parent is hidden with it, so a level that takes no known goods shows no resource.
  _lbCostResource->GetObject().Parent()->SetActive(resource != nullptr);
  _lbCostResource->SetText(std::to_string(row.num_value1));
  if (resource) _spCostResource->SetTexture(IconBundleManager::Get(*resource));
}

void PanelTechLevelInfoItem::SetLabelsColor(const TechInfo& row,
                                            const ls::protocol::army::CheckStudyTechRes::Data& means) {
  const auto mark = [](const Ref<Label>& label, bool isLacking) {
    label->SetColor(isLacking ? UIManager::ColorRed() : UIManager::ColorWhite());
  };
  // Null when the answer doesn't list the resource; its label is then white.
  const int32_t* held = means.currReses.Find(row.resId_key1);
  mark(_lbYear, means.curYear < row.historicalYear);
  mark(_lbCostMoney, means.currMoney < row.costMoney);
  mark(_lbCostPeople, means.currPeople < row.costPeople);
  mark(_lbCostResource, held && *held < row.num_value1);
}

}  // namespace kx
