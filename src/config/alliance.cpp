/*
 * Instantiates the reflection of the alliance tables and turns a technology's prerequisite text
 * into ids.
 */
#include "config/alliance.hpp"

#include "base/text.hpp"
#include "net/reflection.hpp"

// Splits the text at each bar, so "12|15" gives 12 and 15; every call parses anew.
std::vector<int32_t> kx::path::LobbyGangTechinfo::Prerequisites() const {
  return base::ParseNumbers(preRequisites.Stored(), "|");
}

template struct kxio::Describe<
    kx::path::TLobbyGangBuild, kx::path::TLobbyGangBuildLevel, kx::path::TLobbyGangLevel, kx::path::TLobbyTechLevel,
    kx::path::TGangDuty, kx::path::TGangFirstFunction, kx::path::TGangPrivilege, kx::path::TLobbyGangRefitTech,
    kx::path::TLobbyGangRefitTechLevel, kx::path::TLobbyGangAwardLevel, kx::path::TLobbyGangTechinfo,
    kx::path::TLobbyGangBadgeEnum, kx::path::TLobbyGangBattlescoreLevel>;
