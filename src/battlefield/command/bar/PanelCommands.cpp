/*
 * Shows the commands on offer as a row of buttons that can be dragged, and swaps them for a tip
 * while a command waits to be cancelled. Each button carries its command's id as its name, and a
 * tap takes that id through the queue's refusal check to the command manager. The same check
 * drives the overlays on the buttons. When the setting of a queue begins or ends, the manager is
 * asked to update the bar.
 */
#include "battlefield/command/bar/PanelCommands.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/command/bar/PanelExecuteQueue.hpp"
#include "config/combat.hpp"
#include "engine/ui/meaning.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {
namespace {

/// The key of the text that tells why a command can't be given now; null when it can.
const char* QueueRefusal(int32_t commandId) {
  const auto panel = PanelExecuteQueue::Instance();
  if (!panel || !panel->IsSettingQueue()) return nullptr;
  const auto& queueable = PanelExecuteQueue::REACHABLE_EXE_ORDERS;
  if (std::ranges::find(queueable, commandId) == queueable.end()) return "PanelExecuteQueue_NotAvailableOrder";
  const PickInfo* active = Selector::Instance()->ActiveSelection();
  // Only the last order in the queue matters: once it ends the queue, nothing can follow it. A
  // missing or empty queue refuses nothing.
  const auto* queue = active ? active->QueuedOrders() : nullptr;
  return queue && !queue->IsEmpty() && queue->Last().EndsQueue() ? "PanelExecuteQueue_CannotAddMore" : nullptr;
}

}  // namespace

COMPONENT(PanelCommands) {
  Bind<&Self::_btnPrototype, &Self::_dragPaneBtn, &Self::_panelBtns, &Self::_panelCancel, &Self::_grid, &Self::_lbl_tip,
       &Self::_lbl_detail, &Self::_objExecuteQueue, &Self::_queueBack, &Self::_roomAtLeft, &Self::OnCmd,
       &Self::OnCancel>(type);
}

void PanelCommands::Start() {
  const auto queue = _objExecuteQueue->Get<PanelExecuteQueue>();
  queue->OnOperationStateChange.Add(this, &Self::HandleOnChangeExeQueueState);
  queue->OnQueueShown.Add(this, &Self::ShowOverlays);
}

void PanelCommands::Frame() {
  // `FitWindow` stores the width that it used, so the work below is done only after a change of
  // the screen's width.
  if (World::Current().Service<Screen>().Width() == _screenWidth) return;
  FitWindow();
  _dragPaneBtn->ResetPosition();
}

void PanelCommands::Reset(const std::vector<const CommandType*>& cmds) {
  HideCancel();
  ShowQueue();
  // The order matters: `FitWindow` needs this count, and `ShowOverlays` needs the names and links
  // that `FillButton` sets.
  _count = static_cast<float>(cmds.size());
  FitWindow();
  FillRows(_grid, _btnPrototype, cmds, FillButton);
  ShowOverlays();
  _dragPaneBtn->ResetPosition();
}

void PanelCommands::FillButton(const Ref<Object>& button, const CommandType* row) {
  const Ref<ICommand>* command = CommandManager::Instance()->Commands().Find(row->id);
  if (!command) return Log::Error("can't find ICommand,id={}", row->id);
  // The id in digits. `OnCmd` and `ShowOverlays` parse it back with `std::stoi`, which throws for
  // a name that doesn't start with a number.
  button->name = std::to_string(row->id);
  button->Find("lbl_time")->SetActive(false);
  button->Find("icon")->Get<SpriteWidget>()->SetSprite(row->icon);
  button->Find("lbl_name")->Get<Label>()->SetText(Localization::TryParse(row->name.Stored()));
  (*command)->Cmd = button;
}

/// Where there are more than the screen has room for, half a button shows that the row goes on.
void PanelCommands::FitWindow() {
  _screenWidth = World::Current().Service<Screen>().Width();
  const float room = (_screenWidth - _roomAtLeft) / _grid->cellWidth;
  // With room for 4.8 cells, 4 buttons show whole, while 7 are cut to floor(4.3) + 0.5 = 4.5. With
  // room for 4.2 the 7 are cut to 3.5, so the window never outgrows the room.
  const float shown = _count <= room ? _count : std::floor(room - 0.5f) + 0.5f;
  const Vec2 size{shown * _grid->cellWidth, _grid->cellHeight};
  _dragPaneBtn->GetObject().Get<Widget>()->SetSize(size);
  _queueBack->SetSize(size + Vec2{8, 8});
}

/// Stays as it is for what is out of view.
void PanelCommands::ShowQueue() {
  const PickInfo* active = Selector::Instance()->ActiveSelection();
  const bool isObject = active && active->_id;
  const auto actor = isObject ? active->FindActor() : nullptr;
  if (GameLobbyManager::IsTeachBattle) {
    _objExecuteQueue->SetActive(false);
  } else if (actor || !isObject) {
    // Without an object there is no actor, and the queue shows. For an object in view it shows
    // unless that is a building.
    _objExecuteQueue->SetActive(!actor || !actor->IsBuilding());
  }
}

void PanelCommands::ShowOverlays() {
  for (const auto& [id, command] : CommandManager::Instance()->Commands()) {
    // The map may also hold commands that have no button, so the link is tested first.
    if (command->Cmd) command->Cmd->Find("eff")->SetActive(QueueRefusal(std::stoi(command->Cmd->name)) != nullptr);
  }
}

void PanelCommands::OnCmd(Ref<Object> btn) {
  const int32_t id = std::stoi(btn->name);
  // The overlay only marks a button, so the refusal is asked for again at the tap, and stops the
  // order before it reaches the manager.
  if (const char* refusal = QueueRefusal(id)) return UIManager::ShowErrorMessage(Localization::Get(refusal));
  ActOnce(*btn);
  CommandManager::Instance()->InvokeCmd(id);
}

void PanelCommands::ShowCancel(const std::string& info, const std::string& detail, Callback<> onCancel) {
  _lbl_tip->SetText(info);
  _lbl_detail->SetText(detail);
  _cancelMothed = std::move(onCancel);
  _panelCancel->SetActive(true);
  UtilityTools::SetUIWidgetVisible(_panelBtns, false);  // guides go on finding the buttons
}

void PanelCommands::HideCancel() {
  _panelCancel->SetActive(false);
  UtilityTools::SetUIWidgetVisible(_panelBtns, true);
}

void PanelCommands::HandleOnChangeExeQueueState(bool isSettingQueue) {
  _queueBack->GetObject().SetActive(isSettingQueue);
  CommandManager::Instance()->UpdateCommandsBar(true);
}

}  // namespace kx
