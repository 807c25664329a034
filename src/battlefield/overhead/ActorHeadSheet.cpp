/*
 * Chooses which heads over actors get room on the screen and paints them. Late runs Choose about
 * every quarter second of game time, or sooner after ChooseSoon: TakeCandidates collects and ranks
 * the heads in view, and a ScreenRoom grid then decides who fits. The result is _shown, indices
 * into _entries in painting order. Draw walks that list and projects the anchors anew, so heads
 * follow the camera between two choices. Choosing counts y upwards from the bottom of the screen
 * and painting counts it downwards, so AnchorOf negates it.
 */
#include "battlefield/overhead/ActorHeadSheet.hpp"

#include <algorithm>

#include "battlefield/actors/Actor.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/overhead/PanelActorHead.hpp"
#include "city/bubbles/BubbleEventManager.hpp"
#include "city/bubbles/PanelBubble.hpp"
#include "engine/draw/canvas.hpp"
#include "engine/draw/style.hpp"
#include "engine/motion/curve.hpp"
#include "engine/ui/screen.hpp"

namespace kx {
namespace {

constexpr Vec2 USUAL_PLATE{36, 18};
constexpr Vec2 PROGRESS{84, 9};

/// Which parts of the screen, and of a rim around it, are taken.
class ScreenRoom {
 public:
  static constexpr float RIM = 120;  ///< what may come into view before the next choice

  explicit ScreenRoom(Vec2 screen)
      : _columns(Cell(screen.x + RIM) + 1), _rows(Cell(screen.y + RIM) + 1), _isTaken(_columns * _rows) {}

  bool IsFree(Vec2 middle, Vec2 size) const {
    bool isFree = true;
    EachCell(middle, size, [&](size_t cell) { isFree = isFree && !_isTaken[cell]; });
    return isFree;
  }
  void Take(Vec2 middle, Vec2 size) {
    EachCell(middle, size, [&](size_t cell) { _isTaken[cell] = true; });
  }

 private:
  static constexpr float CELL = 6;
  // Shifted by RIM, so that -120 falls into cell 0 and 0 into cell 20. What lies further out is
  // clamped first, because a negative float must not be cast to size_t.
  static size_t Cell(float units) { return static_cast<size_t>(std::max(units + RIM, 0.f) / CELL); }

  // The cell that holds the upper edge is left out: a width of 36 around 100 runs from 82 to 118
  // and visits columns 33 to 38. A box that lies beyond the grid, or within a single cell, visits
  // nothing and so counts as free.
  template <class Visit>
  void EachCell(Vec2 middle, Vec2 size, const Visit& visit) const {
    const Vec2 low = middle - size / 2, high = middle + size / 2;
    const size_t right = std::min(Cell(high.x), _columns), top = std::min(Cell(high.y), _rows);
    for (size_t row = Cell(low.y); row < top; ++row) {
      for (size_t column = Cell(low.x); column < right; ++column) visit(row * _columns + column);
    }
  }

  // These have to be declared before _isTaken, whose size is computed from them in the
  // constructor.
  size_t _columns, _rows;
  std::vector<uint8_t> _isTaken;
};

/// How much is left free around a plate when so many heads are in view.
float GapBetweenPlates(size_t heads) {
  // Up to 60 heads need no gap, 330 get half of the widest one, 22, and from 600 on it stays at
  // 44.
  constexpr float FEW = 60, MANY = 600, WIDEST = 44;
  return WIDEST * std::clamp((static_cast<float>(heads) - FEW) / (MANY - FEW), 0.f, 1.f);
}

constexpr float BADGE = 14;  ///< a side of it

const Sprite* BadgeOf(const PanelActorHead::Contents& contents) {
  return contents.gangIcon.empty() ? nullptr : Style::FindSprite(contents.gangIcon);
}

Vec2 PlateSizeOf(const PanelActorHead::Contents& contents) {
  constexpr float PADDING = 5, NARROWEST = 24;
  // A text 21.3 wide gives 22 + 10 = 32, or 46 with a badge. A text of 10 would give 20 and is
  // widened to 24.
  const float text = std::ceil(contents.countText.GetSize().x) + 2 * PADDING;
  return {std::max(NARROWEST, text) + (BadgeOf(contents) ? BADGE : 0), USUAL_PLATE.y};
}

/// What stands on this point.
Rect BoxOn(Vec2 foot, Vec2 size) {
  // Here y grows downwards. A foot at 100 and a height of 18 give a box from 81 to 99, which
  // leaves one unit free below it.
  return {std::round(foot.x - size.x / 2), std::round(foot.y - size.y - 1), size.x, size.y};
}

/// Where bubbles hide what stands behind them.
ScreenRoom RoomBesideBubbles(Vec2 screen) {
  ScreenRoom room(screen);
  const auto events = BubbleEventManager::Instance();
  for (const Vec3& place : events ? events->BubblePlaces() : std::vector<Vec3>()) {
    const Vec3 pixels = TerrainCamera::Instance()->WorldPosToScreen(place);
    const Vec2 foot = Vec2{pixels.x, pixels.y} * World::Current().Service<Screen>().UnitsPerPixel();
    // A positive z means that the place is in front of the camera; one behind it would otherwise
    // block room at a meaningless point.
    if (pixels.z > 0) room.Take(foot + Vec2{0, PanelBubble::HEIGHT}, {PanelBubble::SIZE, PanelBubble::SIZE});
  }
  return room;
}

/// Neighbouring sites are closer to each other than their texts are wide, and bubbles hover over the capital, so that
/// some have to stand higher.
float TakeRoomForSite(ScreenRoom& room, const ScreenRoom& besideBubbles, Vec2 foot, Vec2 size) {
  // With a height of 28 it climbs in steps of 7, up to 112. If nothing is free by then, the site
  // takes that last place all the same, since it has to be shown.
  constexpr float MOST_ROWS = 4;
  const float step = size.y / 4;
  float rise = 0;
  const auto middle = [&] { return foot + Vec2{0, rise + size.y / 2}; };
  // Bubbles are kept in a grid of their own, so that they push sites up but take no room from the
  // other heads.
  const auto isFree = [&] { return room.IsFree(middle(), size) && besideBubbles.IsFree(middle(), size); };
  while (!isFree() && rise < MOST_ROWS * size.y) rise += step;
  room.Take(middle(), size);
  return rise;
}

/// On the sheet, while the camera sees it.
std::optional<Vec2> AnchorOf(const PanelActorHead& head, const TerrainCamera& camera) {
  const float scale = World::Current().Service<Screen>().UnitsPerPixel();
  const Vec3 pixels = camera.WorldPosToScreen(head.Anchor());
  return pixels.z > 0 ? std::optional(Vec2{pixels.x * scale, -pixels.y * scale}) : std::nullopt;
}

}  // namespace

/// Piles the parts of a head up, from its anchor on.
class ActorHeadSheet::Painter {
 public:
  explicit Painter(Canvas& canvas) : _canvas(canvas) {}

  // The order of these calls is the order from bottom to top, since each part that is added moves
  // _foot up. A part that is missing leaves no hole.
  void Paint(const Entry& entry, Vec2 anchor) {
    const PanelActorHead::Contents& contents = entry.head->GetContents();
    _foot = anchor - Vec2{0, entry.rise};
    if (contents.hasPlate) Plate(contents);
    if (entry.head->IsProcessing()) Bar(entry);
    if (entry.hasIcons && !contents.icons.empty()) Icons(contents.icons);
    if (entry.head->GetPolicyIcon().texture) Policy(entry.head->GetPolicyIcon());
  }

 private:
  /// On top of what is there.
  Rect Add(Vec2 size) {
    const Rect box = BoxOn(_foot, size);
    _foot.y -= size.y + 1;
    return box;
  }

  /// Sprites are drawn anew for each size in pixels, so whatever moves keeps to one.
  void Icon(const Sprite& sprite, const Rect& box) {
    // Place and size are rounded separately, so the size in pixels doesn't change with the place.
    // At a scale of 1.5, a side of 14 is 21 pixels wherever the head moves.
    const float scale = _canvas.GetTransform().a;
    const auto pixels = [scale](float units) { return std::round(units * scale) / scale; };
    _canvas.Draw(sprite, {pixels(box.x), pixels(box.y), pixels(box.width), pixels(box.height)});
  }

  void Plate(const PanelActorHead::Contents& contents) {
    const Sprite* badge = BadgeOf(contents);
    const float left = badge ? BADGE : 0;
    const Vec2 text = contents.countText.GetSize();
    const Rect box = Add(PlateSizeOf(contents));
    const Color& color = contents.color;
    // The weights approximate how bright the eye sees each channel. A plate of (1, 0.8, 0.2) comes
    // to 0.8 and gets dark ink, one of (0.8, 0.1, 0.1) comes to 0.31 and doesn't.
    const bool isLight = 0.3f * color.r + 0.6f * color.g + 0.1f * color.b > 0.5f;
    _canvas.Draw(_plate, box, {.tint = color});
    if (badge) Icon(*badge, {box.x + 3, box.Center().y - BADGE / 2, BADGE, BADGE});
    // Moved by half a badge, the text is centred in what the badge leaves free of the plate.
    _canvas.Draw(contents.countText, box.Center() - text / 2 + Vec2{left / 2, 0}, isLight ? _ink : Color{});
  }

  void Bar(const Entry& entry) {
    auto [done, text] = entry.head->GetProgress();
    // Laying out text is spared while the string is the same. The layout has to be made before the
    // string is moved into the entry.
    if (text != entry.progress) {
      entry.progressText = TextLayout(text, Style::GetText("head.progress"));
      entry.progress = std::move(text);
    }
    const Rect track = Add(PROGRESS);
    _canvas.Rectangle(track, _ink);
    _canvas.Rectangle(Inset(track, 1), _track);
    _canvas.Rectangle({track.x + 1, track.y + 1, (track.width - 2) * done, track.height - 2}, _fill);
    const Rect line = Add(entry.progressText.GetSize());
    _canvas.Draw(entry.progressText, {line.x, line.y});
  }

  void Icons(const std::vector<std::string>& names) {
    constexpr float SIDE = 20;
    const Rect row = Add({SIDE * static_cast<float>(names.size()), SIDE});
    Rect box{row.x, row.y, SIDE, SIDE};
    for (const std::string& name : names) {
      Icon(_disc, box);
      // An icon without a sprite leaves its disc empty, but keeps its place in the row.
      if (const Sprite* icon = Style::FindSprite(name)) Icon(*icon, Inset(box, 3));
      box.x += SIDE;
    }
  }

  void Policy(const PanelActorHead::PolicyIcon& icon) {
    constexpr float SIDE = 40, RISE = 24;
    const float age = static_cast<float>(World::Current().GameTime() - icon.since) / PanelActorHead::POLICY_SECONDS;
    _foot.y -= RISE * Ease(Curve::QuadOut, std::min(age, 1.f));
    const Rect box = Add({SIDE, SIDE});
    // Opaque for the first two thirds of its time, then fading: at an age of 0.9 alpha is 0.3.
    // From 1 on it is invisible, even if the head still holds the texture.
    const Look look{.tint = {1, 1, 1, std::clamp(3 * (1 - age), 0.f, 1.f)}};
    _canvas.Draw(_disc, box, look);
    _canvas.Picture(icon.texture, Inset(box, 6), look);
  }

  Canvas& _canvas;
  const Sprite &_plate = Style::GetSprite("head.plate"), &_disc = Style::GetSprite("head.disc");
  const Color _ink = Style::GetColor("ink"), _track = Style::GetColor("slate-mid"),
              _fill = Style::GetColor("brass-light");
  Vec2 _foot;
};

COMPONENT(ActorHeadSheet) {}

Ref<Object> ActorHeadSheet::AddHead() {
  if (!_heads) _heads = Object::Create("PanelActorHead");
  const auto object = Object::Create("panelActorHead", _heads);
  // Entries are appended and not removed, which keeps the indices in _shown valid. The new head
  // waits for the next choice before it is drawn.
  _entries.push_back({object->Add<PanelActorHead>()});
  return object;
}

std::vector<Ref<PanelActorHead>> ActorHeadSheet::ShownHeads() const {
  std::vector<Ref<PanelActorHead>> heads;
  for (const size_t index : _shown) {
    // A head may have lost its actor since the last choice, which _shown doesn't learn of until
    // the next one.
    if (const auto& head = _entries[index].head; head && head->actor()) heads.push_back(head);
  }
  return heads;
}

void ActorHeadSheet::Late() {
  constexpr double PERIOD = 0.25;
  const double now = World::Current().GameTime();
  // Without a camera _nextChoice stays as it is, so that the choice is made in the first frame
  // that has one.
  if (now < _nextChoice || !TerrainCamera::Instance()) return;
  _nextChoice = now + PERIOD;
  Choose();
}

// The order of the claims matters twice: TakeCandidates sorts by it, and Choose paints everything
// up to Selected in front.
struct ActorHeadSheet::Candidate {
  enum Claim { Busy, Site, Selected, Held, New };  ///< troops and buildings with a progress bar come first
  size_t index;                                    ///< in `_entries`
  Vec2 place;
  Claim claim;
};

/// Those on the screen, the strongest claims first. No entry counts as shown afterwards.
std::vector<ActorHeadSheet::Candidate> ActorHeadSheet::TakeCandidates() {
  const TerrainCamera& camera = *TerrainCamera::Instance();
  const Screen& screen = World::Current().Service<Screen>();
  const Rect near = Inset({0, 0, screen.Width(), Screen::HEIGHT}, -ScreenRoom::RIM);
  std::vector<Candidate> candidates;
  for (size_t i = 0; i < _entries.size(); ++i) {
    const auto& head = _entries[i].head;
    // Read and cleared before any entry is skipped, so that a head which left the screen or lost
    // its actor comes back as New.
    const bool wasShown = std::exchange(_entries[i].isShown, false);
    _entries[i].rise = 0;
    if (!head || !head->actor()) continue;
    const Vec3 pixels = camera.WorldPosToScreen(head->Anchor());
    const Vec2 place = Vec2{pixels.x, pixels.y} * screen.UnitsPerPixel();
    const bool isFirst = head->IsSelect() && !PanelActorHead::isSelectAll;
    using enum Candidate::Claim;
    // The first match counts: a selected troop with a progress bar is Busy, not Selected.
    const auto claim = head->IsProcessing() ? (head->actor()->IsBuilding() ? Site : Busy)
                       : isFirst            ? Selected
                       : wasShown           ? Held
                                            : New;
    if (pixels.z > 0 && near.Contains(place)) candidates.push_back({i, place, claim});
  }
  // Stable, so that among equal claims the same heads come first at each choice and plates don't
  // take turns.
  std::ranges::stable_sort(candidates, {}, &Candidate::claim);
  return candidates;
}

void ActorHeadSheet::Choose() {
  const std::vector<Candidate> candidates = TakeCandidates();
  // Who has room keeps it at a smaller distance than it takes to get some, so that no plate flickers.
  constexpr Vec2 SLACK{12, 6}, PROGRESS_AND_TEXT{PROGRESS.x, 28};
  const float gap = GapBetweenPlates(candidates.size());
  const Vec2 wanted = USUAL_PLATE + Vec2{gap, gap};
  const Vec2 screen{World::Current().Service<Screen>().Width(), Screen::HEIGHT};
  ScreenRoom room(screen);
  const ScreenRoom besideBubbles = RoomBesideBubbles(screen);
  std::vector<Candidate> chosen;
  for (const Candidate& candidate : candidates) {
    // With no gap, a new head tests 30 x 15 units and the others 24 x 12, while each takes 36 x
    // 18. Side by side, that lets a new one in at a distance of about 33 and keeps an old one down
    // to about 30.
    const Vec2 slack = candidate.claim == Candidate::New ? SLACK / 2 : SLACK;
    Entry& entry = _entries[candidate.index];
    const bool isSite = candidate.claim == Candidate::Site;
    entry.isShown = isSite || room.IsFree(candidate.place, wanted - slack);
    if (!entry.isShown) continue;
    // The icons of others would cover a crowd or a fight.
    const Actor& actor = *entry.head->actor();
    entry.hasIcons = actor.IsSelected() || actor.IsMy() || (gap == 0 && !actor.HasState(MapObjState::ATTACK));
    if (isSite) {
      // The layout is the one that was last drawn, so a longer text widens the room at the choice
      // after it.
      const float width = std::max(PROGRESS_AND_TEXT.x, entry.progressText.GetSize().x);
      entry.rise = TakeRoomForSite(room, besideBubbles, candidate.place, {width, PROGRESS_AND_TEXT.y});
    } else {
      room.Take(candidate.place, wanted);
    }
    // The plate's room reaches 9 units above the place, and this box, 28 high around 23, starts
    // right there. It is taken without a test, so it holds off later candidates but doesn't cost
    // the troop its own place.
    if (candidate.claim == Candidate::Busy)
      room.Take(candidate.place + Vec2{0, (USUAL_PLATE.y + PROGRESS_AND_TEXT.y) / 2}, PROGRESS_AND_TEXT);
    chosen.push_back(candidate);
  }

  // False sorts before true, so the strong claims come last and are painted over the rest. Within
  // both groups the higher on the screen, which is further back, comes first.
  std::ranges::sort(chosen, {},
                    [](const Candidate& c) { return std::pair(c.claim <= Candidate::Selected, -c.place.y); });
  _shown.clear();
  for (const Candidate& candidate : chosen) _shown.push_back(candidate.index);
}

void ActorHeadSheet::Draw(Canvas& canvas) const {
  const auto camera = TerrainCamera::Instance();
  if (!camera || _shown.empty()) return;
  Painter painter(canvas);
  for (const size_t index : _shown) {
    const Entry& entry = _entries[index];
    if (!entry.head || !entry.head->actor()) continue;
    if (const auto anchor = AnchorOf(*entry.head, *camera)) painter.Paint(entry, *anchor);
  }
}

}  // namespace kx
