/*
 * Holds the table of faces and searches it by sprite name or by word. The words aren't stored but
 * cut from the sprite names, so a new face needs one entry here and no more.
 */
#include "chat/text/PanelNewChat_FaceMap.hpp"

#include <algorithm>

#include "base/text.hpp"

namespace kx {
namespace {

constexpr std::string_view FACES[] = {
    "001-smiley", "002-sweat",     "003-blush", "004-heartseyes", "005-kiss",   "006-sleeping", "007-wink",
    "008-angry",  "009-grin",      "010-yum",   "011-flushed",    "012-cool",   "013-sob",      "014-unamused",
    "015-tongue", "016-persevere", "017-Joy",   "018-imp",        "019-scream", "020-smirk",    "021-weary",
    "022-beers",  "023-heart",     "024-shit",  "025-thumbsup",   "026-ok",     "027-v",        "028-punch",
    "029-pray",   "030-skull",     "031-gun",   "032-bomb"};

// Without a hyphen `find` gives npos, which plus 1 is 0, and the whole name is the word.
std::string_view WordOfFace(std::string_view spriteName) { return spriteName.substr(spriteName.find('-') + 1); }

}  // namespace

std::span<const std::string_view> PanelNewChat_FaceMap::SpriteNames() { return FACES; }

std::string_view PanelNewChat_FaceMap::GetDesc(std::string_view spriteName) {
  const auto face = std::ranges::find(FACES, spriteName);
  return face == std::end(FACES) ? "" : WordOfFace(*face);
}

std::string_view PanelNewChat_FaceMap::GetSpriteName(std::string_view desc) {
  // Takes back what DotFaceWords did: "o.k" finds "026-ok". Capitals count, so "joy" finds
  // nothing.
  const auto face = std::ranges::find(FACES, base::Replace(desc, ".", ""), WordOfFace);
  return face == std::end(FACES) ? "" : *face;
}

std::string PanelNewChat_FaceMap::DotFaceWords(std::string text) {
  if (text.find('[') == text.npos || text.find(']') == text.npos) return text;
  for (const std::string_view face : FACES) {
    std::string dotted;
    for (const char letter : WordOfFace(face)) dotted += {letter, '.'};
    // Drops the dot after the last letter: "ok" became "o.k." and ends as "o.k". A word of one
    // letter, "v", stays as it is.
    dotted.pop_back();
    text = base::Replace(text, WordOfFace(face), dotted);
  }
  return text;
}

}  // namespace kx
