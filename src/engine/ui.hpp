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

namespace engine {

// The fields that most panels have are compiled once.
extern template class FieldOf<Ref<Button>>;
extern template class FieldOf<Ref<Grid>>;
extern template class FieldOf<Ref<Label>>;
extern template class FieldOf<Ref<Slider>>;
extern template class FieldOf<Ref<SpriteWidget>>;
extern template class FieldOf<Ref<TextInput>>;
extern template class FieldOf<Ref<TextureWidget>>;
extern template class FieldOf<Ref<Toggle>>;
extern template class FieldOf<Ref<Widget>>;

}  // namespace engine
