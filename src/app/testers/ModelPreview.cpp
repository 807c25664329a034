/*
 * Builds a sheet of models on a table, each in a cell of its own with a caption. Show picks the
 * exhibits, erects each one at the origin, and only then works out rows, columns and camera
 * distance, because models without a visible shape drop out on the way. Each model is then moved
 * from the origin to its cell. The sizes are reckoned as the tilted camera sees them, so PITCH
 * ties together the measuring, the depth of a cell and the camera.
 */
#include "app/testers/ModelPreview.hpp"

#include <algorithm>

#include "app/kx.hpp"
#include "base/text.hpp"
#include "engine/draw/color.hpp"
#include "engine/models/model_builder.hpp"
#include "engine/models/model_library.hpp"
#include "engine/models/models.hpp"
#include "engine/motion/animation_player.hpp"
#include "engine/space/camera.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "engine/template/templates.hpp"
#include "engine/ui/label.hpp"
#include "engine/ui/screen.hpp"

namespace kx {
namespace {

constexpr Color SAND = Rgb(0xc9c493);
struct Owner {
  Color building, troop;
};
constexpr Owner OWNERS[] = {{Rgb(0x1a55ff), Rgb(0x000f7c)},
                            {Rgb(0xbd2b2b), Rgb(0x6f0000)},
                            {Rgb(0x0eb224), Rgb(0x02420c)},
                            {Rgb(0xf1ff00), Rgb(0x261209)}};
constexpr float PITCH = 46;             ///< that of the battlefield's camera when it is nearest
constexpr float CELL_SIDE = 100;        ///< as it appears: a cell is deeper than that on the table
constexpr float EFFECT_MOMENT = 0.12f;  ///< seconds after its start at which an effect is held

/// A model as it stands on the table.
struct Exhibit {
  std::string name;
  float yaw = 0;
  Owner owner;
};

// An exact name wins over the search and gives four exhibits of that one model, each yaw paired
// with the owner of the same index. Otherwise `wanted` is looked for, with case, in names and
// files.
std::vector<Exhibit> ChooseExhibits(const ModelLibrary& library, const std::string& wanted) {
  std::vector<Exhibit> exhibits;
  if (library.Has(wanted)) {
    constexpr float YAWS[] = {180, 135, 270, 35};
    for (size_t i = 0; i < std::size(YAWS); ++i) exhibits.push_back({wanted, YAWS[i], OWNERS[i]});
    return exhibits;
  }
  for (const auto& [name, file] : library.Entries()) {
    if (wanted != "all" && name.find(wanted) == name.npos && file.find(wanted) == file.npos) continue;
    const bool isBuilding =
        file.find("/Buildings/") != file.npos || file.find("states") != file.npos;  // they face the player
    // The colours change after every three exhibits: numbers 0 to 2 get the first owner, 3 to 5
    // the second, 6 to 8 the first again.
    exhibits.push_back({name, isBuilding ? 180.0f : 130.0f, OWNERS[exhibits.size() / 3 % 2]});
  }
  return exhibits;
}

/// How far what is shown of a model reaches from its origin, as the camera sees it.
float ReachOf(const Object& model) {
  // Undoing the camera's pitch turns world points into its view, where x is across and y is up on
  // the screen.
  const Quaternion toView = Quaternion::Euler({PITCH, 0, 0}).Inverse();
  float reach = 0;
  for (const auto& renderer : model.AllBelow<MeshRenderer>()) {
    for (const Vec3& vertex : renderer->GetMesh()->vertices) {
      const Vec3 seen = toView * renderer->GetObject().ToWorld(vertex);
      // Height counts a little less than width and depth below the origin more. With the scale of
      // 47 / reach in Erect, a model may rise 49 units above its origin but sink only 37 below it,
      // which leaves room for the caption at 42.
      reach = std::max({reach, std::abs(seen.x), seen.y * 0.95f, -seen.y * 1.25f});
    }
  }
  return reach;
}

/// At the origin, filling a cell; none for a model in which nothing shows by itself.
Ref<Object> Erect(const ModelLibrary& library, const Exhibit& exhibit) {
  const auto model = BuildStillModel(library.WriteOut(exhibit.name), World::Current().Shelf());
  model->SetParent({});
  model->SetEulerAngles({0, exhibit.yaw, 0});
  // An effect has to be brought to its moment before it is measured, since its shapes depend on
  // the time. Switching the player off then holds it there.
  if (const auto effect = model->Get<AnimationPlayer>(); effect && effect->endsObject) {
    effect->Advance(EFFECT_MOMENT);
    effect->SetEnabled(false);
  }
  const float reach = ReachOf(*model);
  if (reach == 0) return model->Destroy(), Ref<Object>();
  // The scale comes after ReachOf, which measures the model at its own size. A reach of 10 gives
  // 4.7, and the model then reaches 47 units, just under half a cell.
  model->SetScale(Vec3{1, 1, 1} * (0.47f * CELL_SIDE / reach));
  for (const auto& renderer : model->AllBelow<MeshRenderer>(true)) {
    Material& material = renderer->OwnMaterial();
    material.tintColor = material.shader == Shader::Troop ? exhibit.owner.troop : exhibit.owner.building;
    // The lift of 12.5 units comes after the measuring, so it doesn't shrink the model. Show adds
    // the cell's place to this position and so keeps the lift.
    if (renderer->GetShadow() == Shadow::Flying) model->SetPosition({0, CELL_SIDE / 8, 0});
  }
  return model;
}

void LayTable(float side) {
  const auto table = Object::Create("Table");
  table->SetScale({side, 1, side});
  const auto renderer = table->Add<MeshRenderer>();
  renderer->SetMesh(Mesh::Square());
  renderer->SetSharedMaterial(Share(Material{.queue = Material::Ground, .color = SAND}));
}

Ref<Camera> SetUpCamera(float seenHeight) {
  const auto eye = Object::Create("Camera");
  const auto camera = eye->Add<Camera>();
  // So narrow an angle from far away leaves hardly any perspective, and near and far cells look
  // about equally large.
  camera->fieldOfView = 4;
  const float distance = seenHeight / 2 / camera->HalfView(1).y;
  camera->nearest = distance / 2;
  camera->farthest = distance * 2;
  eye->SetEulerAngles({PITCH, 0, 0});
  // Forward depends on the angles, so they must be set first. Stepping back along it keeps the
  // origin in the middle of the picture.
  eye->SetPosition(eye->Forward() * -distance);
  return camera;
}

void WriteCaption(const std::string& text, Vec3 viewport, float scale) {
  World& world = World::Current();
  const auto caption = Object::Copy(world.Service<Templates>().Read(R"(<Label style="paper" pivot="center"/>)", text));
  caption->Get<Label>()->SetText(Replace(text, "_model", ""));
  caption->SetScale({scale, scale, 1});
  const float width = world.Service<Screen>().Width();
  // The viewport runs from 0 to 1, the screen's units from its middle: 0.5 becomes 0.
  caption->SetPosition({(viewport.x - 0.5f) * width, (viewport.y - 0.5f) * Screen::HEIGHT, 0});
}

}  // namespace

void ModelPreview::Show(const std::string& wanted) {
  const ModelLibrary& library = World::Current().Service<Models>().Library();
  std::vector<Ref<Object>> models;
  for (const Exhibit& exhibit : ChooseExhibits(library, wanted)) {
    if (const auto model = Erect(library, exhibit)) models.push_back(model);
  }
  if (models.empty()) throw std::invalid_argument("There is no model \"" + wanted + "\" with shapes of its own");

  const float aspect = World::Current().Service<Screen>().Width() / Screen::HEIGHT;
  const auto count = static_cast<float>(models.size());
  // Ten models at an aspect of 16:9 give sqrt(5.6) + 0.2 = 2.57, so 3 rows, and 10 / 3 rounded up
  // makes 4 columns.
  const float rows = std::max(1.0f, std::round(std::sqrt(count / aspect) + 0.2f)), columns = std::ceil(count / rows);
  const float seenHeight = 1.06f * CELL_SIDE * std::max(rows, columns / aspect);
  // The tilt foreshortens the table, so a cell must be about 139 deep to look 100 high.
  const float depth = CELL_SIDE / std::sin(PITCH * Pi / 180);
  LayTable(4 * seenHeight * aspect);
  const auto camera = SetUpCamera(seenHeight);
  const float captionScale = std::min(0.8f, 3 * CELL_SIDE / seenHeight);
  for (size_t i = 0; i < models.size(); ++i) {
    const float row = std::floor(static_cast<float>(i) / columns), column = static_cast<float>(i) - row * columns;
    // The grid is centred on the origin and its first row lies farthest away. With 3 rows and 4
    // columns, model 5 is in row 1, column 1, at x = -50 and z = 0.
    const Vec3 place{(column - (columns - 1) / 2) * CELL_SIDE, 0, ((rows - 1) / 2 - row) * depth};
    models[i]->SetPosition(models[i]->Position() + place);
    WriteCaption(models[i]->name, camera->WorldToViewport(place - Vec3{0, 0, 0.42f * depth}), captionScale);
  }
}

}  // namespace kx
