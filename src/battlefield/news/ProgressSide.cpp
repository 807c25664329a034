/*
 * Draws one side of the victory race: emblem, name, points, bar and place. An alliance battle uses
 * the alliance's badge and a medal or number, other battles a camp picture.
 */
#include "battlefield/news/ProgressSide.hpp"

#include "app/session/BattlefieldQueries.hpp"
#include "base/format.hpp"
#include "battlefield/news/PanelWarNews.hpp"
#include "resources/Localization.hpp"
#include "ui/widgets/PanelPart_Rank.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {

COMPONENT(ProgressSide) {
  Bind<&Self::_pgb, &Self::_lbl_name, &Self::_lbl_progress, &Self::_lbl_top, &Self::_lbl_rank, &Self::_spr_camp,
       &Self::_spr_rank>(type);
}

void ProgressSide::Show(const Standing& side, int32_t needWinPoint, bool isMainUI) {
  const std::string medal = PanelPart_Rank::MedalOf(side.rank);
  const bool isGangBattle = BattlefieldQueries::IsInGangBattle();
  // A place without a medal is written as a number, so medal and number never show together. Ranks
  // below 1 get no number.
  const bool isFarBehind = isGangBattle && side.rank >= 1 && medal.empty();
  _spr_camp->SetSprite(isGangBattle ? side.badge : Format("camp{0}", side.camp));
  _lbl_name->SetText(side.name);
  _pgb->SetValue(ShareOf(side.winPoint, needWinPoint));
  // Reads the bar's value, so it has to come after SetValue.
  PanelWarNews::SetProgressColor(_pgb, isMainUI);
  _lbl_progress->SetText(Format("{0}/{1}", side.winPoint, needWinPoint));
  _lbl_top->SetText(Format(Localization::Get("BATTLE_RACE_PLACE"), side.rank));
  _lbl_rank->SetText(PanelPart_Rank::PlaceOf(side.rank));
  _lbl_rank->GetObject().SetActive(isFarBehind);
  _spr_rank->GetObject().SetActive(isGangBattle && !medal.empty());
  _spr_rank->SetSprite(medal);
}

}  // namespace kx
