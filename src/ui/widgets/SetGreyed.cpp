/*
 * Switches the sprites, textures and buttons below a card between grey and normal.
 */
#include "ui/widgets/SetGreyed.hpp"

#include "engine/ui.hpp"

namespace kx {

void SetGreyed(const Ref<Object>& card, bool isGreyed) {
  for (auto& sprite : card->AllBelow<SpriteWidget>(true)) sprite->isGrey = isGreyed;
  for (auto& texture : card->AllBelow<TextureWidget>(true)) {
    // The prefix fits the grey variant too, so a masked icon finds its way back. Other textures
    // return to "Unlit/Transparent Colored", whatever they had before.
    const bool isMasked = texture->shader.starts_with("VQ/Icon_Mask");
    texture->shader = isMasked ? (isGreyed ? "VQ/Icon_Mask_Gray" : "VQ/Icon_Mask")
                               : (isGreyed ? "QRB/Gray" : "Unlit/Transparent Colored");
  }
  for (auto& button : card->AllBelow<Button>(true)) button->SetEnabled(!isGreyed);
}

}  // namespace kx
