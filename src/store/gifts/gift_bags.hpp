#pragma once

#include <map>
#include <vector>

#include "config/store.hpp"
#include "store/boxes/ShowInfo.hpp"
#include "store/gifts/LobbyGiftInfo.hpp"
#include "store/pay/PayCode.hpp"

/// Which gift bags of the pay manager's products the role is offered, and what they hold.
namespace kx {

/// Null when the table lacks it.
const path::LobbyGiftbag* GiftBagOf(const GemItemBean& item);
/// Currencies, then goods, then officers.
std::vector<ShowInfo> ContentsOf(const path::LobbyGiftbag& bag);

/// The bags that are on sale to the role now, in the order in which they are shown. All of them have a row.
std::vector<GemItemBean> GetValidGiftBagProto(const LobbyGiftInfos& serverInfos);
/// The same by their groups.
std::map<int32_t, std::vector<GemItemBean>> GetGiftBagProtoMap(const LobbyGiftInfos& serverInfos);
/// The product that sells a bag; of several, the one with the highest id.
std::optional<GemItemBean> GetGemItemBeanByLobbyGiftbagId(int32_t giftbagId);

/// When the sale of a bag ends for the role, by the server's clock. None when no end is to be shown.
std::optional<int64_t> EndOfSale(const path::LobbyGiftbag& bag, const LobbyGiftInfos& serverInfos);

}  // namespace kx
