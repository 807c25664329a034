/*
 * Binds the account button, which SetAccountBtn switches on and off.
 */
#include "store/PanelDailyRewardEntry.hpp"

namespace kx {

COMPONENT(PanelDailyRewardEntry) { Bind<&Self::_btn_account>(type); }

}  // namespace kx
