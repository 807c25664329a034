/*
 * Explicitly instantiates FieldOf for references to the widget classes, so that their template
 * code is generated in this one place.
 */
#include "engine/ui.hpp"

namespace engine {

template class FieldOf<Ref<Button>>;
template class FieldOf<Ref<Grid>>;
template class FieldOf<Ref<Label>>;
template class FieldOf<Ref<Slider>>;
template class FieldOf<Ref<SpriteWidget>>;
template class FieldOf<Ref<TextInput>>;
template class FieldOf<Ref<TextureWidget>>;
template class FieldOf<Ref<Toggle>>;
template class FieldOf<Ref<Widget>>;

}  // namespace engine
