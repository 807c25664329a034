/*
 * Declares a component that shows a season and its battles, with a static Open as its entry point.
 * One group of methods requests the season and fills the left, right and round views from the same
 * Season data. A second group deals with battles, offers and the lobby's pushes, and keeps battles
 * and offers in two separate lists. The click handlers receive the line or button that was
 * clicked, while CreateRoom takes a battle id.
 */
#pragma once

#include "alliance/battles/gang_battles.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/battle.hpp"
#include "ui/AnswerOrder.hpp"

namespace kx {

// Declared without a definition, because this header holds both only inside Ref. A source file
// that calls into them has to include their headers itself.
class UIGangFlag;
class UIProcessTime;

/// The league's season: its rounds, how the alliance stands in it, its battles, and those that it may open.
class PanelLobbySeason : public Component {
  COMPONENT_CLASS(PanelLobbySeason);

 public:
  static void Open();

 private:
  using Season = lobby::protocol::battle::LobbyGetSeasonAndRoundRep::Data;
  using Offer = lobby::protocol::battle::LobbyBattles;

  void Wake() override;
  void RequestSeasonData();
  void RenewSeason();
  void OnLobbyGetSeasonAndRoundRep(const Season& season);
  void UpdateLeftView(const Season& season);
  void UpdateRightView(const Season& season);
  void UpdateRoundView(int32_t curRound, int32_t maxRound, int32_t finalsRound);

  void RequestBattles();
  void OnOwnBattleChanged();
  void OnNewPushes(const lobby::protocol::push::LobbyNewPushInfoRep::Data& news);
  void OnLobbyGangBattleInfoRep(const lobby::protocol::gang::LobbyGangBattleInfoRep::Data& reply);
  void ShowOffers(const List<Offer>& offers);
  // Static like FillOffer: each works from its two arguments and has no panel whose lists or
  // labels it could read.
  static void SetItemDate(const Ref<Object>& line, const GangBattleBean& battle);
  static void FillOffer(const Ref<Object>& line, const Offer& offer);

  void OnBattleItemClick(Ref<Object> line);
  void OnCheckMemberClick(Ref<Object> button);
  void OnNewGameClick(Ref<Object> line);
  void CreateRoom(int32_t battleId);
  void OnRankClick();
  void OnHelpClick();
  void OnHistoryClick();
  void OnClose();

  Ref<Object> _content, _roundItem, _battleItem, _newBattleItem, _none;
  Ref<Label> _seasonName, _curRound, _roundType, _startTime, _endTime, _countdownCaption;
  Ref<UIProcessTime> _utc, _processTime;
  Ref<UIGangFlag> _flag;
  Ref<Label> _gangName, _rank, _score, _gold, _silver, _copper;

  List<GangBattleBean> _battles;
  List<Offer> _offers;
  AnswerOrder _order;
  bool _isListed = false;  ///< from then on the lines change without the mask
};

}  // namespace kx
