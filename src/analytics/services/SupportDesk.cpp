/*
 * Answers requests for help with web pages: the FAQ, section and question calls each become a
 * fragment that is appended to one base address from the game settings. These pages can't take a
 * message, so a request for a conversation shows a message box instead. Both ways report a session
 * to HelpManager, first its begin and later its end.
 */
#include "analytics/services/SupportDesk.hpp"

#include "analytics/HelpManager.hpp"
#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "engine/device/device.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

class HelpPages : public SupportDesk {
 public:
  void ShowFAQs(const Json&) override { Show(""); }
  // Id 12 becomes the fragment "#section-12", which Show puts behind the base address.
  void ShowSection(int32_t id, const Json&) override { Show(Format("#section-{0}", id)); }
  void ShowQuestion(int32_t id, const Json&) override { Show(Format("#question-{0}", id)); }

  void ShowConversation(const Json& player) override {
    HelpManager::SupportSessionBegan("support: contact");
    const std::string log = FindJson<std::string>(player, LOG).value_or("");
    MessageBoxText box{
        .title = Localization::Get("HELP_TITLE"), .text = Localization::Get("HELP_NO_CONTACT"), .showClose = true};
    if (!log.empty()) {
      box.text = Format(Localization::Get("HELP_LOG_SENT"), log);
      box.buttons = {Localization::Get("HELP_COPY_ADDRESS"), Localization::Get("OK")};
    }
    UIManager::ShowMessageBox(box, {nullptr, [log](int button) {
                                      // Index 0 is the copy button only if there was a log, so the
                                      // handler checks that again. The closure holds its own copy
                                      // of the log because it runs after this method has returned.
                                      if (button == 0 && !log.empty()) Utility::CopyToClipborad(log);
                                      HelpManager::SupportSessionEnded("support: contact is over");
                                    }});
  }

 private:
  /// Nobody tells when the browser is closed, so the visit ends at once.
  static void Show(const std::string& place) {
    HelpManager::SupportSessionBegan("support: help pages" + place);
    if (const auto url = GameUtils::TryGetValueInGameJson<std::string>("supportUrl")) {
      World::Current().Service<Device>().OpenUrl(*url + place);
    } else {
      UIManager::ShowMessageBox({.title = Localization::Get("HELP_TITLE"), .text = Localization::Get("HELP_NO_FAQ")});
    }
    HelpManager::SupportSessionEnded("support: help pages are over");
  }
};

}  // namespace

PlatformSupport::PlatformSupport(World&) : desk(std::make_unique<HelpPages>()) {}

}  // namespace kx
