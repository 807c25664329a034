/*
 * Shows the journal in two catalogs, the role's and the alliance's, where entries can be opened,
 * traced on the map, ticked and deleted. Wake only binds; a list appears once OnToggleCatalog or a
 * tab leads to SelectType. That shows what LogManager holds and, for an alliance's type, asks the
 * server for the list that replaces it. New lists go through UpdataList, which drops all ticks,
 * and changes of the ticks end in RefreshSelection, which redraws the rows.
 */
#include "battlefield/logs/PanelLog.hpp"

#include "base/text.hpp"
#include "base/utf.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/logs/PanelLogDetail.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {
namespace {

namespace login = ls::protocol::login;

// In the order of the tabs.
constexpr int32_t ROLE_LOG_TYPES[] = {LogType::RoleAttack, LogType::RoleTransport, LogType::RoleTrade,
                                      LogType::RoleSystem};
// The tab's number is the index, so this must keep step with the strip. GangMember and
// GangRelationship have no tab here.
constexpr int32_t GANG_LOG_TYPES[] = {LogType::GangResource, LogType::GangTransport, LogType::GangBuild,
                                      LogType::GangArmy,     LogType::GangAttack,    LogType::GangSystem};

/// Its first two values. None where they are no place on a map.
std::optional<Vec3> PlaceOfLog(const LogEntry& log) {
  if (log.paramMap.Size() < 2) return {};
  const auto x = TryParse<float>(log.paramMap[0].value.Stored()), y = TryParse<float>(log.paramMap[1].value.Stored());
  // isnormal turns down zero as well as infinity and NaN, so an entry with a coordinate of 0
  // counts as having no place.
  const auto counts = [](std::optional<float> number) { return number && std::isnormal(*number); };
  return counts(x) && counts(y) ? std::optional(Vec3{*x, 0, *y}) : std::nullopt;
}

/// As much as fits beside the button that leads to the place. Chinese letters take twice the room of others.
std::string Shorten(const std::string& title, const Label& label) {
  // A label 300 wide with a font size of 20 fits 15 Chinese letters or 30 others.
  const auto fitting = static_cast<size_t>(label.Width() / label.FontSize());
  const size_t most = Localization::CurLanguage() == Language::cn ? fitting : 2 * fitting;
  // A title that is one unit too long stays whole, as the dots would save nothing: with room for
  // 30, 31 units are kept and 32 are cut to 30 plus dots.
  return LengthInUnits(title) > most + 1 ? CutUnits(title, 0, most) + "..." : title;
}

int64_t OwnGangId() { return PlayerManager::Instance()->MainPlayer()._ganId; }

}  // namespace

COMPONENT(PanelLog) {
  Bind<&Self::_roleTabs, &Self::_gangTabs, &Self::_scrollView, &Self::_selectAll, &Self::_delete, &Self::_none,
       &Self::OnDetailClick, &Self::OnTraceBattleClick, &Self::OnBtCheckBoxClick, &Self::OnBtSelectAllClick,
       &Self::OnBtDeleteSelectClick>(type);
}

void PanelLog::Wake() {
  _logData.Bind(_scrollView, [this](const Ref<Object>& row, const LogEntry& log) { SetItemVariableData(row, log); });
  _roleTabs->onSelect.Add(this, &Self::OnToggleRoleLog);
  _gangTabs->onSelect.Add(this, &Self::OnToggleGangLog);
}

void PanelLog::OnToggleCatalog(Catalog catalog) {
  const bool isOfRole = catalog == Catalog::Role;
  _roleTabs->GetObject().SetActive(isOfRole);
  _gangTabs->GetObject().SetActive(!isOfRole);
  // Opening the role's catalog counts as having looked: GetUnReadNum gives -1 from here until
  // something new comes.
  if (isOfRole) LogManager::Instance()->HasRoleNew(false);
  SelectType(isOfRole ? _lastSelectRoleType : _lastSelectGangType);
}

// A strip also tells of the tab that it starts with, which is shown already.
void PanelLog::OnToggleRoleLog(int tab) {
  // The assignment within the call remembers the type, so that OnToggleCatalog returns to it
  // later.
  if (ROLE_LOG_TYPES[tab] != _lastSelectRoleType) SelectType(_lastSelectRoleType = ROLE_LOG_TYPES[tab]);
}

void PanelLog::OnToggleGangLog(int tab) {
  if (GANG_LOG_TYPES[tab] != _lastSelectGangType) SelectType(_lastSelectGangType = GANG_LOG_TYPES[tab]);
}

void PanelLog::SelectType(int32_t type) {
  _selectType = type;
  UpdataList(LogManager::Instance()->GetLogList(type, true));
  _scrollView->ResetPosition();
  if (!LogType::IsGangLog(type)) return;
  // UpdataList has just judged the local list, which says nothing final about the alliance's; the
  // sign for an empty list waits for the reply.
  _none->SetActive(false);
  RequestGangLogs();
}

void PanelLog::RequestGangLogs() {
  Request<login::GangLogListReq, login::GangLogListRes>(this, {.gangId = OwnGangId(), .type = _selectType},
                                                        {.isRepeated = true})
      .Then([this, asked = _selectType](const login::GangLogListRes::Data& reply) {
        // The player may have changed the tab in the meantime, and a late reply must not replace
        // the list of another type.
        if (asked == _selectType) UpdataList(reply.logs);
      });
}

void PanelLog::UpdataList(const List<LogEntry>& logs) {
  LogManager::updateBtLog(false);
  // Ticks of the old list must go before the rows are filled, since each row looks up its box in
  // _selected.
  _selected.clear();
  _logData.Update(logs);
  _none->SetActive(logs.IsEmpty());
  RefreshSelection();
}

void PanelLog::SetItemVariableData(const Ref<Object>& row, const LogEntry& log) const {
  // The read state matters only for the role's entries; an alliance's entry never looks new.
  const bool isOfGang = LogType::IsGangLog(_selectType), isNew = !isOfGang && !log.isRead;
  const bool isAttack = _selectType == LogType::RoleAttack || _selectType == LogType::GangAttack;
  const auto title = row->FindDeep("lbEvent")->Get<Label>();
  const auto flag = row->FindDeep("lbFlag")->Get<SpriteWidget>();
  row->FindDeep("lbTime")->Get<Label>()->SetText(log.time);
  title->SetStyle(isNew ? "strong" : "text");
  flag->SetSprite(isOfGang ? "alliance" : isNew ? "mail" : "mail-open");
  flag->SetColor(Style::GetColor(isNew ? "brass-light" : "slate-pale"));
  row->FindDeep("SelectBox")->Get<Toggle>()->Set(_selected.contains(log.id));

  const bool isTraced = isAttack && PlaceOfLog(log);
  const std::string text = Replace(log.title.Get(), "\r", "");
  row->FindDeep("Trace")->SetActive(isTraced);
  // The order matters: the Trace button is switched first, then the row is arranged, and only then
  // does Shorten measure the label. Measured earlier, the width could still be that of a row with
  // the other state of the button.
  row->Get<Widget>()->Arrange();
  title->SetText(isTraced ? Shorten(text, *title) : text);
}

void PanelLog::OnDetailClick(Ref<Object> row) {
  LogEntry& log = _logData.Of(row);
  PanelLogDetail::Open()->UpdateLogDeitail(log);
  // This marks the entry on display for the redraw below. The manager needs its own mark, because
  // GetLogList builds a new list from its entries each time.
  log.isRead = true;
  LogManager::Instance()->MarkRead(log.id, _selectType);
  Tell<login::ReadRoleLog>({.roleId = PlayerManager::Instance()->MainPlayer()._id, .id = log.id});
  _logData.Refresh();
}

void PanelLog::OnTraceBattleClick(Ref<Object> button) {
  // value() relies on SetItemVariableData, which shows the button only where PlaceOfLog finds a
  // place.
  TerrainCamera::Instance()->LookAtLogicPos(PlaceOfLog(_logData.Of(button)).value());
  ClosePopup(this);
}

void PanelLog::OnBtCheckBoxClick(Ref<Object> box) {
  const int32_t id = _logData.Of(box).id;
  // insert reports false when the id was there already, and then the click takes the tick away.
  if (!_selected.insert(id).second) _selected.erase(id);
  RefreshSelection();
}

void PanelLog::OnBtSelectAllClick() {
  _selected.clear();
  // The box has its new state by now: switched on it ticks all entries of the list, switched off
  // it leaves none.
  if (_selectAll->IsOn()) {
    for (const LogEntry& log : _logData.Items()) _selected.insert(log.id);
  }
  RefreshSelection();
}

void PanelLog::RefreshSelection() {
  const auto isSelected = [this](const LogEntry& log) { return _selected.contains(log.id); };
  // all_of is true for an empty list, so without the first test the box would be ticked when there
  // is nothing to select.
  _selectAll->Set(!_selected.empty() && std::ranges::all_of(_logData.Items(), isSelected));
  _delete->SetEnabled(!_selected.empty());
  _logData.Refresh();
}

void PanelLog::OnBtDeleteSelectClick() {
  List<int32_t> ids;
  for (const LogEntry& log : _logData.Items()) {
    if (_selected.contains(log.id)) ids.Add(log.id);
  }
  if (LogType::IsGangLog(_selectType)) {
    Request<login::DelGangRoleLogReq, login::DelGangRoleLogRes>(this, {.gangId = OwnGangId(), .ids = ids})
        .Then([this](const login::DelGangRoleLogRes::Data& reply) {
          // The alliance's list came from the server and not from LogManager, so the rest is
          // worked out from a copy of what is shown, less the ids that the reply confirms.
          List<LogEntry> rest = _logData.Items().Copy();
          rest.RemoveIf([&](const LogEntry& log) { return reply.ids.Contains(log.id); });
          UpdataList(rest);
        });
    return;
  }
  Request<login::DelRoleLogReq, login::DelRoleLogRes>(this, {.ids = ids})
      .Then([this, type = _selectType](const login::DelRoleLogRes::Data& reply) {
        // The type is the one at the time of the request, so the right lists lose their entries
        // even if another tab is open by now; the display changes only if that type is still
        // selected.
        LogManager::Instance()->DeleteLogList(reply.ids, type);
        if (type == _selectType) UpdataList(LogManager::Instance()->GetLogList(type, true));
      });
}

}  // namespace kx
