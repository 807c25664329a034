/*
 * Checks how buttons, toggles, sliders, text fields and scroll areas answer to touches, keys and
 * the wheel, and what they tell. Handlers named in the templates write into the shared list told,
 * which the fixture empties before a test; Told() hands it over and empties it, so a check sees
 * what has come since the last one. Some tests put several window events into one frame, because
 * the order of keys, composed text and presses is part of what is tested. Those for text fields
 * also look at text, focus, selection and clipboard, and one compares whole pictures.
 */
#include "base/text.hpp"
#include "engine/input/gestures.hpp"
#include "tests/engine/ui/fixture.hpp"

namespace engine {
namespace {

using testing::ElementsAre;

std::vector<std::string> told;

/// Writes down what its widgets tell it.
class PanelDiary : public Component {
  COMPONENT_CLASS(PanelDiary);

 public:
  void OnSend() { told.push_back("send"); }
  void OnSender(Ref<Object> sender) { told.push_back(sender->name); }
  // The handler gets just the new state; which toggle is speaking has to be asked of
  // Toggle::Current() during the call.
  void OnChange(bool isOn) { told.push_back(Toggle::Current()->GetObject().name + (isOn ? " on" : " off")); }
  void OnValue(float value) { told.push_back(fmt::format("{:.2f}", value)); }
  void OnText(std::string text) { told.push_back(text); }
  void OnClose() {
    told.push_back("close");
    GetObject().Destroy();
  }
  // Ends the panel while its own handler is still running, so nothing of this component may be
  // touched afterwards.
  void OnCloseNow() { GetObject().DestroyNow(); }
};

COMPONENT(PanelDiary) {
  // Templates name their handlers by text, as in click="OnSend", so a method has to be bound here
  // to be found.
  Bind<&Self::OnSend, &Self::OnSender, &Self::OnChange, &Self::OnValue, &Self::OnText, &Self::OnClose,
       &Self::OnCloseNow>(type);
}

struct WidgetsTest : UiTest {
  WidgetsTest() { told.clear(); }
  std::vector<std::string> Told() { return std::exchange(told, {}); }
};

/// Writes down the touches that it feels.
class Feeler : public Component, public TouchListener {
  COMPONENT_CLASS(Feeler);

 public:
  void OnPress(bool isDown) override { told.push_back(isDown ? "press" : "release"); }
  void OnDrag(Vec2 delta) override { told.push_back(fmt::format("drag {:.0f},{:.0f}", delta.x, delta.y)); }
  void OnDragEnd() override { told.push_back("drag end"); }
  void OnClick() override { told.push_back("click"); }
  bool TakesDrags() const override { return true; }
};

COMPONENT(Feeler) {}

TEST_F(WidgetsTest, TellsTouchesInTheirOrder) {
  auto panel = Show(R"(<Object size="200" class="Feeler TouchArea"/>)");
  Tap(panel);
  EXPECT_THAT(Told(), ElementsAre("press", "release", "click"));
  const Vec2 at = PixelsOf(*panel);
  Down(at);
  // Three pixels are too few for a drag, so nothing is told yet.
  Move(at + Vec2{3, 0});
  EXPECT_THAT(Told(), ElementsAre("press"));
  Move(at + Vec2{30, -15});
  Up(at + Vec2{30, -15});
  // The drag tells the whole way from the press, the first three pixels included: 30 pixels are 32
  // units here, and 15 up the screen are 16 with y turned round. A touch that has dragged makes no
  // click.
  EXPECT_THAT(Told(), ElementsAre("drag 32,16", "release", "drag end"));
}

TEST_F(WidgetsTest, AButtonCallsTheNearestHandlerAboveIt) {
  auto panel = Show(R"(<Column class="PanelDiary" width="400"><Button name="a" literal="A" click="OnSender"/>
                       <Button name="b" literal="B" click="OnSend"/></Column>)");
  Tap(panel->Find("a"));
  Tap(panel->Find("b"));
  EXPECT_THAT(Told(), ElementsAre("a", "send"));

  auto button = panel->Find("b")->Get<Button>();
  // The tap on the disabled button leaves no trace, so the three taps that follow tell two things:
  // "b" by the handler's name and "send" by the method's pointer.
  button->SetEnabled(false);
  Tap(panel->Find("b"));
  button->SetEnabled(true);
  button->onClick.Set("OnSender");
  Tap(panel->Find("b"));
  button->onClick.Set(panel->Get<PanelDiary>().Get(), &PanelDiary::OnSend);
  Tap(panel->Find("b"));
  EXPECT_THAT(Told(), ElementsAre("b", "send"));

  auto owner = Object::Create("owner")->Add<PanelDiary>();
  // The closure lives as long as the owner that is given with it. Once the owner is destroyed, the
  // second tap calls nothing.
  button->onClick.Set(owner, [] { told.push_back("closure"); });
  Tap(panel->Find("b"));
  owner->Destroy();
  Tap(panel->Find("b"));
  EXPECT_THAT(Told(), ElementsAre("closure"));
}

TEST_F(WidgetsTest, APanelMayEndInsideAnyOfItsHandlers) {
  for (const char* handler : {"OnClose", "OnCloseNow"}) {
    for (const char* event : {"click", "press", "tap", "drag", "dragEnd"}) {
      auto panel = Show(fmt::format(R"(<Object class="PanelDiary" size="300"><Object size="200" {}="{}"/></Object>)",
                                    event, handler));
      const Vec2 at = PixelsOf(*panel);
      // Between them, the tap and the drag set off each of the five events. Whichever one ends the
      // panel, the touches after it must cope with a panel that is gone, and the reference has to
      // become empty.
      Tap(at);
      Down(at);
      Move(at + Vec2{50, 0});
      Up(at + Vec2{50, 0});
      EXPECT_FALSE(panel) << event;
    }
  }
}

TEST_F(WidgetsTest, TheHighestPanelAndThenWidgetTakesATouch) {
  auto low = Show(R"(<Panel size="400" class="PanelDiary" depth="1"><Object name="low" size="300" click="OnSender"/>
                     <Object name="deep" size="300" click="OnSender" depth="-1"/></Panel>)");
  auto high = Show(R"(<Panel size="400" class="PanelDiary" depth="2">
                      <Object name="high" size="100" click="OnSender"/></Panel>)");
  const Vec2 middle = PixelsOf(*low);
  Tap(middle);
  // 100 pixels aside is outside the high button, which reaches 50 units from the middle, but still
  // on the two of 300. There the depth of the widgets decides, and deep has -1.
  Tap(middle + Vec2{100, 0});
  // A panel that can't be seen takes no touches, so the same tap now falls through to low.
  high->Get<Panel>()->alpha = 0;
  Tap(middle);
  // Far enough back, low no longer counts as touched, and deep gets the tap in spite of its depth.
  low->Find("low")->SetPosition({0, 0, -100000});
  Tap(middle);
  EXPECT_THAT(Told(), ElementsAre("high", "low", "low", "deep"));
}

TEST_F(WidgetsTest, ATouchOnAWidgetMakesNoGesture) {
  struct Counter : Component {
    void Tap(const Gesture&) { ++taps; }
    void Pinch(const Gesture&) { ++pinches; }
    int taps = 0, pinches = 0;
  };
  auto counter = Object::Create("counter")->Add<Counter>();
  Gestures& gestures = world.Service<Gestures>();
  gestures.OnSimpleTap.Add(counter.Get(), &Counter::Tap);
  gestures.OnPinchOut.Add(counter.Get(), &Counter::Pinch);
  auto panel = Show(R"(<Object size="200" click="OnSend" class="PanelDiary"/>)");
  const Vec2 inside = PixelsOf(*panel), outside = inside + Vec2{300, 0};
  Tap(inside);
  EXPECT_EQ(counter->taps, 0);
  Tap(outside);
  EXPECT_EQ(counter->taps, 1);
  // The wheel counts as a pinch where no widget is in the way.
  Wheel(outside, 1);
  EXPECT_EQ(counter->pinches, 1);
}

TEST_F(WidgetsTest, OneToggleOfAGroupIsOn) {
  auto panel = Show(R"(<Row class="PanelDiary"><Tab name="a" literal="A" change="OnChange" on="true" page="A"/>
                       <Tab name="b" literal="B" change="OnChange" page="B"/>
                       <Object name="A"/><Object name="B"/></Row>)");
  // The toggle that is on from the start tells so when the panel is shown, and its page is opened
  // then; the other page is closed.
  EXPECT_THAT(Told(), ElementsAre("a on"));
  EXPECT_TRUE(panel->Find("A")->IsActiveSelf());
  EXPECT_FALSE(panel->Find("B")->IsActiveSelf());
  Tap(panel->Find("b"));
  // The second tap on b changes nothing and tells nothing: a toggle of a group isn't switched off
  // by a tap on itself. The one that goes off speaks before the one that comes on.
  Tap(panel->Find("b"));
  EXPECT_THAT(Told(), ElementsAre("a off", "b on"));
  EXPECT_TRUE(panel->Find("B")->IsActiveSelf());
  panel->Find("a")->Get<Toggle>()->Set(true);
  EXPECT_THAT(Told(), ElementsAre("b off", "a on"));

  // Who opens a panel may choose at once.
  const auto copy = Object::Copy(panel);
  panel->SetActive(false);
  // This comes before the copy has had a frame. The a that its template has on mustn't take the
  // choice back in that frame, nor tell anything.
  copy->Find("b")->Get<Toggle>()->Set(true);
  Frame();
  EXPECT_THAT(Told(), ElementsAre("b on"));
  EXPECT_TRUE(copy->Find("b")->Get<Toggle>()->IsOn());
}

TEST_F(WidgetsTest, ASliderTellsRealChangesOnly) {
  auto panel = Show(R"(<Object class="PanelDiary" size="400">
                       <Slider name="slider" value="0.5" steps="5" change="OnValue"/></Object>)");
  auto slider = panel->Find("slider")->Get<Slider>();
  // Five steps are 0, 0.25, 0.5, 0.75 and 1, so 0.52 becomes 0.5 again and isn't told. The silent
  // 0.25 isn't either, and 2 is held to 1.
  slider->SetValue(0.52f);
  slider->SetSilently(0.25f);
  slider->SetValue(2);
  const Vec2 at = PixelsOf(slider->GetObject());
  // The press in the middle tells 0.50 and the move beyond the left end 0.00; the release at the
  // same place adds nothing.
  Down(at);
  Move(at + Vec2{-300, 0});
  Up(at + Vec2{-300, 0});
  EXPECT_THAT(Told(), ElementsAre("1.00", "0.50", "0.00"));
}

TEST_F(WidgetsTest, AnInputTakesWhatIsTyped) {
  auto panel = Show(R"(<Column class="PanelDiary" width="400" gap="50">
                       <Input name="input" limit="6" change="OnText" submit="OnText"/>
                       <Object size="20" name="other" click="OnSend"/></Column>)");
  auto input = panel->Find("input")->Get<TextInput>();
  // No field has the focus yet, so this is lost.
  Type("nobody");
  Tap(panel->Find("input"));
  EXPECT_TRUE(input->HasFocus());
  // A validator may drop a character by answering 0 or put another in its place: of "a x", "a步"
  // remains.
  input->AddValidator([](const std::string&, int, char32_t c) { return c == ' ' ? 0 : c == 'x' ? U'步' : c; });
  Type("a x");
  Key("Left");
  Key("Backspace");
  // The cursor stands before 步, and the limit of 6 leaves room for five characters, 第[-]t.
  // Characters count here, not bytes.
  Type("第[-]tool long");
  Key("Return");
  EXPECT_FALSE(input->HasFocus());
  // Text typed in one go is told once. The last entry is the same text again, from submit.
  EXPECT_THAT(Told(), ElementsAre("a步", "步", "第[-]t步", "第[-]t步"));
  // Text set by code doesn't pass the validator: both the blank and the x stay.
  input->SetText("x y");
  EXPECT_EQ(input->Text(), "x y");
}

TEST_F(WidgetsTest, InputsKnowTheUsualKeys) {
  auto panel = Show(R"(<Column><Input name="a"/><Input active="false"/><Input name="b" password="true"/>
    <Object size="200,50"><Input/><Object size="200,50" class="TouchArea"/></Object></Column>)");
  const auto a = panel->Find("a")->Get<TextInput>(), b = panel->Find("b")->Get<TextInput>();
  // With no focus anywhere, Tab goes to the first field.
  Key("Tab");
  Type("tank");
  GetWindow().SetClipboard("er");
  Key("Left Ctrl+V");
  EXPECT_EQ(a->Text(), "tanker");
  // From a, Tab passes over the hidden field and lands in b, where the copied word is pasted.
  for (const char* keys : {"Left Ctrl+A", "Right Ctrl+C", "Tab", "Left Ctrl+V"}) Key(keys);
  EXPECT_EQ(b->Text(), "tanker");

  // With the 7 the clipboard would read "tanker7" if the password had been copied.
  Type("7");
  for (const char* keys : {"Left Ctrl+A", "Left Ctrl+C", "Backspace"}) Key(keys);
  EXPECT_EQ(b->Text(), "");
  EXPECT_EQ(GetWindow().GetClipboard(), "tanker") << "a password isn't copied";

  Key("Tab");
  EXPECT_TRUE(a->HasFocus()) << "the covered one is passed over";
  Key("Left Ctrl+A");
  Type("jeep");
  EXPECT_EQ(a->Text(), "jeep");
  // Backwards from the first field comes the last that can be reached, which is b again.
  Key("Left Shift+Tab");
  EXPECT_TRUE(b->HasFocus());

  panel->SetActive(false);
  Frame();
  EXPECT_FALSE(b->HasFocus()) << "nobody types in what is hidden";
}

TEST_F(WidgetsTest, InputsSelectByKeysAndByMouse) {
  auto panel = Show(R"(<Input name="a" width="600" staysOpen="true"/>)");
  const auto input = panel->Get<TextInput>();
  Tap(panel);
  // Setting the text leaves the cursor at its end, so two steps left with Shift select "ks". The
  // field needs the focus already, which the tap above has given it.
  const auto select = [&](std::initializer_list<const char*> keys) {
    input->SetText("two tanks");
    for (const char* key : keys) Key(key);
    return input->Selected();
  };
  EXPECT_EQ(select({"Left Shift+Left", "Left Shift+Left"}), "ks");
  // Shift moves one end of the selection and keeps the other: from Home to the end is everything,
  // and one step back drops the s.
  EXPECT_EQ(select({"Home", "Left Shift+End", "Left Shift+Left"}), "two tank");
  EXPECT_EQ(select({"Left Shift+Home", "Right"}), "");

  select({"Left Shift+Left", "Left Ctrl+X"});
  EXPECT_EQ(input->Text(), "two tank");
  EXPECT_EQ(GetWindow().GetClipboard(), "s");
  // A line break or tab becomes one blank, \r\n counts as one break, and a break at the very end
  // is dropped.
  GetWindow().SetClipboard("\r\na\r\nb\tc\n");
  Key("Left Ctrl+V");
  EXPECT_EQ(input->Text(), "two tank a b c") << "what was on two lines";

  input->SetText("two tanks");
  const Vec2 left = PixelsOf(*panel) - Vec2{Screen::HEIGHT / 2, 0};
  // Two quick taps select the word under them.
  Tap(PixelsOf(*panel));
  Tap(PixelsOf(*panel));
  EXPECT_EQ(input->Selected(), "tanks");
  Drag(PixelsOf(*panel), left);
  EXPECT_EQ(input->Selected(), "two tanks");

  Key("Return");
  EXPECT_TRUE(input->HasFocus()) << "another line may follow";
  input->SetText("");
  // Even a field that stays open lets go when Enter finds it empty.
  Key("Return");
  EXPECT_FALSE(input->HasFocus());
}

WindowEvent Composing(const char* text) { return {.kind = WindowEvent::Composing, .text = text}; }
WindowEvent Typed(const char* text) { return {.kind = WindowEvent::Text, .text = text}; }
WindowEvent Pressed(const char* key) { return {.kind = WindowEvent::KeyDown, .key = key}; }

// A field may scroll, hide its characters or break lines, and text that is still being composed
// has to go through the same steps. Pictures are compared whole, so any shift of the text on
// handing it in would show.
TEST_F(WidgetsTest, WhatIsBeingComposedLooksAsItWillWhenTyped) {
  const struct {
    const char *what, *xml, *text;
    std::vector<const char*> keys;
  } cases[] = {
      {"in a full field", R"(<Input width="200"/>)", "你好你好你好你好你好你好", {}},
      {"in its middle", R"(<Input width="200"/>)", "你好你好你好你好你好你好", {"Left", "Left"}},
      {"in place of all", R"(<Input width="200"/>)", "你好你好你好你好你好你好", {"Left Ctrl+A"}},
      {"as a password", R"(<Input width="200" password="true"/>)", "12345678901234567890", {}},
      {"on lines", R"(<Input width="200" height="80"/>)", "你好你好你好你好你好你好你好你好你好你好你好你好", {}},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.what);
    const auto panel = Show(test.xml);
    panel->Get<TextInput>()->SetFocus(true);
    Type(test.text);
    for (const char* key : test.keys) Key(key);
    const auto pictureAfter = [&](const std::vector<WindowEvent>& events) {
      for (const WindowEvent& event : events) GetWindow().Inject(event);
      Frame();
      return GetWindow().GetCanvas().ToImage();
    };
    // The order matters: the second picture has to be taken while the text is still being
    // composed. That it differs from the first shows that composing is drawn at all, as otherwise
    // the last check would say little.
    const Image before = pictureAfter({}), composed = pictureAfter({Composing("我們去")});
    EXPECT_FALSE(composed == before);
    EXPECT_TRUE(composed == pictureAfter({Composing(""), Typed("我們去")}));
    panel->DestroyNow();
  }
}

// A window may hand in composed text after the key or press that ended it. The text still belongs
// to the field that was being written in, and comes before what that key or press does.
TEST_F(WidgetsTest, WhatWasWrittenBeforeAPressOrEnterBelongsToIt) {
  const auto panel = Show(R"(<Column class="PanelDiary" gap="50"><Input name="field" submit="OnText"/>
                             <Input name="other"/></Column>)");
  const auto field = panel->Find("field")->Get<TextInput>(), other = panel->Find("other")->Get<TextInput>();
  const WindowEvent press{.kind = WindowEvent::TouchDown, .at = PixelsOf(other->GetObject())},
      release{.kind = WindowEvent::TouchUp, .at = press.at};
  const struct {
    const char *what, *composed;
    std::vector<WindowEvent> events;  // in one frame, as the window tells them
    const char *field, *other;
    std::vector<std::string> sent;
  } cases[] = {
      {"a key", "", {Pressed("A"), Typed("a"), press, release, Pressed("B"), Typed("b")}, "a", "b", {}},
      {"Backspace", "", {Typed("ab"), Pressed("Backspace"), press, release}, "a", "", {}},
      {"composed, then a press", "ni hao", {press, release, Typed("你好"), Composing("")}, "你好", "", {}},
      {"composed, then Enter", "ni hao", {Pressed("Return"), Typed("你"), Typed("好")}, "你好", "", {"你好"}},
      {"a mark, then Enter", "", {Pressed("Return"), Typed("！")}, "！", "", {"！"}},
      {"composed, then a key", "ni hao", {Pressed("1"), Typed("1"), Typed("你好")}, "你好1", "", {}},
      {"a nameless key", "", {Pressed("A"), Typed("a"), Typed("é"), Pressed("B"), Typed("b")}, "aéb", "", {}},
      {"a key, then composed", "", {Pressed("1"), Typed("1"), press, release, Composing("你")}, "1你", "", {}},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.what);
    // The field comes last in the list, so it is the one that keeps the focus when the events
    // arrive.
    for (const auto& input : {other, field}) input->SetText(""), input->SetFocus(true);
    GetWindow().Inject(Composing(test.composed));
    Frame();
    for (const WindowEvent& event : test.events) GetWindow().Inject(event);
    // More than one frame, as a press may be held back until the text before it has arrived.
    Frame(3);
    EXPECT_EQ(field->Text(), test.field);
    EXPECT_EQ(other->Text(), test.other);
    EXPECT_EQ(Told(), test.sent);
  }
}

TEST_F(WidgetsTest, APressWaitsForNoKeysWhenNobodyWrites) {
  const auto panel = Show(R"(<Object size="200" class="Feeler TouchArea"/>)");
  // A key that no text follows mustn't hold up the press while no field has the focus.
  GetWindow().Inject(Pressed("W"));
  Down(PixelsOf(*panel));
  EXPECT_THAT(Told(), ElementsAre("press"));
}

// A field that loses the focus takes what is being composed in it at once. The window may hand in
// the same text later, which then must neither be doubled nor land in the field that has the focus
// by then.
TEST_F(WidgetsTest, AFieldThatIsLeftTakesWhatIsBeingComposed) {
  // These stand outside the loop because the ways of leaving below hold references to them; each
  // case fills them anew.
  Ref<Object> panel;
  Ref<TextInput> field, other;
  const auto comes = [&](const std::vector<WindowEvent>& events) {
    for (const WindowEvent& event : events) GetWindow().Inject(event);
    Frame();
  };
  const auto next = [&] { other->SetFocus(true); };
  const auto away = [&] { comes({{.kind = WindowEvent::FocusLost}, Typed("你好")}); };
  const auto send = [&] {
    Down(PixelsOf(*panel->Find("send")));
    // Checked between press and release, so whoever handles the click already finds the whole
    // text.
    EXPECT_EQ(field->Text(), "ta你好nk") << "before the button acts";
    Up(PixelsOf(*panel->Find("send")));
  };
  const struct {
    const char *what, *composed;
    std::function<void()> leave;
    std::vector<WindowEvent> then;  // as soon as the other field has the cursor
    const char *left, *other;
  } cases[] = {
      {"handed in, too", "你好", send, {Composing(""), Typed("你好"), Composing("")}, "ta你好nk", ""},
      {"and typed again", "你好", next, {Typed("你好"), Typed("你好")}, "ta你好nk", "你好"},
      {"for another place in it", "你好", [&] { Tap(PixelsOf(field->GetObject())); }, {Typed("你好")}, "ta你好nk", ""},
      {"in pieces, longer than the field", "你好你好嗎", next, {Typed("你好你"), Typed("好嗎")}, "ta你好你nk", ""},
      {"never handed in, composed again", "你好", next, {Composing("你好"), Typed("你好")}, "ta你好nk", "你好"},
      {"never handed in, typed by a key", "n", next, {Pressed("N"), Typed("n")}, "tannk", "n"},
      {"never handed in, picked later", "你好", [&] { next(), Pass(1); }, {Typed("你好")}, "ta你好nk", "你好"},
      {"in another window", "你好", away, {}, "ta你好nk", ""},
      {"hidden", "你好", [&] { field->GetObject().SetActive(false), Frame(); }, {Typed("你好")}, "ta你好nk", ""},
      {"switched off", "你好", [&] { field->SetEnabled(false); }, {Typed("你好")}, "tank", ""},
      {"destroyed", "你好", [&] { field->GetObject().DestroyNow(); }, {Typed("你好")}, "", ""},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.what);
    panel = Show(R"(<Column gap="50"><Input name="field" limit="7"/><Input name="other"/>
                    <Object size="50" name="send" class="TouchArea"/></Column>)");
    field = panel->Find("field")->Get<TextInput>();
    other = panel->Find("other")->Get<TextInput>();
    field->SetFocus(true);
    Type("tank");
    // The cursor goes between "ta" and "nk", so that the place where composed text lands is tested
    // as well.
    for (int i = 0; i < 2; ++i) Key("Left");
    comes({Composing(test.composed)});
    test.leave();
    next();
    comes(test.then);
    EXPECT_EQ(field ? field->Text() : "", test.left);
    EXPECT_EQ(other->Text(), test.other);
    panel->DestroyNow();
  }
}

TEST_F(WidgetsTest, FramesKeepTouchesFromWhatIsBehindThem) {
  // The ground fills the screen behind everything and tells "send" when a touch reaches it, so an
  // empty list means that something in front kept the tap.
  const auto ground = Show(R"(<Object class="PanelDiary" width="100%" height="100%" click="OnSend"/>)");
  ground->Get<Panel>()->depth = -1;
  const std::pair<const char*, std::vector<std::string>> cases[] = {
      {R"(<Window><Label literal="text"/></Window>)", {}},
      {R"(<Object size="600"><Row skin="hud" size="300"/></Object>)", {}},
      {R"(<Sprite sprite="backdrop" size="300"><Label literal="text"/></Sprite>)", {}},
      {R"(<Object class="PanelDiary" click="OnClose" width="100%" height="100%"><Card size="300"/></Object>)", {}},
      {R"(<Object class="PanelDiary" click="OnSender" size="400"><Card size="300"/></Object>)", {"panel(Clone)"}},
      {R"(<Object size="600" through="true"><Card size="300"/></Object>)", {"send"}},
      {R"(<Label literal="text"/>)", {"send"}},
      {R"(<Object size="900,600"><Window width="200" place="topLeft"/></Object>)", {"send"}},
      {R"(<Object size="900,600"><Window width="200" place="topLeft" modal="true"/></Object>)", {}},
  };
  for (const auto& [xml, expected] : cases) {
    const auto panel = Show(xml);
    Tap(PixelsOf(*ground));
    EXPECT_EQ(Told(), expected) << xml;
    if (panel) panel->Destroy();
  }
}

TEST_F(WidgetsTest, WhatPlayersWroteIsShownAsItStands) {
  const auto label = Show(R"(<Label overflow="free"/>)")->Get<Label>();
  TextStyle plain = Style::GetText("text");
  plain.markup = false;
  // The brackets put around each text are what makes it dangerous: "ff0000" becomes "[ff0000]",
  // which would be read as a colour and vanish. The label reads markup and the plain style
  // doesn't, so equal sizes mean that every character is shown.
  for (const std::string written : {"[ff0000]System[-]", "[[-]-]", "ff0000", "-", "00ff00]GM", "##OK", "@@{}", "Ash"}) {
    label->SetText("[" + Verbatim(written) + "]");
    EXPECT_EQ(label->PrintedSize(), TextLayout("[" + written + "]", plain).GetSize()) << written;
    EXPECT_EQ(StripMarkup(label->Text()), label->Text());
  }
}

TEST_F(WidgetsTest, AScrollAreaFollowsTheFingerAndComesBack) {
  std::string rows;
  for (int i = 0; i < 20; ++i) {
    rows += fmt::format(R"(<ListRow name="{}" click="OnSender"><Label literal="row"/></ListRow>)", i);
  }
  auto panel = Show(R"(<Column class="PanelDiary" size="500,400"><List grow="1">)" + rows + "</List></Column>");
  auto area = panel->Below<ScrollArea>();
  const Vec2 middle = PixelsOf(*panel);
  const auto offset = [&] { return area->GetObject().Position().y; };

  Down(middle);
  Move(middle + Vec2{0, -75});  // 80 units up
  EXPECT_NEAR(offset(), 80, 0.1f);
  Frame(5);
  Up(middle + Vec2{0, -75});
  Frame(5);
  EXPECT_NEAR(offset(), 80, 0.1f) << "a finger that rested gives no momentum";
  // A finger that has dragged the list clicks no row.
  EXPECT_THAT(Told(), ElementsAre());

  Tap(middle);
  // The middle is 200 units below the top of the view, and the list has moved up by 80: 280 / 58
  // is between 4 and 5, which is the row named 4.
  EXPECT_THAT(Told(), ElementsAre("4"));

  Down(middle);
  Move(middle + Vec2{0, 200});
  // The list may be pulled beyond its start while the finger holds it, and comes back after the
  // release.
  EXPECT_LT(offset(), 0);
  Up(middle + Vec2{0, 200});
  Frame(40);
  EXPECT_NEAR(offset(), 0, 0.6f);

  Down(middle);
  Move(middle + Vec2{0, 200});
  Frame(5);
  Up(middle + Vec2{0, 200});
  Frame(40);
  EXPECT_NEAR(offset(), 0, 0.6f) << "nor does it leave the list beyond its end";

  Wheel(middle, -100);
  // Twenty rows of 58 less the height that is visible is as far as the list goes, however far the
  // wheel is turned.
  EXPECT_NEAR(offset(), 20 * 58 - area->GetObject().Get<Panel>()->clipSize.y, 3);
  area->ResetPosition();
  EXPECT_NEAR(offset(), 0, 0.1f);

  Wheel(middle, -100);
  // The three rows left are 174 units high and fit in the view, so the only place to stand is 0.
  // No frame is run: Reposition() has to see to it.
  for (int i = 3; i < 20; ++i) panel->FindDeep(std::to_string(i))->SetActive(false);
  panel->Below<Grid>()->Reposition();
  EXPECT_NEAR(offset(), 0, 0.6f) << "what is left of a list stays in sight";

  const auto showFrom3 = [&](bool isShown) {
    for (int i = 3; i < 20; ++i) panel->FindDeep(std::to_string(i))->SetActive(isShown);
    panel->Below<Grid>()->Reposition();
  };
  showFrom3(true);
  Wheel(middle, -100);
  Down(middle);
  // While the finger is down the list is held, so the correction has to come with the release.
  showFrom3(false);
  Up(middle);
  Frame();
  EXPECT_NEAR(offset(), 0, 0.6f) << "also when a finger held it meanwhile";
}

TEST_F(WidgetsTest, APageThatBecomesShorterStaysInSight) {
  auto panel = Show(R"(<Column size="500,400"><Scroll grow="1"><Column width="100%">
                       <Sprite name="first" sprite="steel" size="100,300"/><Sprite name="second" sprite="steel" size="100,900"/>
                       </Column></Scroll></Column>)");
  Wheel(PixelsOf(*panel), -100);
  const auto area = panel->Below<ScrollArea>();
  EXPECT_GT(area->GetObject().Position().y, 700);
  // Unlike the grid above, nobody tells this column to arrange itself: the 300 that are left fit
  // in the view, and the page has to come back within the frames that follow.
  panel->FindDeep("second")->SetActive(false);
  Frame(2);
  EXPECT_NEAR(area->GetObject().Position().y, 0, 0.6f);
}

}  // namespace
}  // namespace engine
