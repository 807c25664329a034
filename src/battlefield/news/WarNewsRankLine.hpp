#pragma once

#include <array>

#include "app/kx.hpp"
#include "battlefield/news/PanelWarNews.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/battlearrange.hpp"

namespace kx {

class PanelPart_Rank;
class UIGangFlag;

/// A commander or an alliance in a rank list of the war news. Those who are out of the battle are grey.
class WarNewsRankLine : public Component {
  COMPONENT_CLASS(WarNewsRankLine);

 public:
  using Member = ls::protocol::battlearrange::LogicMemnberRankInfo;
  using Gang = ls::protocol::battlearrange::LogicGangRankInfo;

  /// Once the battle is over, ranks don't change any more and no line tells of that.
  void Show(const Member& member, PanelWarNews::TabName list, bool gameover);
  void Show(const Gang& gang, bool gameover);
  /// For whom the list doesn't have.
  void ShowNobody();

 private:
  void ShowTexts(const std::string& name, const std::string& second, const std::array<std::string, 4>& figures,
                 bool isGrey);

  Ref<PanelPart_Rank> _place;
  Ref<TextureWidget> _head;
  Ref<UIGangFlag> _badge;
  Ref<Object> _highlight, _position;
  Ref<SpriteWidget> _state;
  Ref<Label> _name, _army, _second;
  std::vector<Ref<Label>> _figures;
};

}  // namespace kx
