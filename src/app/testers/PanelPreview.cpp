/*
 * Sets up just enough of the program to open one panel without a server. LoadTexts and LoadTables
 * feed the usual localization and configuration from the built-in assets, so panels read them in
 * the ordinary way. Show then creates the backdrop, the UI and a hub with the session's components
 * before it opens the popup. Texts and tables should be loaded before Show, since a panel may read
 * them as it wakes.
 */
#include "app/testers/PanelPreview.hpp"

#include <fstream>

#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/text.hpp"
#include "base/translations.hpp"
#include "config/content.hpp"
#include "engine/template/templates.hpp"
#include "resources/BuiltIn.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

/// There is no server that would answer, so nobody waits for one.
struct NoServer : Component {
  void Late() override { Requests::ForgetBattle(); }
};

}  // namespace

void PanelPreview::LoadTexts(const std::string& language) {
  std::string lines;
  for (const auto& file : std::filesystem::directory_iterator(BuiltIn::Assets() / "texts")) {
    if (file.path().extension() != ".txt") continue;
    std::ifstream stream(file.path());
    const std::string text{std::istreambuf_iterator<char>(stream), {}};
    // A fault in a text file is logged with its file and line, and the reading goes on.
    const auto tell = [&](int line, const std::string& fault) {
      Log::Warning("{}:{}: {}", file.path().string(), line, fault);
    };
    for (const Translation& translation : ReadTranslations(text, tell)) {
      // Each entry must stay on one line of the file, so a line break in a text is written as a
      // backslash and an n.
      lines += translation.key + "," + Replace(translation.In(language), "\n", "\\n") + "\n";
    }
  }
  // An unknown language name falls back to English. This comes before the file names, which are
  // made from the current language.
  Localization::SetCurLanguage(LanguageNamed(language).value_or(Language::en));
  const std::string ending = "_" + std::string(NameOf(Localization::CurLanguage())) + ".csv";
  Localization::SaveFiles("assets", {{"txt_client" + ending, lines}, {"txt_data" + ending, ""}});
  Localization::instance()->Run(Localization::Load("assets"));
}

void PanelPreview::LoadTables() {
  // The static is filled on the first call, and later calls hand out the same tables.
  static const auto tables = [] {
    const auto read = std::make_shared<ConfigSets>();
    ReadTables(BuiltIn::Assets() / "tables", *read);
    return read;
  }();
  ResourceLoader::SetConfigSets(tables);
}

Ref<Object> PanelPreview::Show(const std::string& panel) {
  auto& templates = World::Current().Service<Templates>();
  // Set before the panel is looked up and built, and left on afterwards.
  templates.withSamples = true;
  if (!templates.Find(panel)) {
    Log::Error("There is no panel \"{}\"", panel);
    return {};
  }
  const auto backdrop =
      Object::Copy(templates.Read(R"(<Sprite sprite="backdrop" width="100%" height="100%"/>)", "Backdrop"));
  // Puts the backdrop behind panels of depth 0 and above.
  backdrop->Get<Panel>()->depth = -1;
  const auto ui = UIManager::Create();
  const auto hub = Object::Create("Hub");
  hub->Add<SocketWorker>();
  hub->Add<NoServer>();
  GameLobbyManager::IsTeachBattle = true;
  return UIManager::AddPopupPanel(ui->_anchorCenter, "Panels", panel, false);
}

}  // namespace kx
