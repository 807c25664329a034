/*
 * Finds the installed font files, shapes text with HarfBuzz and draws letters with FreeType. A
 * face is known by its index in the one `State` that all functions share; `Faces` gives the
 * indices to try for a family, in order, and `Shape` and `Raster` take them. Files are opened on
 * first use, and letters are kept as coverage until `TrimShapes` drops them. The stroker, the
 * buffer and the faces' sizes are shared and changed in place without a lock, so calls must not
 * overlap.
 */
#include "engine/draw/font.hpp"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include <harfbuzz/hb-ot.h>
#include <harfbuzz/hb.h>

#include <charconv>
#include <cstdlib>
#include <filesystem>
#include <unordered_map>
#include <unordered_set>

#include "base/log.hpp"
#include "engine/draw/bitmap.hpp"

namespace engine {
namespace {

namespace fs = std::filesystem;

/// Letters that no font of a family has are sought here.
const char* const LAST_RESORTS[] = {
    "NotoSans-Regular.ttf",        "NotoSansCJK-Regular.ttc#3",    "NotoSansArabic-Regular.ttf",
    "NotoSansHebrew-Regular.ttf",  "NotoSansThai-Regular.ttf",     "NotoSansDevanagari-Regular.ttf",
    "NotoSansSymbols-Regular.ttf", "NotoSansSymbols2-Regular.ttf", "DejaVuSans.ttf"};

constexpr size_t MOST_SHAPE_BYTES = 32 << 20;

// The same file opened twice, for drawing and for shaping. Faces are only ever added, so their
// indices stay valid.
struct Face {
  FT_Face face = nullptr;
  hb_font_t* font = nullptr;
  float unit = 1;  // size 1 in the font's units
};

/// What tells one shape from another: the matrix in 1/64 pixel, the move in quarters of a pixel.
struct ShapeKey {
  int32_t face, index, a, b, c, d, outline, part;

  bool operator==(const ShapeKey&) const = default;
};

struct HashShapeKey {
  size_t operator()(const ShapeKey& key) const {
    uint64_t hash = 0;
    // `c` and `d` are left to the comparison; keys that differ only there share a hash but stay
    // apart.
    for (const int32_t part : {key.face, key.index, key.a, key.b, key.outline, key.part}) hash = hash * 8191 + part;
    return hash;
  }
};

/// Letters drawn so far.
struct ShapeStore {
  std::unordered_map<ShapeKey, Coverage, HashShapeKey> shapes;
  // An estimate: one byte per pixel and 64 for each letter.
  size_t bytes = 0;
};

struct State {
  FT_Library library = nullptr;
  FT_Stroker stroker = nullptr;
  hb_buffer_t* buffer = nullptr;
  std::vector<Face> faces;
  // Also holds -1 for files that couldn't be opened.
  std::unordered_map<std::string, int> faceByFile;
  std::unordered_map<std::string, fs::path> files;
  std::unordered_map<std::string, FontFamily> families;
  // The key is "b" or "r" for bold or regular, then the family's name.
  std::unordered_map<std::string, std::vector<int>> facesByFamily;
  ShapeStore store;

  State() {
    if (FT_Init_FreeType(&library) || FT_Stroker_New(library, &stroker))
      throw std::runtime_error("FreeType doesn't start");
    buffer = hb_buffer_create();
    std::vector<fs::path> folders = {"/usr/share/fonts", "/usr/local/share/fonts"};
    if (const char* home = std::getenv("HOME")) folders.push_back(fs::path(home) / ".local/share/fonts");
    for (const fs::path& folder : folders) {
      std::error_code ignored;
      for (fs::recursive_directory_iterator i(folder, fs::directory_options::skip_permission_denied, ignored), end;
           i != end; i.increment(ignored)) {
        // Keeps the first file of a name, so the system's folders win over the one in the home
        // directory. Folders that don't exist are passed over.
        files.emplace(i->path().filename(), i->path());
      }
    }
  }
};

// Lives as long as the program: labels in static objects may outlast any order of destruction.
State& TheState() {
  static State& state = *new State;
  return state;
}

/// The number of a font file's face, or -1.
int Open(const std::string& name) {
  State& state = TheState();
  if (auto known = state.faceByFile.find(name); known != state.faceByFile.end()) return known->second;
  // Stands at -1 until the end, so each early return leaves the failure remembered and the file
  // isn't tried again. Adding to an unordered map doesn't move its elements, so the reference
  // holds.
  int& number = state.faceByFile[name] = -1;

  const size_t mark = name.find('#');
  int member = 0;
  // "NotoSansCJK-Regular.ttc#3" means member 3 of that collection; without a "#" it is member 0.
  if (mark != std::string::npos) std::from_chars(name.data() + mark + 1, name.data() + name.size(), member);
  const auto file = state.files.find(name.substr(0, mark));
  if (file == state.files.end()) return -1;

  Face face;
  if (FT_New_Face(state.library, file->second.c_str(), member, &face.face) || !FT_IS_SCALABLE(face.face)) {
    base::Log::Error("The font {} can't be read", file->second.string());
    return -1;
  }
  hb_blob_t* blob = hb_blob_create_from_file(file->second.c_str());
  hb_face_t* shapes = hb_face_create(blob, member);
  face.font = hb_font_create(shapes);
  face.unit = std::max<float>(1, hb_face_get_upem(shapes));
  // HarfBuzz counts references: the font keeps the face and the face the blob, so only our own
  // holds are given up here.
  hb_face_destroy(shapes);
  hb_blob_destroy(blob);
  state.faces.push_back(face);
  return number = int(state.faces.size()) - 1;
}

// FreeType's unit of 1/64 pixel: 12.5 becomes 800. The clamp keeps huge values within an int.
int To64(float value) { return int(std::lround(std::clamp(value, -16000.f, 16000.f) * 64)); }

}  // namespace

void Fonts::Define(const std::string& name, FontFamily family) {
  TheState().families[name] = std::move(family);
  TheState().facesByFamily.clear();
}

const std::vector<int>& Fonts::Faces(const std::string& name, bool bold) {
  State& state = TheState();
  std::vector<int>& faces = state.facesByFamily[(bold ? "b" : "r") + name];
  // A finished list is never empty, so an empty one has yet to be built.
  if (!faces.empty()) return faces;

  auto family = state.families.find(name);
  if (family == state.families.end()) base::Log::Warning("There is no font \"{}\"; another one takes its place", name);
  auto add = [&](const std::string& file, bool isWanted) {
    const int face = Open(file);
    if (face >= 0) {
      if (std::find(faces.begin(), faces.end(), face) == faces.end()) faces.push_back(face);
    } else if (isWanted) {
      base::Log::Warning("The font file {} of \"{}\" is not installed; another one takes its place", file, name);
    }
  };
  if (family != state.families.end()) {
    if (bold) {
      for (auto& file : family->second.bold) add(file, true);
    }
    // Bold text falls back on the regular files for letters that its own lack.
    for (auto& file : family->second.regular) add(file, true);
  }
  for (const char* file : LAST_RESORTS) add(file, false);
  // Runs only while nothing has opened, and stops at the first font that does.
  for (auto file = state.files.begin(); faces.empty() && file != state.files.end(); ++file) {
    if (file->first.ends_with(".ttf") || file->first.ends_with(".otf")) add(file->first, false);
  }
  if (faces.empty()) {
    throw std::runtime_error(
        "This machine has no fonts. Install the Debian packages fonts-noto-core and fonts-noto-cjk.");
  }
  return faces;
}

// Index 0 is the glyph for missing letters.
bool Fonts::Has(int face, char32_t letter) { return FT_Get_Char_Index(TheState().faces.at(face).face, letter) != 0; }

float Fonts::Ascent(int face) {
  const FT_Face f = TheState().faces.at(face).face;
  return float(f->ascender) / f->units_per_EM;
}

float Fonts::Descent(int face) {
  const FT_Face f = TheState().faces.at(face).face;
  // FreeType's descender is negative below the baseline; this turns it into a positive depth.
  return -float(f->descender) / f->units_per_EM;
}

void Fonts::Shape(int face, std::string_view text, size_t begin, size_t end, bool isRightToLeft,
                  std::vector<ShapedGlyph>& out) {
  State& state = TheState();
  const Face& f = state.faces.at(face);
  hb_buffer_reset(state.buffer);
  // The whole text goes along as context, so letters at the ends of the part still join with their
  // neighbours, as in Arabic. Clusters count bytes from the start of the whole text.
  hb_buffer_add_utf8(state.buffer, text.data(), int(text.size()), unsigned(begin), int(end - begin));
  hb_buffer_guess_segment_properties(state.buffer);
  hb_buffer_set_direction(state.buffer, isRightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  hb_shape(f.font, state.buffer, nullptr, 0);
  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(state.buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(state.buffer, &count);
  for (unsigned i = 0; i < count; i++) {
    // Divides by the font's units, giving places for size 1: 500 of 1000 units are 0.5. The font's
    // y points up, so it is turned round.
    out.push_back({face, infos[i].codepoint, places[i].x_offset / f.unit, -places[i].y_offset / f.unit,
                   places[i].x_advance / f.unit, infos[i].cluster});
  }
}

Fonts::Pen::Pen(const Affine& axes, float outline)
    : a(To64(axes.a)), b(To64(axes.b)), c(To64(axes.c)), d(To64(axes.d)), outline(To64(outline)) {}

const Coverage& Fonts::Raster(int face, uint32_t index, const Pen& pen, Vec2 shift) {
  State& state = TheState();
  // `shift` is a fraction of a pixel, cut down to quarters: 0.3 gives 1 and 0.99 gives 3. That
  // makes at most 16 versions of a letter per pen.
  const int partX = int(shift.x * 4) & 3, partY = int(shift.y * 4) & 3;
  const ShapeKey key = {face, int(index), pen.a, pen.b, pen.c, pen.d, pen.outline, partX * 4 + partY};
  auto [place, isNew] = state.store.shapes.try_emplace(key);
  Coverage& shape = place->second;
  // An empty shape is stored before the drawing starts, so a letter that fails below stays empty
  // and isn't tried again.
  if (!isNew) return shape;

  const FT_Face f = state.faces.at(face).face;
  const bool isUpright = key.b == 0 && key.c == 0 && key.a > 0 && key.d > 0;
  if (isUpright) {
    // At 72 dots per inch a point is a pixel, so the pen's 1/64 pixels fit as they are.
    FT_Set_Char_Size(f, key.a, key.d, 72, 72);
  } else {
    FT_Set_Char_Size(f, 64 * 64, 64 * 64, 72, 72);
  }
  // Hinting straightens the horizontal strokes of upright letters and leaves their widths alone.
  if (FT_Load_Glyph(f, index,
                    isUpright ? FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP : FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP))
    return shape;
  if (f->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return shape;
  if (!isUpright) {
    // The font's y points up, the matrix's down.
    auto fixed = [](int32_t value) { return FT_Fixed(value) * 65536 / (64 * 64); };
    // The outline was loaded at 64 pixels, so the matrix shrinks it from there, in 1/65536: an `a`
    // of 800, or 12.5 pixels, becomes 12800, which is 12.5/64.
    FT_Matrix turn = {fixed(key.a), fixed(-key.c), fixed(-key.b), fixed(key.d)};
    FT_Outline_Transform(&f->glyph->outline, &turn);
  }
  // A quarter of a pixel is 16 units of 1/64.
  FT_Outline_Translate(&f->glyph->outline, partX * 16, -partY * 16);

  FT_Glyph glyph = nullptr;
  if (FT_Get_Glyph(f->glyph, &glyph)) return shape;
  if (key.outline > 0) {
    FT_Stroker_Set(state.stroker, key.outline, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    // Takes the outer border alone, which is filled as a whole: the letter made thicker, not a
    // hollow line. The stroked glyph replaces the old one.
    FT_Glyph_StrokeBorder(&glyph, state.stroker, false, true);
  }
  if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
    const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
    const FT_Bitmap& bitmap = drawn->bitmap;
    const size_t size = size_t(bitmap.width) * bitmap.rows;
    std::vector<uint8_t> values(size);
    // Copies row by row because rows in FreeType's bitmap may be longer than the width. Letters
    // without pixels, such as spaces, copy nothing.
    for (unsigned y = 0; size > 0 && y < bitmap.rows; y++) {
      std::memcpy(values.data() + size_t(y) * bitmap.width, bitmap.buffer + std::ptrdiff_t(y) * bitmap.pitch,
                  bitmap.width);
    }
    shape = {drawn->left, drawn->top, int(bitmap.width), int(bitmap.rows), std::move(values)};
    state.store.bytes += size + 64;
  }
  FT_Done_Glyph(glyph);
  return shape;
}

void Fonts::TrimShapes() {
  ShapeStore& store = TheState().store;
  // Drops everything at once, and with it all references that `Raster` has returned.
  if (store.bytes >= MOST_SHAPE_BYTES) store = {};
}

}  // namespace engine
