// Takes the pictures of units and buildings that cards and lists show, from their models, and writes them to
// assets/icons. To be run in the project's folder after a model has changed its look.

#include <algorithm>
#include <cstdio>
#include <set>

#include "config/combat.hpp"
#include "config/content.hpp"
#include "config/production.hpp"
#include "engine/draw/color.hpp"
#include "engine/models/model_builder.hpp"
#include "engine/models/model_library.hpp"
#include "engine/program/program.hpp"
#include "engine/space/camera.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "engine/space/scenery.hpp"

namespace {

using namespace engine;

constexpr int Side = 192;         ///< pixels
constexpr float Filling = 0.84f;  ///< of the side: some lists cut a tenth off each edge
constexpr int FirstBuildingType = 300, Tutorial = 10;

/// How a model sits for its picture. The owner's colour is that of nobody.
struct Pose {
  float yaw, pitch;
  Color owner;
};
constexpr Pose TroopPose{128, 27, Rgb(0x343818)}, AircraftPose{145, 42, TroopPose.owner};
constexpr Pose BuildingPose{158, 36, Rgb(0xb4744c)};

/// Moves the camera to where the model fills the picture.
void Frame(const Object& model, Camera& camera) {
  Object& eye = camera.GetObject();
  Mesh seen;
  for (const auto& renderer : model.AllBelow<MeshRenderer>()) {
    for (const Vec3& vertex : renderer->GetMesh()->vertices) {
      seen.vertices.push_back(eye.Rotation().Inverse() * renderer->GetObject().ToWorld(vertex));
    }
  }
  const Bounds3 bounds = seen.Bounds();
  const float distance = std::max(bounds.Size().x, bounds.Size().y) / 2 / Filling / camera.HalfView(1).y;
  camera.nearest = distance / 2;
  camera.farthest = distance * 2;
  eye.SetPosition(eye.Rotation() * (bounds.Center() - Vec3{0, 0, distance}));
}

class Studio {
 public:
  /// The light is brighter than on the battlefield, since panels are dark.
  Studio() {
    _camera->fieldOfView = 10;
    Daylight& light = _program.GetWorld().Service<Scenery>().daylight;
    light.toSun = Vec3{-0.3f, 0.75f, -0.6f}.Normalized();
    light.sky = {0.63f, 0.65f, 0.71f};
    light.ground = {0.52f, 0.49f, 0.45f};
  }

  /// The first of these that is a model; empty when none is.
  std::string FirstOf(std::initializer_list<std::string> names) const {
    const auto found = std::ranges::find_if(names, [&](auto& name) { return _library.Has(name); });
    return found == names.end() ? "" : *found;
  }

  void Portray(const std::string& name, const Pose& pose, const std::filesystem::path& file) {
    const auto model = BuildStillModel(_library.WriteOut(name), World::Current().Shelf());
    model->SetParent({});
    model->SetEulerAngles({0, pose.yaw, 0});
    if (const auto sign = model->FindDeep("logo")) sign->SetActive(false);
    for (const auto& renderer : model->AllBelow<MeshRenderer>()) {
      renderer->OwnMaterial().tintColor = pose.owner;
      if (renderer->GetShadow() == Shadow::Flying) renderer->SetShadow(Shadow::None);
    }
    _camera->GetObject().SetEulerAngles({pose.pitch, 0, 0});
    Frame(*model, *_camera);
    std::filesystem::create_directories(file.parent_path());
    CutOut().SavePng(file);
    model->Destroy();
  }

 private:
  Image Shoot(const Color& background) {
    _camera->background = background;
    _program.Frame(0);
    return _program.GetWindow().GetCanvas().ToImage();
  }

  /// A pixel is as clear as it differs between a black and a white background.
  Image CutOut() {
    Image image = Shoot({0, 0, 0});
    const Image onWhite = Shoot({1, 1, 1});
    for (size_t i = 0; i < image.Pixels().size(); ++i) {
      Pixel& pixel = image.Pixels()[i];
      const int alpha = std::clamp(255 - onWhite.Pixels()[i].g + pixel.g, 0, 255);
      const auto pure = [alpha](int part) {
        return static_cast<uint8_t>(alpha ? std::min(255, part * 255 / alpha) : 0);
      };
      pixel = {pure(pixel.r), pure(pixel.g), pure(pixel.b), static_cast<uint8_t>(alpha)};
    }
    return image;
  }

  Program _program{{.width = Side, .height = Side, .headless = true}};
  const ModelLibrary _library{"assets/models"};
  Ref<Camera> _camera = Object::Create("Camera")->Add<Camera>();
};

void PortrayBuilding(Studio& studio, const kx::ConfigSets& tables, int32_t id, const std::string& art) {
  std::set<std::string> looks;
  for (const auto& cost : tables.GetConfig<kx::path::TBuildingCost>()) {
    if (cost.buildingId != id || cost.battlefieldId == Tutorial) continue;
    const std::string name = fmt::format("{}_model_{}", art, cost.modellevel);
    if (std::string found = studio.FirstOf({name, name + "_d"}); !found.empty()) looks.insert(std::move(found));
  }
  if (looks.empty()) throw std::runtime_error("there is no model of " + art);
  const std::vector<std::string> levels(looks.begin(), looks.end());
  studio.Portray(levels[(levels.size() - 1) / 2], BuildingPose, "assets/icons/icon_build/" + art + "_b.png");
  studio.Portray(levels.back(), BuildingPose, "assets/icons/icon_build/" + art + "_b_h.png");
}

}  // namespace

int main() try {
  constexpr int AirForce = 3;
  kx::ConfigSets tables;
  kx::ReadTables("assets/tables", tables);
  Studio studio;
  for (const auto& [id, weapon] : tables._configGameUnit.weapons) {
    const std::string art = weapon.artPrefix.Stored();
    if (weapon.armyType > FirstBuildingType) {
      PortrayBuilding(studio, tables, id, art);
    } else {
      studio.Portray(studio.FirstOf({art + "_squad", art + "_gun", art + "_model"}),
                     weapon.serviceType == AirForce ? AircraftPose : TroopPose,
                     "assets/icons/icon_weapon/" + art + "_b.png");
    }
  }
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "draw_portraits: %s\n", error.what());
  return 1;
}
