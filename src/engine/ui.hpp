#pragma once

// The widgets, and what panels need besides: the screen, signals and templates.
#include "engine/core.hpp"
#include "engine/template/templates.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/label.hpp"
#include "engine/ui/layout.hpp"
#include "engine/ui/panel.hpp"
#include "engine/ui/pictures.hpp"
#include "engine/ui/screen.hpp"
#include "engine/ui/scroll_area.hpp"
#include "engine/ui/slider.hpp"
#include "engine/ui/text_input.hpp"
#include "engine/ui/texts.hpp"
#include "engine/ui/touch_area.hpp"
