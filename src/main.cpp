#include <cstdio>

#include "app/Options.hpp"
#include "app/PanelPreview.hpp"
#include "app/SocketWorker.hpp"
#include "app/kx.hpp"
#include "engine/data/storage.hpp"
#include "engine/draw/style.hpp"
#include "engine/program/milestones.hpp"
#include "engine/program/program.hpp"

namespace kx {
namespace {

enum ExitCode { Success = 0, Failure = 1, WrongUsage = 2 };

/// A few frames, so that what moves in stands still.
void Settle(Program& program) {
  for (int i = 0; i < 30; ++i) program.Frame(1.0f / 30);
}

ExitCode Play(const Options& options) {
  Program program({.title = "Iron Meridian", .width = options.width, .height = options.height, .headless = options.headless});
  World& world = program.GetWorld();
  Style::Load("assets");
  SocketWorker::IsTracing = options.trace;

  ExitCode code = Success;
  if (!options.panel.empty()) {
    PanelPreview::LoadTexts(options.language);
    PanelPreview::LoadTables();
    if (!PanelPreview::Show(options.panel)) return Failure;
    if (options.headless) {
      Settle(program);
    } else {
      program.Run();
    }
  } else {
    world.Service<Storage>().Open(options.data);
    const Milestones& milestones = world.Service<Milestones>();
    program.Run([&] {
      if (options.until.empty()) return false;
      if (milestones.HasReached(options.until)) return true;
      if (world.GameTime() < options.timeout) return false;
      Log::Error("the client did not reach \"{}\" in {} s; it got to {}", options.until, options.timeout, milestones.last);
      code = Failure;
      return true;
    });
    if (options.headless) Settle(program);
  }
  if (!options.screenshot.empty()) program.GetWindow().SaveScreenshot(options.screenshot);
  return code;
}

}  // namespace
}  // namespace kx

int main(int count, char** arguments) {
  try {
    const kx::Options options = kx::Options::Parse({arguments + 1, arguments + count});
    if (!options.help) return kx::Play(options);
    std::fputs(kx::Options::Help, stdout);
    return kx::Success;
  } catch (const kx::UsageError& error) {
    std::fprintf(stderr, "play: %s\nplay --help tells the options.\n", error.what());
    return kx::WrongUsage;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "play: %s\n", error.what());
    return kx::Failure;
  }
}
