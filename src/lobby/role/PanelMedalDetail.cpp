#include "lobby/role/PanelMedalDetail.hpp"

#include "config/role.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

COMPONENT(PanelMedalDetail) { Bind<&Self::_nameLabel, &Self::_descLabel, &Self::_icon, &Self::OnClose>(type); }

void PanelMedalDetail::SetData(int32_t medalId, bool isOwn, Callback<int> onClose) {
  const auto* medal = ResourceLoader::ConfigSets().GetConfig<path::TLobbyAchievementMetal>().Get(medalId);
  if (!medal) return ClosePopup(this);
  _isSelf = isOwn;
  _onClose = std::move(onClose);
  _nameLabel->SetText(medal->name);
  _descLabel->SetText(medal->description);
  _icon->SetTexture(IconBundleManager::Get(IconBundleType::icon_medal, medal->icon.Stored()));
}

void PanelMedalDetail::OnClose() {
  _onClose(-1);
  ClosePopup(this);
}

}  // namespace kx
