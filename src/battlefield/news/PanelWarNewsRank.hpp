#pragma once

#include "app/kx.hpp"
#include "battlefield/news/PanelWarNews.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/gang.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class WarNewsRankLine;

/// One rank list of the running battle, with the player's own line apart. It is the piece `WarNewsRank`, and asks the
/// server when it is first shown.
class PanelWarNewsRank : public Component {
  COMPONENT_CLASS(PanelWarNewsRank);

 public:
  /// Before it is first shown. With `gameover` it is part of the result window.
  void Init(PanelWarNews::TabName tabName, bool gameover);

 private:
  using Member = ls::protocol::battlearrange::LogicMemnberRankInfo;
  using Gang = ls::protocol::battlearrange::LogicGangRankInfo;
  using SynGangRelationship = ls::protocol::gang::SynGangRelationship;

  void Start() override;
  template <class Req, class Rep>
  void Fetch();
  template <class Reply>
  void OnList(const Reply& reply);
  void OnSynGangRelationship(const SynGangRelationship::Data&);
  void ChangeLabels();
  void UpdatePanel(const List<Member>& members);
  void UpdateGangRankPanel(const List<Gang>& gangs);
  void ShowOwnLine(bool isShown);
  PanelWarNews::TabName Tab() const { return static_cast<PanelWarNews::TabName>(_tabName); }

  void OnItemClick(Ref<Object> row);
  void ShowMenu(const Member& member, const Vec3& place);
  void OnBtnInfo();
  void OnBtnJoinGangClick();

  Ref<PanelScrollView> _scrollview;
  std::vector<Ref<Label>> _labels, _ownLabels;  ///< over the columns, and again over the player's own line
  Ref<Object> _lables_me, _bottom, _btnInfo, _empty;
  Ref<WarNewsRankLine> _myRankItem;

  int32_t _tabName = 0;  ///< a `PanelWarNews::TabName`
  bool _gameover = false;
  ShownList<Member> _members;
  ShownList<Gang> _gangs;
};

}  // namespace kx
