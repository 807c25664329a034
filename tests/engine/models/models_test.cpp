/*
 * Builds models from short XML texts and checks their meshes, parts, clips and error messages. The
 * fixture goes the way of a download: a ModelLibrary reads the text, each entry is written out and
 * given to Models, and a test works on a copy of the model "m". The model kept in Models stays the
 * pattern, so some tests compare the copy with it. Clips move only when the world steps.
 */
#include "engine/models/models.hpp"

#include <gmock/gmock.h>

#include "engine/models/model_builder.hpp"
#include "engine/models/model_library.hpp"
#include "engine/motion/animation_player.hpp"
#include "engine/space/lod_group.hpp"
#include "engine/space/mesh_renderer.hpp"

namespace engine {
namespace {

using testing::HasSubstr;

// Turns and scales leave rounding errors, so places within a thousandth count as equal.
MATCHER_P(IsAt, place, "") { return (arg - place).Length() < 1e-3f; }

struct ModelsTest : testing::Test {
  /// Hands the models of a file to the client, as a download does, and gives a copy of the one called "m".
  Ref<Object> Make(const std::string& text) {
    // Lives only for this call: the models pass on in written form, and the copy is made from what
    // Models holds.
    ModelLibrary library;
    library.Add("test.xml", "<Models>" + text + "</Models>");
    for (const auto& entry : library.Entries()) models.Add(entry.name, library.WriteOut(entry.name));
    return Object::Copy(models.Find("m"));
  }
  // The part needs a MeshRenderer of its own; the shapes of a part below it are not in this mesh.
  static const Mesh& MeshOf(Ref<Object> part) { return *part->Get<MeshRenderer>()->GetMesh(); }

  /// Negative where the triangles look inwards, and wrong where some are missing.
  static float VolumeOf(const Mesh& mesh) {
    // Adds up the signed volumes of the tetrahedra between each triangle and the origin. For a
    // closed mesh the parts outside cancel out, wherever the origin lies; a triangle turned
    // inwards counts with the wrong sign.
    float volume = 0;
    for (size_t i = 0; i < mesh.triangles.size(); i += 3) {
      const auto corner = [&](size_t which) { return mesh.vertices[mesh.triangles[i + which]]; };
      const Vec3 front = Cross(corner(1) - corner(0), corner(2) - corner(0));
      // The stored normal has to lie on the side that the order of the corners makes the front.
      EXPECT_GT(Dot(front, mesh.normals[mesh.triangles[i]]), 0);
      volume += Dot(front, corner(0)) / 6;
    }
    return volume;
  }

  World world;
  Models& models = world.Service<Models>();
};

TEST_F(ModelsTest, ShapesAreClosedAndLookOutwards) {
  // The volumes follow by hand. A box of 2 by 3 by 4 has 24, half of it when the top narrows to an
  // edge, and a third when it narrows to a point. With a mirror and a count of 2 there are four
  // boxes, 96, and the scale of -1 must not turn them inside out. Four sides of radius 1 make a
  // square of area 2, so a length of 5 gives 10; the rod is also 5 long, as its ends differ by 3
  // and 4.
  const std::pair<const char*, float> cases[] = {
      {"Box size='2 3 4'", 24},
      {"Box size='2 3 4' top='0 4'", 12},
      {"Box size='2 3 4' top='0 0' turn='20 30 40'", 8},
      {"Box size='2 3 4' scale='-1 1 1' mirror='z' count='2' step='5 0 0'", 96},
      {"Cylinder radius='1' length='5' sides='4'", 10},
      {"Rod from='1 1 1' to='1 4 5' radius='1'", 10},
      {"Pulled outline='0 0, 3 0, 3 1, 1 1, 1 3, 0 3' height='2'", 10},
      {"Pulled outline='0 3, 1 3, 1 1, 3 1, 3 0, 0 0' height='2' symmetric='true'", 20},
      {"Profile outline='0 0, 4 0, 4 3, 2 1, 0 3' width='2'", 16},
      {"Turned outline='0 3, 1 0' sides='4' smooth='false'", 2},
      {"Turned outline='1 0, 2 0, 2 1, 1 1, 1 0' sides='4'", 6},
      {"Body sections='0 2 2 0, 3 2 2 1' sides='4'", 6},
      {"Ball radius='1' sides='64'", 4.17f},
  };
  for (const auto& [shape, volume] : cases) {
    const auto model = Make(fmt::format("<Model name='m' at='1 9 2'><{}/></Model>", shape));
    // The tolerance is for rounding, and for the ball, whose flat faces keep it a little under the
    // 4.19 of a true sphere.
    EXPECT_NEAR(VolumeOf(MeshOf(model)), volume, 0.02f) << shape;
  }
}

TEST_F(ModelsTest, StillShapesBecomeOneMeshThatCopiesShare) {
  const auto model = Make(R"(
    <Color name="red" value="ff0000"/>
    <Piece name="Gun" length="2" tip="{length*2}"><Part name="muzzle" at="0 0 {tip}"/><Children/></Piece>
    <Model name="m" scale="2" color="red">
      <Each x="1..3"><Box if="{x>1}" size="1 1 1" at="{x} 0 0"/></Each>
      <Part name="turret" at="0 1 0" turn="90">
        <Gun length="3"><Box size="1 1 1" color="owner"/></Gun>
      </Part>
    </Model>)");
  // One mesh for the model and one for the turret, since a part may move by itself. The two loose
  // boxes are joined, and the box handed to the gun goes into the turret's mesh.
  EXPECT_EQ(model->AllBelow<MeshRenderer>().size(), 2u);
  // The loop leaves out x = 1, so boxes stand at 2 and 3 and reach from 1.5 to 3.5, doubled by the
  // scale to 3 and 7. A box stands on its place in height and is centred on it in x and z.
  EXPECT_THAT(MeshOf(model).Bounds().low, IsAt(Vec3{3, 0, -1}));
  EXPECT_THAT(MeshOf(model).Bounds().high, IsAt(Vec3{7, 2, 1}));
  EXPECT_THAT(MeshOf(model).colors, testing::Each(testing::Field(&Color::g, 0)));
  EXPECT_THAT(MeshOf(model).owned, testing::IsEmpty());
  EXPECT_THAT(MeshOf(model->Find("turret")).owned, testing::Contains(testing::Gt(0.5f)));
  // The gun's length of 3 gives a tip of 6 along z. The turn of 90 makes that 6 along x, and with
  // the turret's height of 1 and the scale of 2 it becomes (12, 2, 0).
  EXPECT_THAT(model->Find("turret/muzzle")->WorldPosition(), IsAt(Vec3{12, 2, 0}));
  // Compares addresses, not contents: a second copy uses the very same mesh.
  EXPECT_EQ(&MeshOf(Object::Copy(models.Find("m"))), &MeshOf(model));
}

TEST_F(ModelsTest, ClipsMoveTheCopyAndLeaveItAtRest) {
  const auto model = Make(R"(<Model name="m">
    <Part name="gun" at="0 5 0" turn="90"/>
    <Clip name="dead" length="0.2" wrap="hold"><Move part="gun" keys="0 0 0, 0 0 2"/></Clip>
    <Clip name="idle" length="1" wrap="loop"/>
  </Model>)");
  const auto player = model->Get<AnimationPlayer>();
  player->Play("dead");
  for (int i = 0; i < 5; ++i) world.Step(0.1f);
  // The move of 2 along z is made in the part's own turned direction and added to its place of
  // rest, so it shows as x = 2. The clip lasts 0.2 seconds and holds its end for the rest of the
  // 0.5.
  EXPECT_THAT(model->Find("gun")->Position(), IsAt(Vec3{2, 5, 0}));
  EXPECT_THAT(models.Find("m")->Find("gun")->Position(), IsAt(Vec3{0, 5, 0}));

  // "idle" doesn't move the gun, so once the 0.3 seconds of fading are over it has to be back at
  // rest.
  player->CrossFade("idle", 0.3f, AnimationPlayer::Stops::All);
  for (int i = 0; i < 5; ++i) world.Step(0.1f);
  EXPECT_THAT(model->Find("gun")->Position(), IsAt(Vec3{0, 5, 0}));
}

TEST_F(ModelsTest, AHiddenModelIsNotMovedUntilItShowsAgain) {
  const auto model = Make(R"(<Model name="m">
    <Box size="1 1 1"/><Clip name="move" length="1" wrap="loop" auto="true"><Move keys="0 0 0, 0 10 0"/></Clip>
  </Model>)");
  model->Get<MeshRenderer>()->SetEnabled(false);
  world.Step(0.2f);
  EXPECT_THAT(model->Position(), IsAt(Vec3{}));
  model->Get<MeshRenderer>()->SetEnabled(true);
  world.Step(0.2f);
  // The clip rises 10 in a second, 2 in each step. The place jumps to 4, not 2, so its time went
  // on while the model was hidden.
  EXPECT_THAT(model->Position(), IsAt(Vec3{0, 4, 0}));
}

TEST_F(ModelsTest, AnEffectEndsByItself) {
  const auto model = Make("<Model name='m'><Clip name='burst' length='0.25' auto='true' last='true'/></Model>");
  world.Step(0.2f);
  EXPECT_TRUE(model);
  // Now 0.4 seconds have passed, more than the 0.25 of the clip marked `last`, so the object is
  // gone and the reference turns false.
  world.Step(0.2f);
  EXPECT_FALSE(model);
}

TEST_F(ModelsTest, SettingsNamePartsOrOtherModels) {
  const auto model = Make(R"(<Model name="other"/>
    <Model name="m"><Component class="LodGroup" levels="wing other"/><Part name="wing" mirror="x"/></Model>)");
  // The mirror makes two objects of the part "wing", and both go into the list. "other" is no
  // part, so it stands for the model of that name, and the entry is the pattern itself, not a
  // copy.
  EXPECT_THAT(model->Get<LodGroup>()->levels,
              testing::ElementsAre(model->Child(0), model->Child(1), models.Find("other")));
}

TEST_F(ModelsTest, FaultsAreToldWithFileAndLine) {
  // A case that begins with </Model> closes "m" early and opens another element, which the closing
  // tag of the frame then ends. The unfinished box expects an empty text, which fits any message,
  // so only file and line are checked there.
  const std::pair<const char*, const char*> cases[] = {
      {"<Bx/>", "there is no shape or piece \"Bx\""},
      {"<Box size='1 1 1'", ""},
      {"<Box/>", "a Box needs \"size\""},
      {"<Box size='1 1 1' at='1 2'/>", "at has 2 numbers in place of 3"},
      {"<Box size='1 1 1' colour='ff0000'/>", "\"colour\" means nothing here"},
      {"<Box size='1 1 1' color='pink'/>", "there is no colour \"pink\""},
      {"<Box size='1 1 {wide*2}'/>", "there is no parameter \"wide\""},
      {"<Box size='1 1 {1/0}'/>", "gives no number"},
      {"<Ball radius='1' sides='100000'/>", "sides goes from 3 to 64"},
      {"<Each a='1 2' b='1'/>", "the lists aren't of one length"},
      {"</Model><Piece name='P'><P/></Piece><Model name='n'><P/>", "the piece P holds itself"},
      {"</Model><Model name='m'>", "the name \"m\" is taken"},
      {"<Part name='p' shader='Shiny'/>", "shader=\"Shiny\" is none of"},
      {"<Clip name='c' length='1'><Move part='p' keys='0 0 0, 1 1 1'/></Clip>", "there is no part \"p\""},
      {"<Component class='Nobody'/>", "there is no class \"Nobody\""},
      {"<Component class='LodGroup' size='1'/>", "LodGroup has no field \"size\""},
      {"<Component class='LodGroup' levels='far'/>", "names neither a part nor a model"},
  };
  for (const auto& [content, fault] : cases) {
    // Reading and building both happen in here, since a fault may come to light in either. The
    // library is new for each case, so no name is taken by an earlier one.
    const auto build = [&, content = content] {
      ModelLibrary library;
      // The two line breaks put the content on the third line, the one every message has to name.
      library.Add("test.xml", fmt::format("<Models>\n<Model name='m'>\n{}</Model></Models>", content));
      for (const auto& entry : library.Entries()) {
        // The last argument looks up other models and finds none, so "far" can't be one.
        BuildModel(library.WriteOut(entry.name), world.Shelf(), [](std::string_view) { return Ref<Object>(); });
      }
    };
    EXPECT_THAT(build, testing::ThrowsMessage<ModelError>(AllOf(testing::StartsWith("test.xml:3: "), HasSubstr(fault))))
        << content;
  }
}

}  // namespace
}  // namespace engine
