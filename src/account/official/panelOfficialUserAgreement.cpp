/*
 * Binds the agreement popup's close object and its confirm click.
 */
#include "account/official/panelOfficialUserAgreement.hpp"

namespace kx {

COMPONENT(panelOfficialUserAgreement) { Bind<&Self::_close, &Self::OnSureClicked>(type); }

}  // namespace kx
