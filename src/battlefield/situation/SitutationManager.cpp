/*
 * Prepares the kept situation map when the scene starts and moves its record between memory and
 * one file. `BeginBattle` waits for the resources, copies the territory cuts and sees to it that
 * the file's record has the background picture. The record lives in one optional member: loading
 * fills it, saving empties it. Code that needs it after a save must therefore load it again.
 */
#include "battlefield/situation/SitutationManager.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/situation/battle_map.hpp"
#include "battlefield/situation/panelSituation.hpp"
#include "config/battlefield.hpp"
#include "engine/data/storage.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(SitutationManager) {}

void SitutationManager::ShowPanel() { OpenPopup<panelSituation>(); }

Task SitutationManager::BeginBattle() {
  co_await Until(&ResourceLoader::IsReady);
  const auto& battlefields = ResourceLoader::ConfigSets()._configBattles.battlefieldMap;
  if (!battlefields.Contains(GameLobbyManager::CurrentBattlefield()) || !TerrainDatabase::MapSet()) co_return;
  SubAreaCuts = TerrainDatabase::SubAreaDis().cuts;
  LoadSituationData();
  // A kept record that already has its background is left alone, so the bundle is read only for a
  // fresh or unfinished one.
  if (SituationData->colorArrayBG.IsEmpty()) {
    if (const Asset picture = ResourceLoader::LoadFromKernelBundle(SITUATION_BUNDLE, BattleMapName())) {
      const std::string_view png = picture.Bytes();
      SituationData->colorArrayBG = Bytes(png.begin(), png.end());
      SaveSituationData();
    }
  }
  SituationData.reset();
}

void SitutationManager::LoadSituationData() {
  const int32_t battleId = GameLobbyManager::CurrentBattlefield();
  // Set before the file is touched, so a missing file, a failed decoding and another battle's id
  // all leave this fresh record in place.
  SituationData = {.battleId = battleId};
  if (!GetFiles().Has(FILE_NAME)) return;
  try {
    const std::string file = GetFiles().Read(FILE_NAME);
    auto kept = Decode<client::SituationDatas>(AsBytes(file));
    if (kept.battleId == battleId) SituationData = std::move(kept);
  } catch (const std::exception& error) {
    Log::Info("The situation map is painted anew: {}", error.what());
  }
}

void SitutationManager::SaveSituationData() {
  // Encoded before the reset, which drops the record whether or not the write succeeds.
  const kxio::Octets record = SituationData ? Encode(*SituationData) : kxio::Octets();
  SituationData.reset();
  try {
    GetFiles().Write(FILE_NAME, AsText(record.Used()));
  } catch (const FileError& error) {
    Log::Info("The situation map is not kept: {}", error.what());
  }
}

}  // namespace kx
