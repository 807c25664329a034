// The commands of a city as a whole: its tax, its rank as the capital, its protection, and what its works have made.

#include "app/Utility.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/command/Command.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/overhead/PanelCollect.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/PanelCityProtect.hpp"
#include "city/affairs/buildings/PanelInternalAffarisBuild.hpp"
#include "city/bubbles/BubbleEventManager.hpp"
#include "config/combat.hpp"
#include "protocol/ls/army.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

/// A command that an event of the selected city allows. Its button shows the event's cool-down.
class BubbleCommand : public Command {
 protected:
  // The subclass passes the type of bubble event it belongs to; FindTimer looks that event up for
  // the selected city.
  explicit BubbleCommand(int32_t type) : _type(type) {}

  // Called only with a pick whose `_id` is set, so implementations may dereference it.
  virtual bool Suits(const PickInfo& city) const = 0;
  /// Null when the selection has none.
  const BubbleEventManager::BubbleEventTimer* FindTimer() const {
    // The order matters: one selection is required first, then its id, and only then is Suits
    // asked, which reads that id. With two cities selected the result is null, whatever events
    // they have.
    if (Selections().size() != 1 || !ActivePick()->_id || !Suits(*ActivePick())) return nullptr;
    return BubbleEventManager::Instance()->GetBubbleEventTimer(_type, *ActivePick()->_id);
  }

 private:
  // Any timer is enough, whatever its state. A cooling event thus keeps its command available,
  // which is what lets Frame show the countdown; Run has to check the state where it matters.
  bool CanRun() override { return FindTimer() != nullptr; }

  // Keeps the countdown on the button in step with the event. It looks the timer up anew instead
  // of keeping the pointer, since the selection or the event may have changed since the last call.
  void Frame() override {
    // Buttons are used again for other commands.
    if (!Cmd || Cmd->name != std::to_string(CommandManager::Instance()->GetCommandType(*this)->id)) return;
    const auto* bet = FindTimer();
    const bool isCooling = bet && bet->bubble.state == BubbleEvent::State_CD;
    const Ref<Object> time = Cmd->Find("lbl_time");
    // Switched before the early return, so that a button whose event is ready or gone doesn't keep
    // showing an old time.
    time->SetActive(isCooling);
    if (!isCooling) return;
    // In milliseconds. With 150'000 left of a `maxCD` of 600'000, the helper gets 150 seconds, its
    // text is preceded by "<", and the sprite is filled to 0.25. Below 60'000 the text stands
    // without the sign, and at exactly 0 it is "<1M".
    const int64_t cd = bet->bubble.cd;
    const std::string left = Utility::SecondsToTimeLeftMinuteString(static_cast<double>(cd / 1000));
    time->Get<Label>()->SetText(cd == 0 ? "<1M" : cd >= 60'000 ? "<" + left : left);
    // A `maxCD` of zero would make this a division by zero, so the sprite is left empty then.
    time->Find("spr_time")->Get<SpriteWidget>()->fillAmount =
        bet->maxCD == 0 ? 0 : static_cast<float>(cd) / static_cast<float>(bet->maxCD);
  }

  const int32_t _type;
};

// Collects the tax of the capital. Other cities never suit, even if they had such an event.
struct CmdCityTax : BubbleCommand {
  CmdCityTax() : BubbleCommand(BubbleEvent::Type_Tax) {}

  bool Suits(const PickInfo& city) const override { return PlayerManager::Instance()->IsCapital(*city._id); }
  void Run() override {
    const auto* tax = FindTimer();
    // The command can also be run while the event cools down, or the timer may be gone by now;
    // nothing is requested then, and the command just finishes.
    if (tax && tax->bubble.state == BubbleEvent::State_Trigger)
      BubbleEventManager::RequestBubbleEventOprate(tax->bubble);
    Finish();
  }
};

// Makes another city the capital. It suits just those cities that CmdCityTax refuses, as long as
// they don't lie in ruins.
struct CmdMoveCapital : BubbleCommand {
  CmdMoveCapital() : BubbleCommand(BubbleEvent::Type_MoveCapital) {}

  bool Suits(const PickInfo& city) const override {
    // Buildings that are no city are ruled out before the capital is compared.
    return Actor::IsCity(city._armyType) && !PlayerManager::Instance()->IsCapital(*city._id) &&
           IsFreeOf({MapObjState::RUIN});
  }
  void Run() override {
    const MapObjId& id = *ActivePick()->_id;
    // The attributes may be missing; the question is then asked with an empty name.
    const CityAttr* city = PlayerManager::Instance()->GetCityAttr(id);
    // The command finishes right after asking, without waiting for the answer. The callback
    // therefore looks up the building tab when it is called, and does nothing if none is open by
    // then.
    BubbleEventManager::Instance()->AskToMoveCapital(id, city ? NameToShow(city->name) : "",
                                                     {this, [] {
                                                        if (const auto tab = PanelInternalAffarisBuild::Instance())
                                                          tab->ClearLeft(true);
                                                      }});
    Finish();
  }
};

// Opens the protection panel of a city. What can't be protected is partly refused in CanRun, and
// partly passed over in Run.
class CmdCityProtect : public Command {
  bool CanRun() override {
    // Gang buildings are refused only when selected alone; for a larger selection just the states
    // below decide.
    if (Selections().size() == 1 && ActivePick()->_id && ActivePick()->_id->isGang()) return false;
    return IsFreeOf({MapObjState::RUIN, MapObjState::Pacifying, MapObjState::Destroying});
  }
  void Run() override {
    // The panel is for centre buildings. For anything else the command ends without opening one.
    if (Actor::IsCenterBuildingTp(ActivePick()->_armyType)) OpenPopup<PanelCityProtect>()->Init(*ActivePick()->_id);
    Finish();
  }
};

/// It runs until the server has answered.
class CmdCollect : public Command {
  using CollectionResourceRes = ls::protocol::army::CollectionResourceRes;

  bool CanRun() override {
    // Without an actor there are no states to look at, so the command is allowed and the server
    // decides.
    return !ActiveActor() ||
           IsFreeOf({MapObjState::RUIN, MapObjState::Buiding, MapObjState::Leveluping, MapObjState::Destroying,
                     MapObjState::RebuildingToCity, MapObjState::RebuildingToDistrict});
  }
  void Run() override {
    // Added before the request goes out, so that the reply finds its listener. Stop removes it
    // again, and must name the same handler.
    SocketWorker::AddProtListener<CollectionResourceRes>(this, &CmdCollect::OnCollectionResourceRes);
    // A refusal has no such reply, and the bar would stay as it is for ever.
    Request<ls::protocol::army::CollectionResourceReq, CollectionResourceRes>(this, {*ActivePick()->_id},
                                                                              {.isMasked = false})
        .Else([this](int32_t) {
          // The refusal may come when the player has already gone on to another command, which
          // must not be finished in place of this one.
          if (IsCurrent()) Finish();
        });
  }
  void Stop() override {
    SocketWorker::RemoveProtListener<CollectionResourceRes>(this, &CmdCollect::OnCollectionResourceRes);
  }

  // Reports in order: works in ruins by name, then a reason if nothing at all was collected, then
  // a panel above each of the works that gave something. Finishing comes last, on every path.
  void OnCollectionResourceRes(const CollectionResourceRes::Data& reply) {
    TellOfRuins(reply);
    const auto isEmpty = [](const auto& collected) { return collected.num == 0; };
    // True for an empty list as well, which WhyNothing handles first. Amounts of 0 and 0 ask for a
    // reason; 0 and 120 don't, and only the second gets a panel.
    const char* reason = std::ranges::all_of(reply.listResult, isEmpty) ? WhyNothing(reply) : nullptr;
    if (reason) UIManager::ShowErrorMessage(Localization::Get(reason));
    for (const auto& collected : reply.listResult) {
      const Ref<Actor> works = ActorManager::Instance()->TryGetActor(collected.targetId);
      // Works without an actor on the map have no position for a panel, so their amount isn't
      // shown.
      if (!works || collected.num == 0) continue;
      UIManager::AddSceneUI("Panels", "panelCollect")
          ->Get<PanelCollect>()
          ->SetData(collected.num, works->TransformPos());
    }
    Finish();
  }

  /// Not of those that are being rebuilt.
  static bool LiesInRuins(const MapObjId& id) {
    const Ref<Actor> works = ActorManager::Instance()->TryGetActor(id);
    return works && works->HasState(MapObjState::RUIN) && !works->HasState(MapObjState::Pacifying);
  }

  static void TellOfRuins(const CollectionResourceRes::Data& reply) {
    std::vector<std::string> names;
    for (const auto& collected : reply.listResult) {
      // LiesInRuins is true only when the actor was found, so the second lookup can be
      // dereferenced.
      if (LiesInRuins(collected.targetId))
        names.push_back(ActorManager::Instance()->TryGetActor(collected.targetId)->InstName());
    }
    if (!names.empty())
      UIManager::ShowErrorMessage(Format(Localization::Get("COLLECT_RUINS"), Localization::List(names)));
  }

  /// The key of a text; null where the ruins are reason enough. A reply lists all works, also those that give nothing.
  static const char* WhyNothing(const CollectionResourceRes::Data& reply) {
    if (reply.listResult.IsEmpty()) return "COLLECT_NO_WORKS";
    // A copy, because the caller still goes through the reply's own list for the panels.
    auto atWork = reply.listResult.Copy();
    atWork.RemoveIf([](const auto& collected) { return LiesInRuins(collected.targetId); });
    // All of them lie in ruins, and TellOfRuins has already said so; a second message would add
    // nothing.
    if (atWork.IsEmpty()) return nullptr;
    // An unknown city or a resource without a stock counts as not full. Stocks of 500/500 and
    // 300/500 give COLLECT_NOTHING, since the text about full stocks needs every one of the
    // remaining works to be full.
    const auto isFull = [](const auto& collected) {
      const CityInfo* city = PlayerManager::Instance()->GetOwnerCityInfo(collected.targetId);
      const auto* stock = city ? city->resMap.Find(collected.resId) : nullptr;
      return stock && stock->num >= stock->max;
    };
    return std::ranges::all_of(atWork, isFull) ? "COLLECT_STOCK_FULL" : "COLLECT_NOTHING";
  }
};

/// Gold mines work by themselves.
class CmdGoldmine : public Command {
  void Run() override { Finish(); }
};

COMMAND(CmdCityTax);
COMMAND(CmdMoveCapital);
COMMAND(CmdCityProtect);
COMMAND(CmdCollect);
// The name given here has a capital M, unlike the class, so it can't be taken from the class name.
COMMAND_AS(CmdGoldmine, "CmdGoldMine");

}  // namespace
}  // namespace kx
