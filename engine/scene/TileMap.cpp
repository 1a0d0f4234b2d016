/*
 * Loads an isometric tile map and draws the part of it that is in view. The map is parsed once and
 * shared by the nodes that show the same file; what can't be read is reported and left out, and an
 * unusable map stays empty. `draw` turns the canvas's view into ranges of rows and columns by
 * reversing `tilePosition`, then collects quads per tileset. It relies on what loading guarantees:
 * sorted tilesets with at least one column, and layers of exactly width times height tiles.
 */
#include "engine/scene/TileMap.h"

#include <zlib.h>

#include <array>
#include <charconv>
#include <filesystem>

#include "engine/core/Core.h"
#include "engine/core/Xml.h"
#include "engine/draw/Canvas.h"

// The top bits of a tile's number turn it.
static constexpr uint32_t mirrored = 1u << 31, upsideDown = 1u << 30, diagonal = 1u << 29, number = diagonal / 2 - 1;

struct TileMap::Map {
  struct Tileset {
    uint32_t first;
    std::shared_ptr<const Frame> picture;
    Vec2 tile;
    float margin, spacing;
    uint32_t columns;
  };
  struct Layer {
    std::vector<uint32_t> tiles;
    uint8_t opacity;
  };
  int width = 0, height = 0;
  Vec2 tile;                  // of the grid; a tileset's pictures may be higher
  std::vector<Tileset> sets;  // by their first number
  std::vector<Layer> layers;

  explicit Map(const std::string& name) {
    XmlFile file("map", name);
    auto root = file.root();
    if (!root) return;
    // Comes first, because reading tilesets and layers needs the size and grid that it sets.
    if (auto fault = shape(root); !fault.empty()) {
      file.fault(root, fault);
      return;
    }
    auto folder = std::filesystem::path(name).parent_path();
    for (auto set : root.children("tileset")) {
      uint32_t first = set.attribute("firstgid").as_uint(1);
      // Only the first number stands in the map itself; the rest is read from that file, and its
      // image is looked up relative to it.
      if (auto source = set.attribute("source")) {  // stands in a file of its own
        XmlFile other("map", (folder / source.value()).lexically_normal());
        read(other, other.root(), first);
      } else {
        read(file, set, first);
      }
    }
    // `draw` finds a tile's set by binary search.
    std::ranges::sort(sets, {}, &Tileset::first);
    for (auto layer : root.children("layer")) {
      if (!layer.attribute("visible").as_bool(true)) continue;
      Layer read{{}, uint8_t(255 * std::clamp(layer.attribute("opacity").as_float(1), 0.f, 1.f))};
      // A faulty layer is dropped whole, since `draw` indexes the tiles without checking their
      // count.
      if (auto fault = tiles(layer.child("data"), read.tiles); !fault.empty()) file.fault(layer, fault);
      else layers.push_back(std::move(read));
    }
  }

  static std::shared_ptr<const Map> of(const std::string& file) {
    static std::map<std::string, std::weak_ptr<const Map>> known;
    auto map = known[file].lock();
    if (!map) known[file] = map = std::make_shared<Map>(file);
    return map;
  }

private:
  // Each of these answers or says what is wrong.

  std::string shape(pugi::xml_node root) {
    if (root.attribute("orientation").value() != std::string_view("isometric")) return "only isometric maps are drawn";
    int64_t across = root.attribute("width").as_int(), down = root.attribute("height").as_int();
    Vec2 grid{root.attribute("tilewidth").as_float(), root.attribute("tileheight").as_float()};
    // Multiplied in 64 bits, so that the product can't overflow before it is compared. `!(x > 0)`
    // also refuses what is no number.
    if (across <= 0 || down <= 0 || across * down > 1 << 24 || !(grid.x > 0) || !(grid.y > 0))
      return "a map of no or impossible size";
    width = int(across);
    height = int(down);
    tile = grid;
    return "";
  }

  void read(const XmlFile& file, pugi::xml_node set, uint32_t first) {
    auto image = set.child("image");
    if (!set) return;
    if (!image) return file.fault(set, "a tileset needs one image");
    auto path =
        (std::filesystem::path(file.name()).parent_path() / image.attribute("source").value()).lexically_normal();
    Tileset read{first,
                 pictures::find(path),
                 {set.attribute("tilewidth").as_float(tile.x), set.attribute("tileheight").as_float(tile.y)},
                 set.attribute("margin").as_float(),
                 set.attribute("spacing").as_float(),
                 set.attribute("columns").as_uint()};
    // The last column has no spacing after it, so one is added: a picture 263 wide with margin 2,
    // spacing 1 and tiles of 64 gives 260 / 65 = 4.
    if (!read.columns)
      read.columns = uint32_t((read.picture->size.x - 2 * read.margin + read.spacing) / (read.tile.x + read.spacing));
    // `draw` divides by the columns, so a set with none must not get in.
    if (!read.columns || !(read.tile.x > 0) || !(read.tile.y > 0)) return file.fault(set, "a tileset without tiles");
    sets.push_back(read);
  }

  std::string tiles(pugi::xml_node data, std::vector<uint32_t>& into) const {
    size_t all = size_t(width) * size_t(height);
    into.reserve(all);
    std::string_view encoding = data.attribute("encoding").value(), packed = data.attribute("compression").value(),
                     text = data.text().get();
    if (encoding == "csv") {
      for (const char *at = text.data(), *end = at + text.size(); at != end && into.size() < all;) {
        uint32_t id;
        auto read = std::from_chars(at, end, id);
        if (read.ec == std::errc()) into.push_back(id);
        // What doesn't start a number, such as a comma or line break, is stepped over one
        // character at a time.
        at = read.ec == std::errc() ? read.ptr : at + 1;
      }
    } else if (encoding == "base64") {
      auto bytes = base64(text);
      if (packed == "zlib" || packed == "gzip") bytes = unpacked(bytes, all * 4);
      else if (!packed.empty()) return "compression " + std::string(packed) + " is unknown";
      for (size_t i = 0; i + 4 <= bytes.size() && into.size() < all; i += 4) {
        uint32_t id = 0;
        // The lowest byte comes first, whatever the machine's own order: 2, 1, 0, 0 is 258.
        for (size_t k = 4; k-- > 0;) id = id << 8 | uint8_t(bytes[i + k]);
        into.push_back(id);
      }
    } else if (encoding.empty()) {
      for (auto one : data.children("tile")) into.push_back(one.attribute("gid").as_uint());
    } else {
      return "encoding " + std::string(encoding) + " is unknown";
    }
    return into.size() == all ? "" : "holds " + std::to_string(into.size()) + " tiles, not " + std::to_string(all);
  }

  static std::string base64(std::string_view text) {
    static const auto values = [] {
      std::array<uint8_t, 256> all;
      all.fill(64);
      uint8_t value = 0;
      for (char c : std::string_view("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/"))
        all[uint8_t(c)] = value++;
      return all;
    }();
    std::string bytes;
    uint32_t bits = 0, count = 0;
    for (char c : text) {
      uint32_t six = values[uint8_t(c)];
      if (six == 64) continue;  // line breaks and the padding
      bits = bits << 6 | six;
      // Two digits make 12 bits: the upper 8 are written and 4 wait for the next digit. "TW" is 19
      // and 22, so 1238, and 1238 >> 4 is 77, an "M". Older bits above those are cut off by the
      // cast.
      if ((count += 6) >= 8) bytes += char(bits >> (count -= 8));
    }
    return bytes;
  }
  static std::string unpacked(const std::string& bytes, size_t size) {
    std::string out(size, '\0');
    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());
    stream.next_out = reinterpret_cast<Bytef*>(out.data());
    stream.avail_out = uInt(size);
    if (inflateInit2(&stream, 15 + 32) != Z_OK) return {};  // 32: zlib or gzip, as it says itself
    inflate(&stream, Z_FINISH);
    // Data that breaks off or is damaged leaves fewer bytes, which the count in `tiles` then
    // reports. Output beyond `size` is never written.
    out.resize(stream.total_out);
    inflateEnd(&stream);
    return out;
  }
};

TileMap::TileMap(const std::string& file) : _map(Map::of(file)) {
  // A map of 10 by 6 with a grid of 64 by 32 measures 8 grid tiles each way: 512 by 256.
  size = Vec2{_map->tile.x, _map->tile.y} * (float(_map->width + _map->height) / 2);
}
TileMap::~TileMap() = default;

Vec2 TileMap::tilePosition(int x, int y) const {
  auto& m = *_map;
  // In that map, tile (0, 0) stands at {160, 224}, at the top; (0, 5) touches the left edge and
  // (9, 5) the bottom.
  return {m.tile.x / 2 * float(m.height - 1 + x - y), m.tile.y / 2 * float(m.width + m.height - 2 - x - y)};
}

/// Tiles lie in rows across the screen: x + y is the same along one, and x - y grows from left to right.
void TileMap::draw(Canvas& canvas) {
  auto& m = *_map;
  if (m.layers.empty() || m.sets.empty()) return;
  Vec2 largest = m.tile;
  for (auto& set : m.sets) largest = {std::max(largest.x, set.tile.x), std::max(largest.y, set.tile.y)};
  Rect view = canvas.view();
  // Also what is no number
  auto whole = [](float v) { return v > -1e8f ? int(std::floor(std::min(v, 1e8f))) : int(-1e8f); };
  // A picture reaches right and up from its corner, so the search starts the largest tile's size
  // further left, and for `near` further down. With 10 by 6, a grid of 64 and a view from 320,
  // that is 256 / 32 - 6 + 1 = 3.
  int left = std::max(whole((view.x - largest.x) / (m.tile.x / 2)) - m.height + 1, 1 - m.height);
  int right = std::min(whole((view.x + view.width) / (m.tile.x / 2)) - m.height + 1, m.width - 1);
  int far = std::max(m.width + m.height - 2 - whole((view.y + view.height) / (m.tile.y / 2)), 0);
  int near = std::min(m.width + m.height - 2 - whole((view.y - largest.y) / (m.tile.y / 2)), m.width + m.height - 2);

  // Kept between calls to reuse its memory; `flush` leaves it empty.
  static thread_local std::vector<Canvas::Corner> corners;
  for (auto& layer : m.layers) {
    const Map::Tileset* last = nullptr;
    auto flush = [&] {
      if (last) canvas.quads(last->picture.get(), corners);
      corners.clear();
    };
    // From the top of the screen down, so that higher pictures cover the rows behind them.
    for (int row = far; row <= near; row++)
      for (int beside = left + ((left + row) & 1); beside <= right; beside += 2) {
        // x + y and x - y are both even or both odd, so the loop starts at the right parity, goes
        // by twos, and halving is exact. Row 2 and beside -2 give x 0, y 2.
        int x = (row + beside) / 2, y = (row - beside) / 2;
        if (x < 0 || y < 0 || x >= m.width || y >= m.height) continue;
        // The mask keeps the lowest 28 bits.
        uint32_t id = layer.tiles[size_t(y) * size_t(m.width) + size_t(x)], plain = id & number;
        // Finds the first set that begins after the number; the one before it holds the tile. With
        // sets from 1 and 101, tile 100 is index 99 of the first. Zero means no tile.
        auto set = std::ranges::upper_bound(m.sets, plain, {}, &Map::Tileset::first);
        if (!plain || set == m.sets.begin()) continue;
        // Steps back to the tile's own set, which the lines below use. `flush` must run before
        // `last` changes, as it draws with that picture.
        if (&*--set != last) flush();
        last = &*set;
        uint32_t index = plain - set->first;
        Vec2 sheet = set->picture->size, at = tilePosition(x, y);
        float u = (set->margin + float(index % set->columns) * (set->tile.x + set->spacing)) / sheet.x;
        // The sheet counts its rows from the top, v from the bottom. In a sheet 128 high, the
        // second row of 32 starts at 1 - 64 / 128 = .5.
        float v =
            1 - (set->margin + float(index / set->columns) * (set->tile.y + set->spacing) + set->tile.y) / sheet.y;
        Color color{255, 255, 255, layer.opacity};
        for (Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{1, 1}, Vec2{0, 1}}) {
          Vec2 in = corner;
          if (id & mirrored) in.x = 1 - in.x;
          if (id & upsideDown) in.y = 1 - in.y;
          // Swaps across the diagonal from upper left to lower right, whose two corners stay. It
          // must follow the other flips: in another order, tiles with several bits set would turn
          // differently.
          if (id & diagonal) in = {1 - in.y, 1 - in.x};
          corners.push_back(
              {at + corner * set->tile, {u + in.x * set->tile.x / sheet.x, v + in.y * set->tile.y / sheet.y}, color});
        }
      }
    flush();
  }
}
