#pragma once

#include <string>
#include <string_view>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class TabStrip;

/// The page of a battle's alliance window that lists the other alliances by their relation, and their proposals.
/// Relations are the numbers of `DiplomacyType`.
class PanelWarNewsDiplomacy : public Component {
  COMPONENT_CLASS(PanelWarNewsDiplomacy);

 public:
  /// `haveNewDip` is told whether proposals or notices are left, whenever their list changes.
  void Init(Callback<bool> haveNewDip) { _haveNewDip = std::move(haveNewDip); }
  void RefreshPanel();
  void UpdateTip(bool haveNew) { _tip->SetActive(haveNew); }

  /// The wording of a change. `type` is "Send" for the question before asking, "Req" for a proposal, "Res" for a
  /// notice.
  static std::string GetDipMsg(int32_t srcDip, int32_t destDip, std::string_view type);
  /// What passes until a declared war begins, between alliances or two players. Who lose their common alliance have the
  /// latter.
  static std::string HostileDelay(bool gangDip);
  /// Tells the player what comes of a change that he has asked for.
  static void ShowMessage_ChangeDiplogmacy(int32_t srcDip, int32_t destDip, bool gangDip);

 private:
  using Situation = ls::protocol::battlearrange::LogicDipSituation;
  using Proposal = ls::protocol::battlearrange::ForeignApplyBean;
  using Reply = ls::protocol::battlearrange::LogicDipSituationRep::Data;

  static constexpr int32_t OPERRATIONTYPE = 1;  ///< waits for an answer
  static constexpr int32_t READTYPE = 2;        ///< is only to be read

  void Start() override;
  /// Comes with each change, whether or not it leaves something to read.
  void OnNews(const ls::protocol::battlearrange::LogicDipHaveNew::Data&) { RefreshPanel(); }
  void OnSituation(const Reply& reply);
  void OnTabClick(int tab);
  void ShowTab();

  void ShowRelations(int32_t relation);
  void FillRelation(const Ref<Object>& row, const Situation& gang) const;
  void OnDiplomacyItemClick(Ref<Object> row);
  void OnMenuCallback(const Situation& gang, int32_t relation);
  void RequestChangeDiplomacy(const Situation& gang, int32_t relation);

  void UpdateDiplomacyApprovePanel();
  void ShowWhetherNew();
  void FillProposal(const Ref<Object>& row, const Proposal& proposal) const;
  void OnBtnApproveHandle(Ref<Object> button);
  void RequestRemoveApproveItem(const Proposal& proposal);

  void OnBtnClose();

  Ref<TabStrip> _tabs;
  Ref<PanelScrollView> _scrollview, _scrollview_approve;
  Ref<Object> _relationView, _approveView, _noRelations, _noProposals, _tip;
  Ref<Label> _head;

  std::optional<Reply> _data;
  ShownList<Situation> _gangs;
  ShownList<Proposal> _proposals;
  Callback<bool> _haveNewDip;
  int _answered = 0;  ///< proposals and notices so far
};

}  // namespace kx
