/*
 * Declares a panel that keeps the last accepted reply and redraws from it, so that choosing
 * another city needs no request. Init has to be called first, because the requests carry the
 * battle id it stores. RequestUpdateView is public so that an owner can ask for a fresh list.
 */
#pragma once

#include "app/Callback.hpp"
#include "protocol/lobby/battle.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/push.hpp"
#include "ui/AnswerOrder.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// What the alliance's cities in one battle ask for, to be answered through the lobby.
class PanelReinforceInfo : public Component {
  COMPONENT_CLASS(PanelReinforceInfo);

 public:
  /// `callback` is called when the player closes it.
  void Init(const lobby::protocol::battle::LobbyBattlecopyBean& bean, Callback<> callback);
  void RequestUpdateView();

 private:
  using City = lobby::protocol::gang::CityReinforceBean;
  using Need = lobby::protocol::gang::PBReinforceObj;
  using LobbyNewPushInfoRep = lobby::protocol::push::LobbyNewPushInfoRep;

  void Wake() override;
  void OnBCReinforceInfoRes(const lobby::protocol::gang::BCReinforceInfoRes::Data& reply);
  void OnNewPushes(const LobbyNewPushInfoRep::Data& news);
  void OnSynCityList(const SharedRecord&) { FollowNews(); }
  void FollowNews();
  void FollowNewsIn(float seconds);
  void OnRefused(int32_t code);
  void UpdateView();
  void FillNeed(const Ref<Object>& row, const Need& need);
  void CountDown(const Ref<Label>& label, int64_t seconds);

  void OnToggleCatalog(Ref<Object> tab);
  void OnSingleApplyClick(Ref<Object> button);
  void OnAllApplyClick();
  // Req is the grant or the cancel request; index is the id of one need, or -1 for all needs of
  // the selected city.
  template <class Req>
  void Answer(int32_t index);
  void OnClose();

  Ref<Label> _battleInfo, _nextReinforceTime, _lbApplyNum;
  Ref<Object> _cityGrid, _cityItem, _none, _content;
  Ref<PanelScrollView> _grid;
  Ref<Button> _sendAll;

  int32_t _battleInstanceID = 0;
  std::string _battlefieldName;
  Callback<> _callback;
  List<City> _cities;
  AnswerOrder _order;
  // Kept across replies, so the selection follows the city and not its position in the list.
  int32_t _selectCity = 0;  ///< its instance
  ShownList<Need> _needs;
  // In milliseconds; the base for the end times of the countdowns.
  int64_t _replyTime = 0;  ///< by the server's clock
};

}  // namespace kx
