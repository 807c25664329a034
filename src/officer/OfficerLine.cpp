/*
 * Fills one row of a list from a commander's numbers and his table rows. Rows may be reused, so
 * each widget is set on every call, with empty texts and sprites where a table row is missing.
 */
#include "officer/OfficerLine.hpp"

#include "officer/PanelPart_Officer.hpp"
#include "officer/officer_looks.hpp"

namespace kx {

COMPONENT(OfficerLine) {
  Bind<&Self::_portrait, &Self::_lbOfficerName, &Self::_lbOfficerPower, &Self::_spOfficerServiceType,
       &Self::_spOfficerRank, &Self::_spHistory>(type);
}

void OfficerLine::Show(int32_t prototypeId, int32_t rank, int32_t enhanceLevel, int32_t power) {
  const path::Officer* row = FindOfficerRow(prototypeId);
  // The badge depends on the officer's row as well as the rank, so it can be missing even when the
  // officer is known.
  const path::OfficerRankPro* badge = row ? FindOfficerRank(*row, rank) : nullptr;
  _portrait->SetData(prototypeId);
  _lbOfficerName->SetText(row ? OfficerTitle(*row, enhanceLevel) : "");
  _lbOfficerPower->SetText(std::to_string(power));
  _spOfficerServiceType->SetSprite(row ? ServiceSprite(row->serviceType) : "");
  _spOfficerRank->SetSprite(badge ? badge->icon.Stored() : "");
  _spHistory->SetActive(row && row->historical == 1);
}

}  // namespace kx
