/*
 * Fills the popup for one lot: the goods and their description above, the applicants below.
 * PanelBootApply calls InitData when it opens the popup, and again when a new list still has the
 * lot.
 */
#include "alliance/field/supply/PanelBootApplyMember.hpp"

#include "alliance/PanelLobbyManageGang.hpp"
#include "alliance/widgets/goods_cell.hpp"
#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/widgets/PanelPart_Rank.hpp"

namespace kx {

using namespace ls::protocol::gang;

COMPONENT(PanelBootApplyMember) { Bind<&Self::_infoView, &Self::_none, &Self::_grid, &Self::OnClosedClick>(type); }

void PanelBootApplyMember::InitData(const BootyApply& applys) {
  const path::Goods* goods = GoodsManager::GetGoods(applys.goodsId);
  ShowGoodsIn(_infoView, applys.goodsId, applys.num);
  WriteIn(_infoView, "des", goods ? goods->description.Get() : "");
  _none->SetActive(applys.applylist.IsEmpty());
  // Bound here, ahead of the update that needs it, so InitData depends on no earlier setup of the
  // list.
  _applicants.Bind(_grid, [](const Ref<Object>& row, const BootyApplyMember& applicant) {
    // Rows count from 0 and ranks from 1, so the first row shows 1.
    row->Below<PanelPart_Rank>()->Show(static_cast<int>(RowOf(row).value_or(0)) + 1);
    WriteIn(row, "name", applicant.name.Verbatim());
    WriteIn(row, "duty", PanelLobbyManageGang::GetDutyName(applicant.duty));
    WriteIn(row, "level", std::to_string(applicant.level));
    WriteIn(row, "totalExp", std::to_string(applicant.exp));
  });
  _applicants.Update(applys.applylist);
}

void PanelBootApplyMember::OnClosedClick() { ClosePopup(this); }

}  // namespace kx
