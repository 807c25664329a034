#pragma once

#include <filesystem>
#include <string>

#include "pack/packed.hpp"

/// Makes what clients download out of what people write.
namespace pack {

/// Packs the folder `assets` into `output`, which the asset service serves:
///
///   texts/                data/<version>_texts.zip
///   tables/               data/<version>_tables.zip
///   maps/*.txt            maps/<map>/<version>/<map>.zip with localization.zip, and pictures in the packages
///                         "SituationMap" and "icon_campaign"
///   panels/               the package "Panels" in android/hd/
///   icons/*/, sounds/*/, models/*/    a package under the name of each folder; scores become recordings
///
/// Versions follow the contents. What was made from the same files before stays as it is, and what nothing makes any
/// more goes.
Packed PackAssets(const std::filesystem::path& assets, const std::filesystem::path& output);

/// The picture of one map, for those who draw it: a PNG file.
std::string DrawSketch(const std::filesystem::path& file);
/// What a score sounds like: an Ogg file.
std::string RecordScore(const std::filesystem::path& file);

}  // namespace pack
