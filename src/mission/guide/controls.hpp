#pragma once

#include <span>

#include "app/kx.hpp"
#include "engine/ui.hpp"

// What all guides need to know of the controls that they point at. Places are units from the middle of the screen.
namespace kx {

Rect BoxOnScreen(const Object& control);
Rect WithMargin(const Rect& box, float margin);
bool IsOnScreen(Vec2 place);

/// The area that takes the touches on a control: its own, that of the button around it, or one inside it.
Ref<TouchArea> TouchAreaOf(const Object& control);
/// False when it is hidden, covered or scrolled away.
bool CanBePressed(const Object& control);
/// Scrolls the list around it, if there is one, just far enough.
void ScrollIntoView(const Object& control);

/// Lays four large squares around the hole. Their parent stands in the middle of the screen.
void CoverAllBut(const Rect& hole, std::span<const Ref<Widget>> covers);

}  // namespace kx
