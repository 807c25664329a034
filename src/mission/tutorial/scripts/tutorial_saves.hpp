#pragma once

#include <optional>
#include <string>

#include "app/Preference.hpp"
#include "mission/tutorial/scripts/tutorial_seeds.hpp"
#include "net/shared_record.hpp"

/// The tutorial's progress on the disk: a file for each handler that has a record, named after its message's number,
/// and "Data.dat" for the scripts. They are written together, whenever a mission is submitted.
namespace kx::tutorial {

/// The place of the current mission in the chain.
inline const Preference<int32_t> MissionIndex{"Mission_Index"};

std::string GetPathByPid(int32_t pid);
std::optional<Octets> ReadSave(int32_t pid);
/// Does nothing without a record, so an earlier save stays.
void WriteSave(int32_t pid, const SharedRecord& record);
/// Ids whose owner is only given by its kind are replaced by the real ones.
std::optional<ScriptTable> ReadScriptSave();
void WriteScriptSave(const ScriptTable& table);

/// To be called before anything is read. Removes the saves when they are another user's, and also when one is damaged
/// or missing, since they are only valid together.
void PrepareSavesFor(const std::string& userId);
void ResetAllData();

}  // namespace kx::tutorial
