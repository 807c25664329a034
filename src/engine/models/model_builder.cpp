/*
 * Turns the text of a model into objects with meshes, motions and components. Build walks the
 * elements from the root down: a Part becomes an object with a mesh of its own, and shapes go into
 * the mesh of the nearest part around them, with place, coat and shader handed down in a Setting.
 * Clips and components are noted on the way and made once all parts stand, because they refer to
 * parts by name. A ModelError on the way destroys the root and goes on to the caller.
 */
#include "engine/models/model_builder.hpp"

#include <algorithm>

#include "base/text.hpp"
#include "engine/core/layers.hpp"
#include "engine/draw/color.hpp"
#include "engine/models/model_library.hpp"
#include "engine/models/part_mesh.hpp"
#include "engine/models/solids.hpp"
#include "engine/motion/animation_player.hpp"
#include "engine/space/mesh_renderer.hpp"

namespace engine {
namespace {

// Handed to Count for "count" and for "ring" separately, so that both together can ask for 200 *
// 200 = 40000 places, before mirroring.
constexpr int MOST_COPIES = 200;
constexpr Color ROOF_PRIMER{1, 0.9f, 0.78f};  ///< below the owner's colour on buildings, whose tints are shrill

/// What an element takes over from those around it.
struct Setting {
  Object* part = nullptr;
  // Points to a local of FillPart, so it holds just while that call runs.
  PartMesh* mesh = nullptr;
  Axes axes;  ///< within the part's object
  Coat coat;
  Shader shader = Shader::Lit;
};

// The first choice is also the default when the attribute is missing. Refuse has to throw, as
// nothing is returned after it.
template <class Value>
Value Choose(ModelElement& element, const char* attribute,
             std::initializer_list<std::pair<std::string_view, Value>> choices) {
  const std::string_view text = element.Text(attribute, choices.begin()->first);
  std::string known;
  for (const auto& [name, value] : choices) {
    if (name == text) return value;
    known += fmt::format("{}{}", known.empty() ? "" : ", ", name);
  }
  element.Refuse(fmt::format("{}=\"{}\" is none of {}", attribute, text, known));
}

Color ReadColor(ModelElement& element, const char* attribute) {
  const std::string_view text = element.Text(attribute, "ffffff");
  const std::optional<Color> color = ParseColor(text);
  if (!color) element.Refuse(fmt::format("there is no colour \"{}\"", text));
  return *color;
}

// A colour replaces the inherited one, while "shade" works upon whatever colour is there. A
// group's shade is already in the coat that its children get, so theirs comes on top of it.
Coat ReadCoat(ModelElement& element, Coat coat) {
  if (element.Has("color"))
    coat = element.Text("color") == "owner" ? Coat{{}, true} : Coat{ReadColor(element, "color")};
  coat.color = Shaded(coat.color, element.Number("shade", 1));
  return coat;
}

/// Where an element stands, once for each copy that "count", "ring" and "mirror" ask for.
std::vector<Axes> ReadPlaces(ModelElement& element) {
  std::vector<Axes> places = {element.Placement()};
  // Multiplies the list: count=2, ring=3 and mirror=x give 2, then 6, then 12 places. The change
  // stands on the left, so it acts in the space around the element: copies step along the outer
  // axes and turn around the outer origin, not around the element itself.
  const auto repeat = [&](int times, const auto& change) {
    // Taken before the loop, so that copies just added aren't copied again within the same repeat.
    const size_t before = places.size();
    for (int time = 1; time < times; ++time) {
      for (size_t i = 0; i < before; ++i) places.push_back(change(static_cast<float>(time)) * places[i]);
    }
  };
  const int count = element.Count("count", 1, 0, MOST_COPIES), ring = element.Count("ring", 1, 1, MOST_COPIES);
  const Vec3 step = element.Triple("step");
  repeat(count, [&](float time) { return Axes::Of(step * time); });
  repeat(ring, [&](float time) {
    // With ring=4 the copies stand at 90, 180 and 270 degrees, beside the first at 0.
    return Axes::Of({}, Quaternion::Euler({0, 360 * time / static_cast<float>(ring), 0}));
  });
  for (const char axis : element.Text("mirror")) {
    if (axis != 'x' && axis != 'z') element.Refuse("mirror is x, z or xz");
    // Keeps the places so far and adds their mirror images, so "xz" makes four of one.
    repeat(2, [&](float) { return Axes::Of({}, {}, axis == 'x' ? Vec3{-1, 1, 1} : Vec3{1, 1, -1}); });
  }
  // Cleared at the end, so that the other attributes are still read and checked when there are no
  // copies.
  if (count == 0) places.clear();
  return places;
}

std::vector<Vec2> ReadRings(ModelElement& element) {
  // A plain disc is two rings, from "inner" to "radius", each with 1 as its second number.
  if (!element.Has("rings")) return {{element.Number("inner", 0), 1}, {element.Number("radius"), 1}};
  const std::vector<float> numbers = element.Rows("rings", 2, 2);
  std::vector<Vec2> rings;
  for (size_t i = 0; i < numbers.size(); i += 2) rings.push_back({numbers[i], numbers[i + 1]});
  return rings;
}

Shader ReadShader(ModelElement& element) {
  return Choose<Shader>(element, "shader",
                        {{"Lit", Shader::Lit},
                         {"Troop", Shader::Troop},
                         {"Building", Shader::Building},
                         {"Glass", Shader::Glass},
                         {"Decal", Shader::Decal},
                         {"Unlit", Shader::Unlit},
                         {"Additive", Shader::Additive}});
}

bool IsLit(Shader shader) { return shader != Shader::Unlit && shader != Shader::Additive; }

// Good for one Build, since the notes on clips and components gather in its fields and aren't
// emptied.
class ModelBuilder {
 public:
  /// Without `findModel`, components are left out.
  explicit ModelBuilder(const FindModel* findModel) : _findModel(findModel) {}

  Ref<Object> Build(std::string_view text, Ref<Object> parent) {
    // The nodes in _clips and _components point into this document, so both lists must be worked
    // off before Build returns.
    pugi::xml_document document;
    if (const auto result = document.load_buffer(text.data(), text.size()); !result) {
      throw ModelError("a model", result.description());
    }
    ModelElement model(document.document_element());
    _root = Object::Create(std::string(model.Text("name")), parent);
    try {
      FillPart(model, {.part = _root.Get(), .axes = model.Placement(), .coat = ReadCoat(model, {})});
      // Clips come after FillPart, because they look up parts by name and refuse a name that isn't
      // there yet.
      for (const auto& [clip, axes] : _clips) AddClip(ModelElement(clip), axes);
      AddComponents();
    } catch (const ModelError&) {
      _root->Destroy();
      throw;
    }
    return _root;
  }

 private:
  // The setting is a copy, so a shader chosen here holds for this part and the parts within it,
  // but not for its siblings. Tint, layer and shadow aren't handed down; each part reads its own.
  void FillPart(ModelElement& element, Setting setting) {
    Object& part = *setting.part;
    if (element.Has("shader")) setting.shader = ReadShader(element);
    if (element.Has("layer")) part.layer = LayerNamed(element.Text("layer"));
    part.SetActive(element.Flag("active", true));
    const Material material{.name = _root->name, .shader = setting.shader, .color = ReadColor(element, "tint")};
    const auto shadow = Choose<Shadow>(
        element, "shadow", {{"none", Shadow::None}, {"standing", Shadow::Standing}, {"flying", Shadow::Flying}});
    // Has to follow the last attribute that is read here, as it refuses those that nobody asked
    // for.
    element.ExpectNoMore();

    PartMesh shapes(IsLit(setting.shader));
    setting.mesh = &shapes;
    AddChildren(element, setting);
    const MeshPtr mesh = shapes.Finish();
    // A part without a mesh of its own, such as one that just holds other parts, gets no renderer.
    if (!mesh) return;
    const auto renderer = part.Add<MeshRenderer>();
    renderer->SetMesh(mesh);
    renderer->SetSharedMaterial(Share(material));
    renderer->SetShadow(shadow);
  }

  // Coat and places are read once for an element, but Add runs for each place and goes through its
  // children anew. A Part with count=3 thus becomes three objects of one name, and a Component in
  // a Group with count=3 is noted three times for the part around it.
  void AddChildren(const ModelElement& parent, const Setting& setting) {
    for (const pugi::xml_node node : parent.Node().children()) {
      ModelElement element(node);
      if (element.Kind() == "Component") {
        _components.emplace_back(node, setting.part);
      } else if (element.Kind() == "Clip") {
        // Keeps the axes of the surroundings, from which AddClip takes the scale for its moves.
        _clips.emplace_back(node, setting.axes);
      } else {
        Setting inner = setting;
        inner.coat = ReadCoat(element, setting.coat);
        for (const Axes& place : ReadPlaces(element)) {
          inner.axes = setting.axes * place;
          Add(element, inner);
        }
      }
    }
  }

  void Add(ModelElement& element, const Setting& setting) {
    if (element.Kind() == "Part") return AddPart(element, setting);
    Coat coat = setting.coat;
    // Goes into a copy, while Group and Part hand on the setting without the primer. Otherwise a
    // shape two groups deep would get it three times, its green factor falling from 0.9 to 0.729.
    if (coat.isOwners && setting.shader == Shader::Building) coat.color = coat.color * ROOF_PRIMER;
    if (element.Kind() == "Group") {
      AddChildren(element, setting);
    } else if (element.Kind() == "Disc") {
      setting.mesh->AddDisc(ReadRings(element), ReadSides(element, 24), setting.axes, coat);
    } else if (element.Kind() == "Plate") {
      setting.mesh->AddPlate(element.Pair("size", {1, 1}), setting.axes, coat);
    } else if (auto solid = ReadSolid(element)) {
      // ReadSolid gives nothing for a kind that it doesn't know, which leads to the refusal below.
      setting.mesh->AddSolid(std::move(*solid), setting.axes, coat);
    } else {
      element.Refuse(fmt::format("a {} can't stand here", element.Kind()));
    }
    element.ExpectNoMore();
  }

  /// The object gets place and turn; stretching and mirroring go into its shapes, so that its own scale is free.
  void AddPart(ModelElement& element, Setting setting) {
    if (!element.Has("name")) element.Refuse("a Part needs \"name\"");
    const auto part = Object::Create(std::string(element.Text("name")), setting.part);
    const Axes outer = setting.axes;
    // Undoing the turn leaves what a position and a rotation can't hold. If the outer axes are
    // turned and stretched to twice their length along x, the object gets the turn and the x axis
    // kept for its shapes is (2, 0, 0).
    const Quaternion turn = Quaternion::Look(outer.z, outer.y), back = turn.Inverse();
    part->SetPosition(outer.origin);
    part->SetRotation(turn);
    setting.part = part.Get();
    // The origin is zero, as the object itself already stands there.
    setting.axes = {{}, back * outer.x, back * outer.y, back * outer.z};
    FillPart(element, setting);
  }

  /// All of that name, in the order in which they were written.
  std::vector<Ref<Object>> PartsNamed(std::string_view name) const {
    std::vector<Ref<Object>> parts;
    // Goes depth first and starts with the root, so that the root can be found by its own name and
    // a parent comes before its children.
    const auto search = [&](const auto& self, Object& object) -> void {
      if (object.name == name) parts.push_back(&object);
      object.EachChild([&](Object& child) { self(self, child); });
    };
    search(search, *_root);
    return parts;
  }

  /// Clips of one name add up, so that each piece can bring the motions of its own parts.
  void AddClip(ModelElement element, const Axes& axes) {
    AnimationPlayer& player = *_root->GetOrAdd<AnimationPlayer>();
    player.body = _root->Below<MeshRenderer>(true);
    const std::string name(element.Text("name"));
    const float length = element.Number("length");
    if (!player.FindClip(name)) player.clips.push_back({name, length});
    AnimationClip& clip = *std::ranges::find(player.clips, name, &AnimationClip::name);
    // The longest of the clips of one name counts: lengths 1 and 2 give 2. ReadTrack still gets
    // this element's own length, so its evenly spread keys keep their pace.
    clip.length = std::max(clip.length, length);
    if (element.Has("wrap")) {
      clip.wrap = Choose<Wrap>(element, "wrap", {{"once", Wrap::Once}, {"loop", Wrap::Loop}, {"hold", Wrap::Hold}});
    }
    if (element.Flag("auto", false)) player.autoPlay = name;
    if (element.Flag("last", false)) player.endsObject = true;
    element.ExpectNoMore();

    // The list in a clip is shared and const, so it is copied, changed and then put back as a new
    // one.
    std::vector<AnimationTrack> tracks = clip.tracks ? *clip.tracks : std::vector<AnimationTrack>();
    for (const pugi::xml_node node : element.Node().children()) {
      ModelElement motion(node);
      // Takes the length of the y axis as the scale: in a group twice the size, a move by 0.5
      // becomes 1.
      AnimationTrack track = ReadTrack(motion, length, axes.y.Length());
      // Without "part", the motion is for the root.
      const auto parts = PartsNamed(motion.Text("part", _root->name));
      if (parts.empty()) motion.Refuse(fmt::format("there is no part \"{}\"", motion.Text("part")));
      motion.ExpectNoMore();
      for (const Ref<Object>& part : parts) {
        track.part = player.AddPart(part);
        // A part has one track for each property in a clip, so a later motion replaces an earlier
        // one.
        std::erase_if(tracks, [&](auto& old) { return old.part == track.part && old.property == track.property; });
        tracks.push_back(track);
      }
    }
    if (!tracks.empty()) clip.tracks = std::make_shared<const std::vector<AnimationTrack>>(std::move(tracks));
  }

  static AnimationTrack ReadTrack(ModelElement& motion, float length, float scale) {
    const std::string_view kind = motion.Kind();
    if (kind != "Move" && kind != "Turn" && kind != "Grow") motion.Refuse("a Clip holds Move, Turn and Grow");
    AnimationTrack track{.property = kind == "Move"   ? AnimationTrack::Position
                                     : kind == "Turn" ? AnimationTrack::Rotation
                                                      : AnimationTrack::Scale};
    const std::vector<float> values = motion.Rows("keys", 3, 2);
    const size_t count = values.size() / 3;
    const std::vector<float> times = motion.Has("times") ? motion.Rows("times", 1, 2) : std::vector<float>();
    if (!times.empty() && (times.size() != count || !std::ranges::is_sorted(times))) {
      motion.Refuse("times must rise, and be as many as the keys");
    }
    for (size_t i = 0; i < count; ++i) {
      // Without times the keys are spread evenly: 5 keys over a length of 2 stand at 0, 0.5, 1,
      // 1.5 and 2. This needs at least two keys, or it would divide by 0.
      const float time = times.empty() ? length * static_cast<float>(i) / static_cast<float>(count - 1) : times[i];
      const Vec3 value{values[3 * i], values[3 * i + 1], values[3 * i + 2]};
      // Only moves are lengths in space; turns and growth stay the same at any size.
      track.keys.emplace_back(time, kind == "Move" ? value * scale : value);
    }
    return track;
  }

  /// All of them are there before the first gets its settings, which may point to another.
  void AddComponents() {
    if (!_findModel) return;
    std::vector<Ref<Component>> made;
    for (const auto& [node, part] : _components) {
      const char* name = node.attribute("class").value();
      const Type* type = Type::Find(name);
      if (!type) ModelElement(node).Refuse(fmt::format("there is no class \"{}\"", name));
      made.push_back(part->Add(*type));
    }
    // Relies on made and _components having the same order, one for one.
    for (size_t i = 0; i < made.size(); ++i) Configure(*made[i], _components[i].first);
  }

  // Each attribute besides the class and the place must name a field. What a field can't read
  // comes as std::invalid_argument and leaves as a ModelError that tells the element's place.
  void Configure(Component& component, pugi::xml_node node) const {
    for (const pugi::xml_attribute attribute : node.attributes()) {
      const std::string_view name = attribute.name();
      if (name == "class" || name == ModelLibrary::Place) continue;
      const Field* field = component.GetType().FindField(name);
      if (!field) ModelElement(node).Refuse(fmt::format("{} has no field \"{}\"", component.GetType().Name(), name));
      try {
        Set(component, *field, attribute.value());
      } catch (const std::invalid_argument& error) {
        ModelElement(node).Refuse(fmt::format("{}=\"{}\" {}", name, attribute.value(), error.what()));
      }
    }
  }

  // A field that points to objects takes names parted by spaces or commas: "." is the component's
  // own object, then parts of the model are tried, and a model from _findModel comes last. With
  // several parts of one name, Bind is called for each.
  void Set(Component& component, const Field& field, std::string_view text) const {
    if (!field.PointsToObject()) return field.Read(component, text);
    for (const std::string& name : SplitFilled(text, " ,")) {
      std::vector<Ref<Object>> targets =
          name == "." ? std::vector<Ref<Object>>{&component.GetObject()} : PartsNamed(name);
      if (targets.empty()) targets.push_back((*_findModel)(name));
      // Looking at the first is enough: parts that were found are never null, and a model from
      // _findModel stands alone.
      if (!targets.front()) throw std::invalid_argument("names neither a part nor a model");
      for (const Ref<Object>& target : targets) field.Bind(component, *target);
    }
  }

  // Null for a still model. Set uses it unchecked, which holds because AddComponents returns early
  // without it.
  const FindModel* _findModel;
  Ref<Object> _root;
  std::vector<std::pair<pugi::xml_node, Axes>> _clips;
  std::vector<std::pair<pugi::xml_node, Object*>> _components;
};

}  // namespace

Ref<Object> BuildModel(std::string_view text, Ref<Object> parent, const FindModel& findModel) {
  return ModelBuilder(&findModel).Build(text, parent);
}

Ref<Object> BuildStillModel(std::string_view text, Ref<Object> parent) {
  return ModelBuilder(nullptr).Build(text, parent);
}

}  // namespace engine
