/*
 * Instantiates the reflection of the combat tables and finds a unit kind's sound for a command,
 * reaching the row's numbered fields through two arrays of member pointers.
 */
#include "config/combat.hpp"

#include "net/reflection.hpp"

template struct kxio::Describe<kx::resouce::tech::WeaponInfo, kx::path::TCombatArmyType, kx::path::TComponentEnhance,
                               kx::path::TCombatArmyGroup, kx::path::TCommandType, kx::path::TCombatDefenceType,
                               kx::path::TAudioEffectCmdWrap, kx::path::TCombatWeaponSkin, kx::path::TCombatWeaponInfo,
                               kx::path::TBuff, kx::path::TCombatResultCode, kx::path::TRecommendTroops>;

namespace kx::path {

std::optional<std::string> SoundOf(const AudioEffectCmd& sounds, int32_t command) {
  using A = AudioEffectCmd;
  // The place gives the id: entry 0 is command 1, so a field out of order would give another
  // command's sound.
  static constexpr Text A::*const FROM_1[] = {
      &A::cmd1,  &A::cmd2,  &A::cmd3,  &A::cmd4,  &A::cmd5,  &A::cmd6,  &A::cmd7,  &A::cmd8,  &A::cmd9,
      &A::cmd10, &A::cmd11, &A::cmd12, &A::cmd13, &A::cmd14, &A::cmd15, &A::cmd16, &A::cmd17, &A::cmd18,
      &A::cmd19, &A::cmd20, &A::cmd21, &A::cmd22, &A::cmd23, &A::cmd24, &A::cmd25, &A::cmd26, &A::cmd27,
      &A::cmd28, &A::cmd29, &A::cmd30, &A::cmd31, &A::cmd32, &A::cmd33};
  // A second array because the row has no fields for 34 to 51; command 60 is entry 60 - 52 = 8,
  // `cmd60`.
  static constexpr Text A::*const FROM_52[] = {&A::cmd52, &A::cmd53, &A::cmd54, &A::cmd55, &A::cmd56, &A::cmd57,
                                               &A::cmd58, &A::cmd59, &A::cmd60, &A::cmd61, &A::cmd62, &A::cmd63,
                                               &A::cmd64, &A::cmd65, &A::cmd66, &A::cmd67, &A::cmd68, &A::cmd69,
                                               &A::cmd70, &A::cmd71, &A::cmd72, &A::cmd73, &A::cmd74, &A::cmd75};
  if (command == 0) return sounds.cmdSelect.Get();
  // Must come before the range checks, as 90 lies in neither range.
  if (command == 90) command = 2;  // sounds like the second one
  if (command >= 1 && command <= 33) return (sounds.*FROM_1[command - 1]).Stored();
  if (command >= 52 && command <= 75) return (sounds.*FROM_52[command - 52]).Stored();
  // Negative ids, 34 to 51, and those above 75 except 90 end here.
  return {};
}

}  // namespace kx::path
