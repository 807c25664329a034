#pragma once

#include "alliance/membership.hpp"
#include "app/Callback.hpp"
#include "engine/ui.hpp"

namespace kx {

class GangFacts;
class UIGangFlag;

/// An alliance at a glance: flag, level, key facts, honours and, for its members, the notice. The piece `GangSummary`
/// has all of it.
class panelLobbyGangDetail_myGroup : public Component {
  COMPONENT_CLASS(panelLobbyGangDetail_myGroup);

 public:
  /// The buttons for these are there when the window has set them before `SetData`.
  Callback<> OnClickWriteNotice, OnClickmodificationGangInfo;

  void SetData(const GangRecord& data);
  void SetNoticeData(const std::string& sNotice);

 private:
  void ShowHonours(const GangRecord& data);
  void ShowFacts(const GangRecord& data);
  void WriteNotice() { OnClickWriteNotice(); }
  void modificationGangInfo() { OnClickmodificationGangInfo(); }

  Ref<UIGangFlag> _flag;
  Ref<GangFacts> _facts;
  Ref<Object> _static_1, _static_2, _static_3, _noHonours, _noticeObj, _editNotice, _editBadge;
  Ref<Label> _goldlabel, _silverlabel, _copperlabel, _lbGangName, _lbGangId, _gangPoints, _GangLevel, _lbExp;
  Ref<Label> _lbChampionNum, _lbTopNum, _lbJoinNum, _lbBestRanking, _lbTotalJoinNum, _lbBackRanking;
  Ref<Label> _lbGangNoticeWordNum, _lbGangNoticeContext;
  Ref<Slider> _gangSilder;
};

}  // namespace kx
