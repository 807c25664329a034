#pragma once

#include <map>
#include <string>

#include "app/kx.hpp"
#include "engine/draw/texture.hpp"

namespace kx::path {
struct Goods;
struct TGoods;
}  // namespace kx::path

namespace kx {

/// Everything that players can own, buy or receive, with its pictures.
class GoodsManager : public KeptSingleton<GoodsManager> {
  COMPONENT_CLASS(GoodsManager);

 public:
  /// Null, and an error in the log, when there are no such goods.
  static const path::Goods* GetGoods(int32_t id);
  static path::TGoods& GetTGoods();
  /// None when there are no such goods.
  static TexturePtr GetGoodsTexture(int32_t goodsId);
  /// How large a weapon's icon is drawn: 1 where nobody has said.
  static float GetWeaponIconScale(const std::string& icon);

 private:
  void Start() override;
  Task LoadScales();

  std::map<std::string, float> _weaponIconScale;
};

}  // namespace kx
