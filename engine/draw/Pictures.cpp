/*
 * Finds pictures by name, as frames that say which part of which texture to show. The first
 * question makes index read all sheets under "res" into one library, which the other functions
 * share. find looks there first, then for a file, then for a packed frame of the same last name,
 * and ends with a placeholder, so it always returns a frame. load and release work on the textures
 * behind a sheet, frame or file.
 */
#include "engine/draw/Pictures.h"

#include <array>
#include <pugixml.hpp>
#include <unordered_map>

#include "engine/core/Core.h"
#include "engine/core/Files.h"
#include "engine/draw/Textures.h"

namespace {
struct Library {
  /// Also files and what is missing, once asked for.
  std::unordered_map<std::string, std::shared_ptr<const Frame>> frames;
  /// By path without "res/" and ending; a large one has further pages.
  std::map<std::string, std::vector<uint32_t>> sheets;
  bool indexed = false;
} library;

// "res/ui/shop.plist" becomes "ui/shop". A dot followed by a slash belongs to a folder, so
// "res/v1.2/shop" only loses its "res/".
std::string bare(std::string path) {
  if (path.starts_with("res/")) path.erase(0, 4);
  auto dot = path.rfind('.');
  return dot == path.npos || path.find('/', dot) != path.npos ? path : path.substr(0, dot);
}

/// "20 10 5" as numbers; what lacks is 0.
template <size_t N>
std::array<float, N> numbers(const char* text) {
  // "20 10" read as four numbers gives 20, 10, 0, 0: strtof leaves `end` at the start when it
  // finds no number, and the rest stays 0. A missing attribute reads as empty text, hence all 0.
  std::array<float, N> all{};
  for (auto& n : all) {
    char* end = nullptr;
    n = std::strtof(text, &end);
    if (end == text) break;
    text = end;
  }
  return all;
}

struct Sheet {
  uint32_t texture = 0;
  Vec2 size, corner, all;  // pixels: its own, where it lies in the texture, and the size of that
  float scale = 1;         // pixels a point
};

/// None when it lies outside of its sheet.
std::shared_ptr<Frame> readFrame(pugi::xml_node element, const Sheet& sheet) {
  auto [x, y, w, h] = numbers<4>(element.attribute("box").value());
  auto [trimX, trimY] = numbers<2>(element.attribute("trim").value());
  auto [fullW, fullH] = numbers<2>(element.attribute("full").value());
  auto [left, top, right, bottom] = numbers<4>(element.attribute("slice").value());
  // Written as a negation so that a NaN, which strtof accepts, is refused too.
  if (!(w > 0 && h > 0 && x >= 0 && y >= 0 && x + w <= sheet.size.x && y + h <= sheet.size.y)) return nullptr;
  if (!(fullW > 0 && fullH > 0)) fullW = w, fullH = h;
  auto& [texture, size, corner, all, scale] = sheet;
  auto frame = std::make_shared<Frame>();
  frame->name = element.attribute("name").value();
  frame->texture = texture;
  frame->size = {fullW / scale, fullH / scale};
  // Sheets measure from the top, frames from the bottom. With a full height of 100, a trim of 10
  // above and a box 60 high, 30 pixels remain below, or 15 points at scale 2.
  frame->part = {trimX / scale, (fullH - trimY - h) / scale, w / scale, h / scale};
  frame->u0 = (corner.x + x) / all.x;
  frame->u1 = (corner.x + x + w) / all.x;
  // v0 belongs to the lower edge and is the larger one, since v grows downwards in the texture.
  frame->v0 = (corner.y + y + h) / all.y;
  frame->v1 = (corner.y + y) / all.y;
  frame->slice = {left / scale, top / scale, right / scale, bottom / scale};
  return frame;
}

void readSheet(const std::string& file, std::vector<std::shared_ptr<Frame>>& onPages) {
  auto text = files().read(file);
  if (!text || text->find("<Sheet") == text->npos) return;  // particles have the same ending
  pugi::xml_document document;
  // The line is one more than the newlines before the offset. The clamp is for offsets pugixml
  // does not know, which it gives as -1.
  auto fault = [&](ptrdiff_t at, const std::string& what) {
    warn("pictures",
         file + ":" +
             std::to_string(1 + std::count(text->begin(),
                                           text->begin() + std::clamp<ptrdiff_t>(at, 0, ptrdiff_t(text->size())),
                                           '\n')) +
             ": " + what);
  };
  if (auto read = document.load_buffer(text->data(), text->size()); !read)
    return fault(read.offset, read.description());
  auto sheet = document.child("Sheet");
  if (!sheet) return fault(0, "a sheet begins with <Sheet>");
  auto [width, height] = numbers<2>(sheet.attribute("size").value());
  float scale = sheet.attribute("scale").as_float(1);
  std::string image = (std::filesystem::path(file).parent_path() / sheet.attribute("image").value()).string();
  auto path = files().find(image);
  // If passOver agrees, the sheet is read from the start under the same name; only when it refuses
  // is the fault reported.
  if (!(path && width > 0 && height > 0 && scale > 0) && files().passOver(file)) return readSheet(file, onPages);
  if (!path) return fault(sheet.offset_debug(), "there is no " + image);
  // Checked both ways round: if the sheet or its image has been passed over, the other must
  // follow, or the boxes would be applied to a picture they were not made for.
  for (auto& [one, other] : {std::pair(file, image), {image, file}})  // they belong together
    if (files().passedOver(one) && files().passOver(other)) return readSheet(file, onPages);
  if (!(width > 0 && height > 0 && scale > 0))
    return fault(sheet.offset_debug(), "a sheet needs its size and its scale");

  Sheet where{
      .texture = textures::file(path->string()), .size = {width, height}, .all = {width, height}, .scale = scale};
  if (sheet.attribute("shrinks")) textures::shrink(where.texture);
  bool shares = sheet.attribute("page");
  if (shares) {
    // The sheet's own texture is laid on the page, and the page takes its place in `where`. With
    // `all` at 1 the coordinates stay in pixels: corner 100 and box 20 give u0 = 120, which index
    // divides by the page's width at the end.
    uint32_t page = textures::page(sheet.attribute("page").value());
    where.corner = textures::lay(page, std::exchange(where.texture, page), int(height));
    where.all = {1, 1};  // until all that lies there is known
  }
  // "ui/shop_2" is listed under "ui/shop" as well as its own name, so asking for "ui/shop" reaches
  // the textures of all its pages.
  auto name = bare(file);
  if (auto page = name.rfind('_'); page != name.npos && name.find_first_not_of("0123456789", page + 1) == name.npos)
    library.sheets[name.substr(0, page)].push_back(where.texture);  // "name_2" goes on where "name" was full
  library.sheets[name].push_back(where.texture);
  for (auto f : sheet.children("Frame")) {
    auto frame = readFrame(f, where);
    if (!frame) {
      fault(f.offset_debug(), "the frame lies outside of its sheet");
      continue;
    }
    // Must come before the move below. Both pointers share one frame, so what index corrects later
    // is also seen through the library.
    if (shares) onPages.push_back(frame);
    library.frames.insert_or_assign(frame->name, std::move(frame));
  }
}

std::shared_ptr<Frame> whole(const std::string& name, uint32_t texture, Vec2 size) {
  auto frame = std::make_shared<Frame>();
  frame->name = name;
  frame->texture = texture;
  frame->size = size;
  frame->part = {0, 0, size.x, size.y};
  frame->v0 = 1;
  frame->v1 = 0;
  return frame;
}

/// A quiet plate with an edge: it shows where something will be, and spoils no screen.
std::shared_ptr<const Frame> placeholder(const std::string& name) {
  constexpr int side = 32, edge = 2;
  static const uint32_t texture = [] {
    std::vector<uint32_t> pixels(side * side);
    for (int i = 0; i < side * side; i++) {
      int x = i % side, y = i / side;
      // Pixels 0, 1, 30 and 31 of a row are edge. The plate shows 32 pixels as 64 points, so the
      // slice of 4 points below is just this edge and keeps its width when stretched.
      bool inner = std::min({x, y, side - 1 - x, side - 1 - y}) >= edge;
      pixels[size_t(i)] = inner ? 0x90281A0D : 0xB0684020;  // premultiplied, alpha first
    }
    uint32_t id = textures::blank(side, side);
    textures::write(id, 0, 0, side, side, pixels.data());
    return id;
  }();
  auto frame = whole(name, texture, {64, 64});
  frame->slice = {4, 4, 4, 4};
  return frame;
}

// The pointer leads into the library and holds only until the next index.
const std::vector<uint32_t>* sheet(const std::string& name) {
  if (!library.indexed) pictures::index();
  auto at = library.sheets.find(bare(name));
  return at == library.sheets.end() ? nullptr : &at->second;
}
/// The textures of a sheet, a frame or a file.
std::vector<uint32_t> behind(const std::string& name) {
  if (auto* all = sheet(name)) return *all;
  // Asked first because find would log an unknown name and store a placeholder for it.
  if (!pictures::has(name) && !files().find(name)) return {};
  return {pictures::find(name)->texture};
}
}  // namespace

void pictures::index() {
  library = {};
  library.indexed = true;
  textures::forget();
  std::vector<std::shared_ptr<Frame>> onPages;
  for (auto& file : files().list("res", ".plist")) readSheet(file, onPages);
  // Only now have all sheets been laid, so the size of each page is final and pixels can become
  // texture coordinates.
  for (auto& frame : onPages) {
    Vec2 all = textures::pixels(frame->texture);
    frame->u0 /= all.x, frame->u1 /= all.x;
    frame->v0 /= all.y, frame->v1 /= all.y;
  }
}

std::shared_ptr<const Frame> pictures::find(const std::string& wanted) {
  if (!library.indexed) index();
  if (wanted.starts_with('#')) return find(wanted.substr(1));
  auto& frames = library.frames;
  auto known = frames.find(wanted);
  if (known == frames.end()) {
    std::shared_ptr<const Frame> frame;
    // Without a slash rfind gives npos, and npos + 1 is 0, so the whole name is taken.
    auto last = wanted.substr(wanted.rfind('/') + 1);
    if (auto path = files().find(wanted)) {
      uint32_t texture = textures::file(path->string());
      frame = whole(wanted, texture, textures::pixels(texture));
    } else if (auto inSheet = frames.find(last); inSheet != frames.end()) {
      frame = inSheet->second;  // asked for as a file, but packed since
    } else {
      info("pictures", "there is no " + wanted);
      frame = placeholder(wanted);
    }
    // Every answer is kept under the name asked for, the placeholder too, so a missing picture is
    // logged once until the next index.
    known = frames.emplace(wanted, std::move(frame)).first;
  }
  return known->second;
}
bool pictures::has(const std::string& frame) {
  if (!library.indexed) index();
  auto at = library.frames.find(frame.starts_with('#') ? frame.substr(1) : frame);
  // A packed frame found through a file's path has a name other than its key and does not count,
  // nor does a placeholder. A plain file counts only after find has loaded it.
  return at != library.frames.end() && at->second->name == at->first && at->second->texture != placeholder("")->texture;
}
// False if the name leads to no texture.
bool pictures::load(const std::string& name) {
  auto all = behind(name);
  for (auto id : all) textures::ahead(id);
  return !all.empty();
}
void pictures::release(const std::string& name) {
  for (auto id : behind(name)) textures::release(id);
}
size_t pictures::memory() { return textures::memory(); }
