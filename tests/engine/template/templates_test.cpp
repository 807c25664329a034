/*
 * Reads panels from XML and checks what comes out: bound fields, copies, reported faults, and the
 * lookup of panels by name. Most tests hand in the XML as a string, as a download or in a
 * temporary folder; the rest use the samples. The folder and the downloads are set through static
 * calls and outlast a lookup, so the tests that compare with the usual folder put it back.
 */
#include "engine/data/files.hpp"
#include "tests/engine/data/temp_folder.hpp"
#include "tests/engine/ui/fixture.hpp"

namespace engine {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;

// Stands for the code behind a panel. Its fields cover what a template can bind: a component, an
// object, a list, a plain value and one that may be left out.
class PanelCode : public Component {
  COMPONENT_CLASS(PanelCode);

 public:
  // Empty, as it is here to be a handler that can be named; one case below misspells it.
  void OnCopy() {}

  Ref<Label> _code;
  Ref<Object> _row;
  std::vector<Ref<Object>> _pages;
  int _speed = 0;
  Ref<Object> _extra;
};

COMPONENT(PanelCode) {
  // References bound here are expected of a template, and one without them is faulty. A plain
  // value such as _speed may keep its default.
  Bind<&Self::_code, &Self::_row, &Self::_pages, &Self::_speed>(type);
  BindOptional<&Self::_extra>(type);
  Bind<&Self::OnCopy>(type);
}

struct TemplatesTest : UiTest {
  // Builds the panel into root and returns the faults as printed, each with the template's name
  // and line. An empty result means that everything was understood.
  std::vector<std::string> Read(const std::string& xml) {
    std::vector<TemplateFault> faults;
    root = world.Service<Templates>().Read(xml, "panelCode", &faults);
    std::vector<std::string> lines;
    for (auto& fault : faults) lines.push_back(fault.Print());
    return lines;
  }

  Ref<Object> root;
};

TEST_F(TemplatesTest, BindsFieldsAndCopiesPointIntoThemselves) {
  EXPECT_THAT(Read(R"(<Column class="PanelCode" _speed="3">
    <Row field="_row"><Value field="_code" value="1234"/></Row>
    <Object name="1" field="_pages" active="false"/><Object name="2" field="_pages"/>
  </Column>)"),
              IsEmpty());
  auto copy = Object::Copy(root);
  EXPECT_EQ(copy->name, "panelCode(Clone)");
  auto code = copy->Get<PanelCode>();
  EXPECT_EQ(code->_speed, 3);
  // The fields of the copy must lead to the copy's own children, not to those of the root it was
  // made from.
  EXPECT_EQ(code->_row->Parent(), copy);
  ASSERT_EQ(code->_pages.size(), 2u);
  // Two elements name the same list field, and the list keeps their order in the document.
  EXPECT_EQ(code->_pages[1]->name, "2");
  EXPECT_FALSE(code->_pages[0]->IsActiveSelf());
  EXPECT_TRUE(code->_code->GetObject().IsBelow(*copy));
}

TEST_F(TemplatesTest, NamesWhatMakesNoSenseAndKeepsTheRest) {
  // An expected fault has to occur or the test fails, so this also checks that faulty templates
  // are reported.
  ExpectFault("Faulty template panelCode");
  AllowFault("NO_SUCH_TEXT");
  const std::string head =
      "<Column class='PanelCode'>\n<Object field='_row'/><Label field='_code'/><Object field='_pages'/>\n";
  const std::pair<const char*, const char*> cases[] = {
      {"<Nonesuch/>", "panelCode:3: there is no element or piece \"Nonesuch\""},
      {"<Label literal='a'\n colour='red'/>", "panelCode:4: \"Label\" has no field \"colour\""},
      {"<Label color='reddish'/>",
       "panelCode:3: color=\"reddish\" is no colour: a name of the style, RRGGBB or RRGGBBAA"},
      {"<Object field='_cod'/>", "panelCode:3: PanelCode has no field \"_cod\""},
      {"<Object field='_code'/>", "panelCode:3: field=\"_code\" wants a Label, which \"Object\" has not"},
      {"<Button literal='a' click='OnCpy'/>", "panelCode:3: no class here or above has the handler \"OnCpy\""},
      {"<Object class='PanelCod'/>", "panelCode:3: there is no class \"PanelCod\""},
      {"<Sprite sprite='unit-tnk'/>", "panelCode:3: there is no sprite or icon \"unit-tnk\""},
      {"<Row skin='rwo'/>", "panelCode:3: there is no skin \"rwo\""},
      {"<Label style='titel'/>", "panelCode:3: there is no text style \"titel\""},
      {"<Button style='titel'/>", "panelCode:3: a Button has no style \"titel\""},
      {"<Tab literal='a' page='none'/>", "panelCode:3: there is no object \"none\""},
      {"<Label text='NO_SUCH_TEXT'/>", "panelCode:3: there is no text \"NO_SUCH_TEXT\""},
  };
  // With a source that knows no text, the key in the last case is sure to be missing.
  Texts::SetSource([](std::string_view) { return std::nullopt; });
  for (auto& [element, fault] : cases) {
    EXPECT_THAT(Read(head + element + "<Label name='last'/></Column>"), Contains(fault));
    // The label after the faulty element must still be there, so one mistake doesn't cost the rest
    // of the panel.
    EXPECT_TRUE(root->Find("last")) << element;
  }
  Texts::SetSource({});
  EXPECT_THAT(Read("<Object class=\"PanelCode\"><Label field=\"_code\"/><Object field=\"_row\"/></Object>"),
              ElementsAre("panelCode:1: PanelCode expects \"_pages\", which nothing here is bound to"));
  // Tags that don't match leave nothing to build from, and the parser's own message is the single
  // fault.
  EXPECT_THAT(Read("<Column>\n<Label></Column>"), ElementsAre(EndsWith("Start-end tags mismatch")));
}

TEST_F(TemplatesTest, FindsPanelsUnderAllTheirSpellings) {
  auto& templates = world.Service<Templates>();
  const auto sample = templates.Find("panelSample");
  ASSERT_TRUE(sample);
  for (const char* name : {"panelSample.morvel", "PanelSample", "UI/Morvel/panelSample", "PANELSAMPLE.Morvel"}) {
    // Folder, suffix and case are ignored, and the lookup has to return the same object as before,
    // not an equal one.
    EXPECT_EQ(templates.Find(name), sample) << name;
  }
  EXPECT_FALSE(templates.Find("panelNobodyDrew"));
  EXPECT_THROW(Open("panelNobodyDrew"), std::invalid_argument);
}

TEST_F(TemplatesTest, DownloadedOnesTakeThePlaceOfThoseInTheFolder) {
  auto& templates = world.Service<Templates>();
  // Looks the panel up before the download, so that a template already read has to give way.
  ASSERT_TRUE(templates.Find("panelSample"));
  Templates::SetDownloaded({{"panelSample.xml", "<Card><Label name='new'/></Card>"},
                            {"pieces/Card.xml", "<Piece><Row name='Card'><Children/></Row></Piece>"}});
  const auto next = templates.Find("panelSample");
  EXPECT_TRUE(next->Find("new"));
  EXPECT_TRUE(next->Get<Row>()) << "the piece is the downloaded one";
  // Without downloads the panel from the folder is back.
  Templates::SetDownloaded({});
  EXPECT_FALSE(templates.Find("panelSample")->Find("new"));
}

TEST_F(TemplatesTest, SamplesAreForPreviewsAlone) {
  const auto open = [&] {
    Templates::SetDownloaded({{"panelTank.xml", R"(<Column>
      <Label literal="Sherman"/><Label literal="/"/><Label text="KEY"/><Button literal="坦克"/>
      <Row fixed="true"><Label literal="M4"/></Row>
      <Card sample="true"><Label text="CARD"/></Card>
      <List size="200"><Label text="ROW"/></List>
    </Column>)"}});
    return ShownTexts(Open("panelTank"));
  };
  // Literals with words, the sample card and the list's rows are left out. The slash, the text key
  // and the literal in the fixed row stay.
  EXPECT_THAT(open(), testing::ElementsAre("/", "KEY", "M4"));
  world.Service<Templates>().withSamples = true;
  EXPECT_THAT(open(), testing::ElementsAre("Sherman", "/", "KEY", "坦克", "M4", "CARD", "ROW"));
}

TEST_F(TemplatesTest, TheCheckFindsFramesThatTouchesGoThrough) {
  const TempFolder assets;
  std::filesystem::create_directory(assets / "panels");
  // The stream is a temporary, so the file is written and closed at the end of this statement,
  // before the check reads it.
  std::ofstream(assets / "panels/panelDrawer.xml") << R"(<Row skin="panel" size="300">
    <Row name="Flap" skin="card" size="200" free="true" offset="300,0"/>
    <Row name="Felt" skin="card" size="200" free="true" offset="-300,0" class="TouchArea"/>
    <Row name="Tip" skin="tip" size="200" free="true" offset="0,250" through="true"/>
  </Row>)";
  const auto usual = Templates::Folder();
  Templates::SetFolder(assets.path);
  const auto faults = Templates::Check(".");
  // Set back before the assertion, which would leave the function on failure and keep later tests
  // in the temporary folder.
  Templates::SetFolder(usual);
  ASSERT_EQ(faults.size(), 1u);
  EXPECT_THAT(faults[0].Print(), testing::HasSubstr(":2: touches go through \"Flap\""));
}

TEST_F(TemplatesTest, TwoOfOneNameAreAFault) {
  const TempFolder assets;
  for (const char* file : {"panels/a/panelMail.xml", "panels/b/PanelMail.xml", "panels/b/panelShop.xml"}) {
    std::filesystem::create_directories((assets / file).parent_path());
    WriteFile(assets / file, "<Row/>");
  }
  const auto usual = Templates::Folder();
  Templates::SetFolder(assets.path);
  const auto faults = Templates::Check(".");
  Templates::SetFolder(usual);
  ASSERT_EQ(faults.size(), 1u);
  // The two names differ in case alone and still clash. The fault is filed under the second, and
  // its text names the first.
  EXPECT_THAT(faults[0].file, EndsWith("b/PanelMail.xml"));
  EXPECT_THAT(faults[0].text, EndsWith("a/panelMail.xml"));
}

TEST_F(TemplatesTest, TheSamplesAreSound) {
  std::string faults;
  // Collects the faults into one string, so that a failure prints them together.
  for (auto& fault : Templates::Check("samples")) faults += fault.Print() + "\n";
  EXPECT_EQ(faults, "");
}

}  // namespace
}  // namespace engine
