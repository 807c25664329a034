#include "alliance/field/field_gang.hpp"

#include <cmath>
#include <numbers>

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

int64_t OwnFieldGangId() {
  const auto players = PlayerManager::Instance();
  return players ? players->MainPlayer()._ganId : -1;
}

bool IsMainPlayer(const FieldMember& member) { return member.roleId == GameLobbyManager::EnterBattleData.roleId; }

void ShowFieldMember(const Ref<Object>& row, const FieldMember& member, int32_t rankChange) {
  row->Below<PanelPart_Rank>(true)->Show(member.rank, rankChange);
  row->FindDeep("badge")->Get<TextureWidget>()->SetTexture(
      IconBundleManager::Get(IconBundleType::icon_hero, member.roleIcon.Stored()));
  row->FindDeep("hightlightBg")->SetActive(IsMainPlayer(member));
  const auto mark = row->FindDeep("position");
  const auto type = static_cast<PositionType>(member.position);
  mark->SetActive(type == PositionType::Comander || type == PositionType::Advicer);
  mark->Get<SpriteWidget>()->SetSprite(type == PositionType::Comander ? "icon_gangleader" : "icon_staff_officer");
}

Bearing Bearing::Between(const Vector2D& from, const Vector2D& to) {
  const float east = to.x - from.x, north = to.y - from.y;
  return {static_cast<int32_t>(std::nearbyint(std::hypot(east, north))),
          std::atan2(north, east) * 180 / std::numbers::pi_v<float> - 90};
}

std::optional<Vector2D> CapitalToMeasure(const Vector2D& place) {
  const auto players = PlayerManager::Instance();
  const CityAttr* capital = players ? players->GetCapitalCityAttr() : nullptr;
  if (!capital || (place.x <= 0 && place.y <= 0)) return {};
  return capital->pos;
}

void ShowBearingIn(const Ref<Object>& row, const std::optional<Bearing>& bearing) {
  const auto arrow = row->FindDeep("Arrow");
  arrow->SetActive(bearing.has_value());
  if (bearing) arrow->SetEulerAngles({0, 0, bearing->degrees});
  row->FindDeep("distance")->Get<Label>()->SetText(bearing ? std::to_string(bearing->distance) : "");
}

COMPONENT(FieldMembersOnly) {}

void FieldMembersOnly::Frame() {
  const bool isMember = OwnFieldGangId() > 0;
  if (!std::exchange(_wasMember, isMember) || isMember) return;
  GameLobbyManager::RequestSynRoleInfo();
  ClosePopup(this);
}

}  // namespace kx
