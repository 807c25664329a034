// Draws the client's whole visual language, so that a change of style can be judged at a glance:
//   draw_sheet FOLDER [SCALE]
// writes palette.png, widgets.png, icons.png, people.png and screen.png there.

#include <fmt/format.h>

#include <filesystem>

#include "base/log.hpp"
#include "engine/draw/canvas.hpp"
#include "engine/draw/color.hpp"
#include "engine/draw/style.hpp"

using namespace engine;

namespace {

// Which point of a text the given x stands for: its left edge, its middle or its right edge.
enum class From { Left, Center, Right };

// A canvas with the drawing helpers that the sheets share. Each derived sheet draws everything in
// its constructor, so a constructed one is ready for Save. Places and sizes are given in unscaled
// units throughout.
class Sheet {
 public:
  // The pixel size is cut to whole numbers: at a scale of 0.9375, 1365 by 768 units become 1279 by
  // 720 pixels. _width and _height stay unscaled, since the sheets compute their layout from them.
  Sheet(float width, float height, float scale)
      : _canvas(int(width * scale), int(height * scale)), _width(width), _height(height) {
    // Set before a derived constructor draws, so that none of them has to multiply by the scale.
    _canvas.SetTransform(Affine::Scale(scale, scale));
    _canvas.Clear(Style::GetColor("slate-deep"));
  }

  void Save(const std::filesystem::path& file) { _canvas.ToImage().SavePng(file); }

 protected:
  /// Draws a text with `at` at its left, middle or right, and gives its width.
  float Text(std::string_view text, const TextStyle& style, Vec2 at, From from = From::Left) {
    const TextLayout layout(text, style);
    const Vec2 size = layout.GetSize();
    // A text 100 wide at x = 300 starts at 300 for Left, 250 for Center and 200 for Right. The y
    // is its top in each case.
    _canvas.Draw(layout, {at.x - size.x * (from == From::Left ? 0 : from == From::Center ? 0.5f : 1), at.y});
    return size.x;
  }
  float Text(std::string_view text, const char* style, Vec2 at, From from = From::Left) {
    return Text(text, Style::GetText(style), at, from);
  }

  /// A text in the middle of a widget's height.
  void TextIn(const Rect& r, std::string_view text, const TextStyle& style, From from = From::Center,
              float padding = 0) {
    // Measured here for the height alone; Text lays it out again and handles the horizontal shift.
    const Vec2 size = TextLayout(text, style).GetSize();
    // The padding keeps the text off the edge it is aligned to, so Center ignores it.
    const float x = from == From::Left ? r.x + padding : from == From::Center ? r.x + r.width / 2 : Right(r) - padding;
    Text(text, style, {x, r.y + (r.height - size.y) / 2}, from);
  }

  void Sprite(const char* name, const Rect& r, const Look& look = {}) { _canvas.Draw(Style::GetSprite(name), r, look); }
  // The tint may be a colour's name, such as "brass-pale", or hex digits like the default.
  void Icon(const std::string& name, const Rect& r, const char* tint = "ffffff") {
    _canvas.Draw(Style::GetSprite(name), r, {.tint = Style::GetColor(tint)});
  }

  void Button(const Rect& r, const char* skin, SkinState state, std::string_view text) {
    const Skin::State& look = Style::GetSkin(skin)[state];
    // A state may come without a sprite; then just its text is drawn.
    if (look.sprite) _canvas.Draw(*look.sprite, r);
    // The shift moves the text but not the sprite, which stays at r.
    TextIn({r.x + look.shift.x, r.y + look.shift.y, r.width, r.height}, text, look.text);
  }

  Canvas _canvas;
  float _width, _height;
};

// Swatches of the named colours in a grid, and below them a sample line in each text style.
struct PaletteSheet : Sheet {
  explicit PaletteSheet(float scale) : Sheet(1365, 1240, scale) {
    float x = 24, y = 20;
    for (const std::string& name : Style::Names(Style::Kind::Color)) {
      const Rect r = {x, y, 140, 46};
      // The negative inset lets the track stick out by 2 on each side, as a frame around the
      // swatch.
      Sprite("track", Inset(r, -2));
      _canvas.Rectangle(r, Style::GetColor(name));
      Text(name, "tiny", {x, y + 48});
      // Columns start at 24, 190 and so on up to 1186; the next would be 1352, beyond the limit of
      // 1215, so a row holds eight. The 140 wide swatch at 1186 ends at 1326, still on the sheet.
      if ((x += 166) > _width - 150) x = 24, y += 78;
    }
    // Gets past the last row of swatches and the names below them. After an exactly full row the
    // gap is larger, since y has moved on by 78 already.
    y += 100;
    for (const std::string& name : Style::Names(Style::Kind::Text)) {
      const TextStyle& style = Style::GetText(name);
      // Styles for paper have dark letters that would be lost on the sheet's dark ground, so these
      // samples get a strip of paper, drawn before the text.
      const bool isDark = name.starts_with("paper") || name.ends_with(".dark");
      // One letter is enough to measure the line, as the sample has no line breaks. The height
      // also sets the distance to the next sample.
      const float height = TextLayout("X", style).GetSize().y;
      if (isDark) Sprite("card.paper", {170, y - 1, 1080, height + 2});
      Text(fmt::format("{} {}", name, style.size), "tiny", {24, y + height / 2 - 10});
      // Mixes Latin letters, digits, punctuation and Chinese, so that each style shows how they
      // sit together on one line.
      Text("Panzer Division 3,450 / 12,000 — Attack at dawn!  裝甲師 第三軍團 拂曉進攻", style, {180, y});
      y += height + 6;
    }
  }
};

// Widgets in use: a mock window on the left, and on the right the button states, cards and small
// pieces.
struct WidgetSheet : Sheet {
  explicit WidgetSheet(float scale) : Sheet(1365, 768, scale) {
    Window({40, 24, 820, 720});
    Side({900, 24, 440, 720});
  }

  void Window(const Rect& w) {
    Sprite("window", w);
    Sprite("titlebar", {w.x, w.y, w.width, 54});
    TextIn({w.x, w.y, w.width, 54}, "ARMY STAFF  參謀部", Style::GetText("title"));
    const char* tabs[] = {"Divisions", "部隊編制", "Supply", "Orders"};
    // For the window at {40, 24, 820, 720} this is {64, 146, 772, 574}, which leaves a margin of
    // 24 at the left, right and bottom.
    const Rect body = {w.x + 24, w.y + 122, w.width - 48, w.height - 146};
    for (int i = 0; i < 4; i++) {
      const Rect r = {w.x + 36 + i * 142.f, w.y + 79, 136, 44};
      Button(r, i == 0 ? "tab.on" : "tab", i == 3 ? SkinState::Disabled : SkinState::Normal, tabs[i]);
    }
    // Drawn after the tabs, which reach to w.y + 123 while the panel begins at w.y + 122, so it
    // covers their lowest unit.
    Sprite("panel", body);
    const char* names[] = {"1st Armoured Division", "第二步兵師", "7th Artillery Brigade", "5th Fighter Wing",
                           "3rd Engineers"};
    const char* icons[] = {"unit-armour", "unit-infantry", "unit-artillery", "unit-fighter", "unit-engineers"};
    const char* fills[] = {"fill.good", "fill", "fill.danger", "fill.info", "fill"};
    const float parts[] = {0.86f, 0.6f, 0.22f, 0.7f, 0.45f};
    for (int i = 0; i < 5; i++) {
      // Rows are 58 high at a distance of 60, which leaves gaps of 2. They end 18 before the
      // panel's right edge, where the scroll bar needs 12.
      const Rect r = {body.x + 8, body.y + 8 + i * 60.f, body.width - 26, 58};
      // Row 1 is the selected one; of the others, row 3 gets "row" and rows 0, 2 and 4 get
      // "row.odd".
      Sprite(i == 1 ? "row.selected" : i % 2 ? "row" : "row.odd", r);
      Icon(icons[i], {r.x + 14, r.y + 8, 42, 42});
      TextIn(r, names[i], Style::GetText("text"), From::Left, 70);
      const Rect track = {r.x + 330, r.y + 21, 200, 16};
      Sprite("track", track);
      // The inset leaves a rim of the track visible. The fill keeps the full rectangle and is cut
      // by its share, so 0.22 shows the first 22 percent.
      Sprite(fills[i], Inset(track, 2), {.fill = {FillShape::Horizontal, parts[i]}});
      TextIn(r, fmt::format("{:.0f}%", parts[i] * 100), Style::GetText("small"), From::Left, 542);
      Button({Right(r) - 130, r.y + 9, 118, 40}, "button", i == 2 ? SkinState::Disabled : SkinState::Normal,
             i % 2 ? "派遣" : "Dispatch");
    }
    Sprite("scroll", {Right(body) - 12, body.y + 8, 6, 130});
    // The five rows end at body.y + 306, so the controls start 20 below, with the divider in
    // between.
    float y = body.y + 326;
    Sprite("divider.brass", {body.x + 20, y - 12, body.width - 40, 2});
    Text("Amount", "label", {body.x + 16, y + 8});
    const Rect slider = {body.x + 90, y + 10, 250, 16};
    Sprite("track", slider);
    Sprite("fill", Inset(slider, 2), {.fill = {FillShape::Horizontal, 0.6f}});
    // The knob is 32 wide, so its middle lies at slider.x + 150, which is 0.6 of 250 and thus the
    // end of the fill. It has to move along when that share changes.
    Sprite("knob", {slider.x + 134, y + 2, 32, 32});
    Sprite("input", {body.x + 370, y - 4, 170, 44});
    TextIn({body.x + 370, y - 4, 170, 44}, "1,250", Style::GetText("text"), From::Left, 12);
    Sprite("input.focus", {body.x + 552, y - 4, 204, 44});
    TextIn({body.x + 552, y - 4, 204, 44}, "Name of the army…", Style::GetText("hint"), From::Left, 12);
    y += 60;
    Sprite("checkbox.on", {body.x + 16, y, 30, 30});
    Text("Night march", "text", {body.x + 54, y + 1});
    Sprite("checkbox", {body.x + 180, y, 30, 30});
    Text("隱蔽行軍", "text", {body.x + 218, y + 1});
    Sprite("switch.on", {body.x + 330, y - 1, 64, 32});
    Sprite("switch", {body.x + 406, y - 1, 64, 32});
    for (int i = 0; i < 6; i++) {
      const Rect r = {body.x + 16 + i * 76.f, y + 52, 68, 68};
      // Slots are numbered from 1 to 6, while i starts at 0.
      Sprite(fmt::format("slot.{}", i + 1).c_str(), r);
      const char* goods[] = {"steel", "food", "oil", "rubber", "money", "medal"};
      Icon(goods[i], Inset(r, 11));
      Text(fmt::format("×{}", (i + 1) * 12), "count", {Right(r) - 5, Bottom(r) - 24}, From::Right);
    }
    Button({Right(body) - 282, Bottom(body) - 62, 128, 48}, "button", SkinState::Normal, "Cancel");
    Button({Right(body) - 144, Bottom(body) - 62, 130, 48}, "button.primary", SkinState::Normal, "Attack  進攻");
    Icon("close", {Right(w) - 46, w.y + 14, 28, 28}, "brass-pale");
  }

  // The three button skins, each in its four states, then cards, a paper with running text, and
  // single pieces.
  void Side(const Rect& s) {
    const SkinState states[] = {SkinState::Normal, SkinState::Hover, SkinState::Pressed, SkinState::Disabled};
    const char* names[] = {"Normal", "Hover", "Pressed", "Disabled"};
    const char* skins[] = {"button.primary", "button", "button.danger"};
    for (int k = 0; k < 3; k++) {
      for (int i = 0; i < 4; i++) Button({s.x + i * 110.f, s.y + k * 60.f, 102, 48}, skins[k], states[i], names[i]);
    }
    const Rect card = {s.x, s.y + 190, 215, 150};
    Sprite("card", card);
    Text("Tank factory", "heading", {card.x + 14, card.y + 10});
    Text("Level 12 · 戰車工廠", "small", {card.x + 14, card.y + 40});
    Icon("unit-factory", {card.x + 14, card.y + 74, 60, 60});
    Icon("steel", {card.x + 90, card.y + 80, 24, 24});
    Text("2,400", "value", {card.x + 120, card.y + 78});
    Icon("clock", {card.x + 90, card.y + 110, 24, 24}, "text-dim");
    Text("01:24:10", "small", {card.x + 120, card.y + 110});
    // Sticks out of the card by 10 at the top and at the right, so it is drawn after the card.
    Sprite("badge", {Right(card) - 18, card.y - 10, 28, 28});
    TextIn({Right(card) - 18, card.y - 10, 28, 28}, "3", Style::GetText("badge"));
    const Rect selected = {s.x + 225, s.y + 190, 215, 150};
    Sprite("card.selected", selected);
    Text("Selected card", "heading", {selected.x + 14, selected.y + 10});
    Text("The one that is chosen", "small", {selected.x + 14, selected.y + 40});
    const Rect paper = {s.x, s.y + 356, 440, 190};
    Sprite("card.paper", paper);
    // Lines break at 404, which leaves 18 free on both sides of the paper.
    const TextBox wrap = {paper.width - 36, 0, Overflow::Grow};
    // A copy, so that the dark ink doesn't change the shared style for later texts.
    TextStyle heading = Style::GetText("heading");
    heading.color = Style::GetColor("paper-ink");
    _canvas.Draw(TextLayout("ORDER OF THE DAY  作戰命令", heading), {paper.x + 18, paper.y + 12});
    // The bracketed hex digits colour the text up to [-], so this also shows colour within a
    // wrapped paragraph in both scripts.
    _canvas.Draw(
        TextLayout(
            "The 1st Armoured Division advances along the coast road and takes the harbour before [8f2f22]06:00[-]. "
            "第一裝甲師沿海岸公路前進，於[8f2f22]六時[-]前佔領港口。",
            Style::GetText("paper"), wrap),
        {paper.x + 18, paper.y + 46});
    const Rect tip = {s.x, s.y + 562, 300, 44};
    Sprite("tip", tip);
    TextIn(tip, "A tip: hold to see more", Style::GetText("small"));
    Sprite("focus", {s.x + 330, s.y + 562, 44, 44});
    Text("9,999,999", "number", {s.x, s.y + 620});
    Text("VICTORY 勝利", "display", {s.x, s.y + 646});
  }
};

// Each icon in a large and a small size above its name.
struct IconSheet : Sheet {
  explicit IconSheet(float scale) : Sheet(1365, 1160, scale) {
    float x = 20, y = 20;
    int number = 0;
    for (const std::string& name : Style::Names(Style::Kind::Icon)) {
      const char* sides[] = {"own", "ally", "enemy", "neutral"};
      // The number goes up for unit icons alone, so they take the four sides in turn, however many
      // other icons lie between them.
      const char* tint = name.starts_with("unit-") ? sides[number++ % 4] : "ffffff";
      Icon(name, {x + 12, y, 64, 64}, tint);
      // Ends at y + 64 like the large one, so both stand on the same line.
      Icon(name, {x + 80, y + 36, 28, 28}, tint);
      Text(name, "tiny", {x + 55, y + 68}, From::Center);
      // Eleven icons fit: the last starts at 1220, and the next would be at 1340, beyond 1255.
      if ((x += 120) > _width - 110) x = 20, y += 104;
    }
  }
};

/// Portraits, badges and insignia, large and as small as lists show them.
struct PeopleSheet : Sheet {
  explicit PeopleSheet(float scale) : Sheet(1365, 980, scale) {
    float x = 20, y = 20;
    for (const std::string& name : Style::Names(Style::Kind::Sprite)) {
      const char* kinds[] = {"role_icon_", "officer_", "gang_Badge_", "rank-"};
      // Skipped before x moves on, so other sprites leave no gaps in the grid.
      if (std::ranges::none_of(kinds, [&](const char* kind) { return name.starts_with(kind); })) continue;
      Sprite(name.c_str(), {x, y, 128, 128});
      Sprite(name.c_str(), {x + 100, y + 132, 28, 28});
      Text(name, "tiny", {x, y + 158});
      // Nine to a row: the ninth starts at 1204 and ends at 1332.
      if ((x += 148) > _width - 130) x = 20, y += 192;
    }
  }
};

/// A lobby as it might be, to see the pieces at work.
struct ScreenSheet : Sheet {
  // One unit wider than the other sheets, so that the default scale gives 1280 by 720 pixels.
  explicit ScreenSheet(float scale) : Sheet(1366, 768, scale) {
    Sprite("backdrop", {0, 0, _width, _height});
    Sprite("hud", {0, 0, _width, 56});
    Sprite("round", {14, 6, 80, 80});
    Icon("officers", {32, 22, 44, 44}, "brass-pale");
    Text("Field Marshal  陸軍元帥", "heading", {106, 10});
    const Rect level = {106, 64, 170, 14};
    Sprite("track", level);
    Sprite("fill", Inset(level, 2), {.fill = {FillShape::Horizontal, 0.7f}});
    const std::pair<const char*, const char*> goods[] = {
        {"money", "1,284,500"}, {"steel", "86,200"}, {"oil", "42,010"}, {"food", "120,400"}, {"diamonds", "3,250"}};
    float x = 420;
    for (auto [icon, amount] : goods) {
      // The chip starts 14 to the right of its icon, which is drawn afterwards and overlaps its
      // left end. Amounts are aligned to the right, so their length doesn't matter.
      Sprite("chip", {x + 14, 11, 142, 34});
      Icon(icon, {x, 9, 38, 38});
      TextIn({x + 14, 11, 142, 34}, amount, Style::GetText("number.small"), From::Right, 12);
      x += 172;
    }
    Icon("settings", {_width - 50, 12, 32, 32}, "text");

    const char* menu[][2] = {{"battle", "Battle"}, {"officers", "Officers"}, {"technology", "Research"},
                             {"policy", "Policy"}, {"alliance", "Alliance"}, {"missions", "Missions"},
                             {"store", "Store"},   {"ranks", "Ranks"}};
    for (int i = 0; i < 8; i++) {
      const Rect r = {40 + i * 108.f, _height - 120, 96, 96};
      // The first tile is shown as chosen and the fourth as hovered, to have these looks beside
      // the plain one.
      Sprite(i == 0 ? "tile.on" : i == 3 ? "tile.hover" : "tile", r);
      Icon(menu[i][0], {r.x + 25, r.y + 12, 46, 46}, i == 0 ? "brass-pale" : "text");
      TextIn({r.x, r.y + 62, r.width, 26}, menu[i][1], Style::GetText("tile"));
    }
    // 40 + 5 * 108 is the left of the sixth tile. The badge sticks out 10 beyond its right and top
    // edges, and must follow when the tiles are moved.
    Sprite("badge", {40 + 5 * 108 + 78, _height - 130, 28, 28});
    TextIn({40 + 5 * 108 + 78, _height - 130, 28, 28}, "2", Style::GetText("badge"));
    Button({_width - 280, _height - 108, 240, 72}, "button.primary", SkinState::Normal, "TO BATTLE  出戰");

    const Rect mission = {_width - 340, 110, 300, 190};
    Sprite("card.paper", mission);
    TextStyle heading = Style::GetText("heading");
    heading.color = Style::GetColor("paper-ink");
    Text("Operation Sandstorm", heading, {mission.x + 18, mission.y + 12});
    _canvas.Draw(TextLayout("Hold the [8f2f22]airfield[-] until the relief arrives. 守住機場，等待援軍。",
                            Style::GetText("paper"), {264, 0, Overflow::Grow}),
                 {mission.x + 18, mission.y + 46});
    const char* units[] = {"unit-armour", "unit-infantry", "unit-artillery", "unit-fighter", "unit-cruiser"};
    const Vec2 places[] = {{560, 290}, {620, 380}, {470, 330}, {690, 210}, {800, 110}};
    const Vec2 enemies[] = {{1010, 400}, {1080, 500}, {960, 560}};
    for (int i = 0; i < 5; i++) Icon(units[i], {places[i].x, places[i].y, 44, 44}, "own");
    // The enemies reuse the first three unit icons; the tint tells the sides apart.
    for (int i = 0; i < 3; i++) Icon(units[i], {enemies[i].x, enemies[i].y, 44, 44}, "enemy");
    // 383 on either side of 600 centres it on the width of 1366.
    Sprite("toast", {383, 560, 600, 48});
    TextIn({383, 560, 600, 48}, "The 3rd Army has taken the harbour  第三軍團佔領港口", Style::GetText("toast"));
    Sprite("bubble", {40, 500, 250, 54});
    TextIn({40, 500, 250, 54}, "Need fuel at the front!", Style::GetText("text"), From::Left, 24);
  }
};

}  // namespace

int main(int count, char** arguments) {
  if (count < 2) {
    fmt::print(stderr, "usage: draw_sheet FOLDER [SCALE]\n");
    return 2;
  }
  const std::filesystem::path folder = arguments[1];
  // A scale that isn't a number is read as 0 and raised to 0.1, as are negative ones, so the
  // canvas keeps a usable size.
  const float scale = count > 2 ? std::max(0.1f, std::strtof(arguments[2], nullptr)) : 0.9375f;
  const bool isDone = base::Guard("draw_sheet", [&] {
    std::filesystem::create_directories(folder);
    // Has to come before the first sheet, whose constructor already asks for colours. The path is
    // relative to the working folder.
    Style::Load("assets");
    // Each sheet is a temporary that draws, is saved and is gone before the next begins.
    PaletteSheet(scale).Save(folder / "palette.png");
    WidgetSheet(scale).Save(folder / "widgets.png");
    IconSheet(scale).Save(folder / "icons.png");
    PeopleSheet(scale).Save(folder / "people.png");
    ScreenSheet(scale).Save(folder / "screen.png");
  });
  return isDone ? 0 : 1;
}
