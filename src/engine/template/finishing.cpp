// What becomes of a template's tree once all of it is read.

#include <algorithm>

#include "base/text.hpp"
#include "base/utf.hpp"
#include "engine/template/reader.hpp"
#include "engine/ui.hpp"

namespace engine {
namespace {

/// A box that is drawn: a skin, or a picture that others lie on.
bool IsFrame(const Object& object) {
  const auto picture = object.Get<SpriteWidget>();
  return picture && (!picture->SkinName().empty() || (picture->IsPicture() && object.ChildCount() > 0));
}

bool FillsScreen(const Object& object) {
  const auto widget = object.Get<Widget>();
  return widget && widget->Width() >= World::Current().Service<Screen>().Width() - 1 &&
         widget->Height() >= Screen::HEIGHT - 1;
}

/// A slash or a colon between two values is no sample.
bool IsPunctuation(std::string_view text) {
  for (size_t at = 0; at < text.size();) {
    if (IsWordCharacter(NextCharacter(text, at))) return false;
  }
  return true;
}

}  // namespace

void TemplateReader::Finish(Object& root) {
  for (const Link& link : _links) {
    Object* target = nullptr;
    for (Object* from = &link.component->GetObject(); from && !target;
         from = from == &root ? nullptr : from->Parent().Get()) {
      target = from->FindDeep(link.attribute.value).Get();
    }
    if (!target) {
      Fault(link.attribute, "there is no object \"" + link.attribute.value + "\"");
    } else {
      Try(link.attribute, [&] { link.field->Bind(*link.component, *target); });
    }
  }
  for (auto& [component, attribute] : _classes) {
    for (const Field* field : component->GetType().Fields()) {
      if (!field->PointsToObject() || field->isOptional || field->IsBound(*component)) continue;
      Fault(attribute,
            component->GetType().Name() + " expects \"" + field->name + "\", which nothing here is bound to");
    }
  }
  // Without any class, whoever opens the panel adds his own.
  for (const Link& handler : _classes.empty() ? std::vector<Link>() : _handlers) {
    if (!Signal::FindReceiver(handler.attribute.value, {}, &handler.component->GetObject())) {
      Fault(handler.attribute, "no class here or above has the handler \"" + handler.attribute.value + "\"");
    }
  }
  for (auto& button : root.AllBelow<Button>(true)) button->Repaint();

  // It stands on its anchor, and fits the screen.
  const auto widget = root.Get<Widget>();
  if (!widget) return;
  widget->FitScreen(Pass::Whole);
  root.SetPosition({});
}

void TemplateReader::DropSamples(Object& object, bool keepsLiterals) {
  keepsLiterals |= _fixed.contains(&object);
  const auto label = object.Get<Label>();
  if (label && !keepsLiterals && label->Key().empty() && !IsPunctuation(label->Text())) label->SetText(" ");
  if (_sample.contains(&object)) object.SetActive(false);
  // A list of one thing is what code copies that thing into.
  if (object.ChildCount() == 1 && (object.Get<Grid>() || object.Get<Table>())) object.Child(0)->SetActive(false);
  object.EachChild([&](Object& child) { DropSamples(child, keepsLiterals); });
}

/// Lets the outermost frames keep touches from what lies behind them. What is on a button or in a list leaves them to
/// that; an area over the whole screen is no such thing, but the ground that frames lie on.
void TemplateReader::Shield(Object& object) {
  if (_through.contains(&object)) return;
  if (IsFrame(object)) object.GetOrAdd<TouchArea>();
  if (object.Get<TouchArea>() && !FillsScreen(object)) return;
  object.EachChild([&](Object& child) { Shield(child); });
}

void TemplateReader::CheckTouches(Object& root) {
  constexpr float SMALL = 80;  // badges and bubbles may stick out of what they belong to
  const auto isFelt = [](const Object& frame, Vec2 point) {
    const Vec3 place = frame.ToWorld({point.x, point.y, 0});
    for (const Object* above = &frame; above; above = above->Parent().Get()) {
      const auto area = above->Get<TouchArea>();
      const Vec3 at = above->ToLocal(place);
      if (area && area->IsEnabled() && (above->Get<ScrollArea>() || area->Box().Contains({at.x, at.y}))) return true;
    }
    return false;
  };
  const auto check = [&](const auto& self, Object& object) -> void {
    if (_through.contains(&object)) return;
    const Rect box = IsFrame(object) ? Inset(object.Get<Widget>()->Box(), 8) : Rect();
    if (std::max(box.width, box.height) > SMALL &&
        !(isFelt(object, {box.x, box.y}) && isFelt(object, {box.x + box.width, box.y + box.height}))) {
      return FaultAt(object, root,
                     "touches go through \"" + object.name + "\": give it class=\"TouchArea\" or through=\"true\"");
    }
    object.EachChild([&](Object& child) { self(self, child); });
  };
  check(check, root);
}

/// Where a panel uses a piece says more than the piece itself.
void TemplateReader::FaultAt(const Object& object, const Object& root, std::string text) {
  const Object* known = &object;
  while (known != &root && _places[known].first.find("/pieces/") != std::string::npos) known = known->Parent().Get();
  Fault(_places[known].first, _places[known].second, std::move(text));
}

void TemplateReader::CheckRoom(Object& root, const std::string& screen) {
  constexpr float HAIR = 2;
  const auto check = [&](const auto& self, Object& object) -> void {
    const auto widget = object.Get<Widget>();
    const auto label = object.Get<Label>();
    const auto parent = object.Parent();
    const auto group = parent && parent->Get<Stack>() ? parent->Get<Widget>() : Ref<Widget>();
    std::string trouble;
    if (label && label->IsCramped()) {
      trouble = "the text \"" + label->Text() + "\" has no room";
    } else if (widget && group && widget->IsInFlow() && object.IsActiveSelf()) {
      const Rect outer = group->Box();
      Rect inner = widget->Box();
      const auto layout = object.Get<Layout>();
      if (const auto origin = layout ? layout->Origin() : std::nullopt) {
        inner = {-origin->x, origin->y - inner.height, inner.width, inner.height};
      }
      const Vec3& at = object.Position();
      const bool isInside =
          inner.x + at.x > outer.x - HAIR && inner.x + inner.width + at.x < outer.x + outer.width + HAIR &&
          inner.y + at.y > outer.y - HAIR && inner.y + inner.height + at.y < outer.y + outer.height + HAIR;
      if (!isInside) trouble = "\"" + object.name + "\" sticks out of \"" + parent->name + "\"";
    }
    if (!trouble.empty()) return FaultAt(object, root, trouble + " on a screen of " + screen);
    object.EachChild([&](Object& child) { self(self, child); });
  };
  check(check, root);
}

}  // namespace engine
