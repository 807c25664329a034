/*
 * Shows the alliance's level, experience and materials, and lets the player give materials to
 * raise it. RefreshPanel fetches a reply into _data, and Frame then moves _shown towards it, so a
 * gain runs up the bar, through several levels if need be, instead of jumping. A contribution
 * sends the amount chosen in _amountBox and refreshes afterwards. Before the first reply there is
 * neither animation nor contribution.
 */
#include "alliance/growth/PanelGangUpgradeInfo.hpp"

#include "alliance/PanelLobbyManageGang.hpp"
#include "alliance/widgets/PanelGangFlag.hpp"
#include "alliance/widgets/PanelGangMessageBox.hpp"
#include "analytics/Monitor.hpp"
#include "base/format.hpp"
#include "base/text.hpp"
#include "config/alliance.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {

using namespace lobby::protocol::gang;

namespace {

const auto& GangLevels() { return ResourceLoader::ConfigSets().GetConfig<path::TLobbyGangLevel>().levelMap; }
// Takes the number of rows as the highest level, which holds only while the table runs from 1
// without gaps: ten rows mean level 10.
int32_t TopGangLevel() { return static_cast<int32_t>(GangLevels().Size()); }

// A level without a row needs 0, which ShowProgress draws as a full bar.
int32_t ExpOfGangLevel(int32_t level) {
  const auto* row = GangLevels().Find(level);
  return row ? row->exp : 0;
}

std::string DescribeGangLevel(int32_t level) {
  const auto* row = GangLevels().Find(level);
  if (!row) return {};
  // The stored text may be a localization key; if no entry exists for it, the column's own text is
  // shown.
  return Localization::Has(row->curResult.Stored()) ? Localization::Get(row->curResult.Stored()) : row->curResult.Get();
}

}  // namespace

COMPONENT(PanelGangUpgradeInfo) {
  Bind<&Self::_spr_head, &Self::_lbl_gangName, &Self::_lbl_curLevelDescrition, &Self::_lbl_gangGoodsNum,
       &Self::_lbl_level, &Self::_lbl_nextLevelDescrition, &Self::_lbl_exp, &Self::_pgb_exp, &Self::_give,
       &Self::Contribute, &Self::Close>(type);
}

/// Missions open the window without calling `Init`.
void PanelGangUpgradeInfo::Wake() {
  const auto& role = GameLobbyManager::EnterBattleData;
  Init(role.gangName, role.badgeId.Stored());
}

void PanelGangUpgradeInfo::Init(const Text& gangName, const std::string& gangBadgeName) {
  _lbl_gangName->SetText(gangName.Verbatim());
  _spr_head->SetTexture(PanelGangFlag::BadgePicture(gangBadgeName));
}

void PanelGangUpgradeInfo::RefreshPanel() {
  Request<GangLevelUpInfoReq, GangLevelUpInfoRes>(this, {.gangId = GameLobbyManager::RoleData.gangId},
                                                  {.isRepeated = true})
      .Then(&Self::OnGangLevelUpInfoRes)
      .Else(FollowGangRefusal);
}

void PanelGangUpgradeInfo::OnGangLevelUpInfoRes(const Level& reply) {
  // The exchange hands back the former optional, which is empty only before the first reply.
  const bool isFirst = !std::exchange(_data, reply);
  _lbl_curLevelDescrition->SetText(DescribeGangLevel(reply.level));
  _lbl_nextLevelDescrition->SetText(reply.level < TopGangLevel() ? DescribeGangLevel(reply.level + 1) : "Max");
  _lbl_gangGoodsNum->SetText(std::to_string(reply.materials));
  _give->SetEnabled(reply.materials > 0);
  // Progress ahead of the display is left to Frame. The first reply, and one that is level with or
  // behind the display, is shown at once: 3.5 to 4.2 is animated, 4.2 to 3.5 is not.
  if (!isFirst && _shown < ProgressOfReply()) return;
  _shown = ProgressOfReply();
  ShowProgress(reply.level, reply.exp);
}

float PanelGangUpgradeInfo::ProgressOfReply() const {
  // Level 3 with 50 of 200 experience gives 3.25. At the top level the fill is 0, so leftover
  // experience can't keep the animation going.
  const float fill = _data->level < TopGangLevel() ? ShareOf(_data->exp, ExpOfGangLevel(_data->level)) : 0;
  return static_cast<float>(_data->level) + fill;
}

void PanelGangUpgradeInfo::Frame() {
  // One whole unit of _shown is one level, so each takes the same time however much experience it
  // needs.
  constexpr float SECONDS_PER_LEVEL = 2;
  if (!_data || _shown >= ProgressOfReply()) return;
  _shown += World::Current().FrameTime() / SECONDS_PER_LEVEL;
  if (_shown >= ProgressOfReply()) {
    // Cuts off the overshoot of the last step and shows the exact experience, which the conversion
    // from float could miss.
    _shown = ProgressOfReply();
    return ShowProgress(_data->level, _data->exp);
  }
  // The whole part is the level and the rest its fill: 3.25 with 200 needed gives level 3 and 50
  // experience.
  const auto level = static_cast<int32_t>(_shown);
  ShowProgress(level,
               static_cast<int32_t>((_shown - static_cast<float>(level)) * static_cast<float>(ExpOfGangLevel(level))));
}

void PanelGangUpgradeInfo::ShowProgress(int32_t level, int32_t exp) {
  const bool isTop = level >= TopGangLevel();
  const int32_t needed = ExpOfGangLevel(level);
  _lbl_level->SetText(isTop ? Format("lv.{0}(Max)", TopGangLevel())
                            : Format("lv.{0}[82CC7D]->lv.{1}[-]", level, level + 1));
  _lbl_exp->SetText(Format("{0}/{1}", exp, isTop ? std::string("∞") : std::to_string(needed)));
  // The full cases are settled first, which also keeps a needed amount of 0 from reaching ShareOf.
  _pgb_exp->SetValue(isTop || needed <= exp ? 1 : ShareOf(exp, needed));
}

void PanelGangUpgradeInfo::Contribute() {
  // The box is kept so that OnContribute can close it once the server has answered.
  if (_data) _amountBox = PanelGangMessageBox::AskForMaterials(_data->materials, {this, &Self::OnContribute});
}

void PanelGangUpgradeInfo::OnContribute(int32_t number) {
  Request<LobbyGangLevelUpReq, LobbyGangLevelUpRes>(this,
                                                    {.gangId = GameLobbyManager::RoleData.gangId, .materials = number})
      .Then([this, number](const LobbyGangLevelUpRes::Data&) {
        Monitor::DonateToGang(number);
        // The player may have closed the box while the request was under way.
        if (_amountBox) _amountBox->OnClose();
        RefreshPanel();
        GameLobbyManager::RequestSynRoleInfo();
        Tell<LobbySelfGangInfoReq>({});  // for the window behind, which the back key uncovers without `Close`
      })
      .Else([this](int32_t code) {
        FollowGangRefusal(code);
        if (code == NO_ANSWER && _amountBox) _amountBox->OnClose();  // it offers what may have been given
        RefreshPanel();
      });
}

void PanelGangUpgradeInfo::Close() {
  ClosePopup(this);
  PanelLobbyManageGang::Restore();
}

}  // namespace kx
