/*
 * Keeps textures in a table by number and puts one on the GPU when bind() needs it. A file gets
 * its number unread; ahead() may decode it on a thread, and arrived() takes that result or decodes
 * on the spot. bind() then uploads the file, composes a page from its files, or uploads what a
 * blank one has kept. The table has no lock: workers get only a path and hand pixels back through
 * a future, and everything else must stay on one thread.
 */
#include "engine/draw/Textures.h"

#include <GLES2/gl2.h>
#include <SDL_image.h>

#include <condition_variable>
#include <cstring>
#include <deque>
#include <fstream>
#include <future>
#include <map>
#include <mutex>
#include <vector>

#include "engine/core/Core.h"

namespace {
struct Pixels {
  int width = 0, height = 0;
  std::shared_ptr<void> rgba;  // premultiplied, rows from the top, without gaps
  std::string fault;
};

struct Texture {
  std::string path;  // none: written by us
  std::future<Pixels> coming;
  Pixels kept;  // what was written into a blank one
  int width = 0, height = 0;
  GLuint gl = 0;
  bool repeats = false, shrinks = false;
  uint64_t shown = 0;  // the frame that it was last drawn in
  struct Part {
    uint32_t file;
    int x, y, height;
  };
  std::vector<Part> parts;  // a page's
  // The smaller copies add a third: 1024 x 1024 is 4 MiB, or 5.33 with them.
  size_t bytes() const { return gl ? size_t(width) * size_t(height) * 4 * (shrinks ? 4 : 3) / 3 : 0; }
};

/// One of four: enough for all cores, and not too many large pictures in memory at once. Not a std::counting_semaphore,
/// whose acquire() may sleep for ever in GCC 12.
class Place {
public:
  Place() {
    std::unique_lock lock(_mutex);
    // arrived() can decode on the caller's own thread, so that one may wait here behind four
    // workers.
    _left.wait(lock, [] { return _free > 0; });
    _free--;
  }
  ~Place() {
    std::lock_guard lock(_mutex);
    _free++;
    _left.notify_one();
  }

private:
  static inline std::mutex _mutex;
  static inline std::condition_variable _left;
  static inline int _free = 4;
};

struct Table {
  // Grows only at its end and loses no entry, so numbers and references stay valid.
  std::deque<Texture> all{1};  // 0 is nobody
  std::vector<uint32_t> free;  // once blank ones, released
  std::map<std::string, uint32_t> byPath;
  // At 2, an entry that was never shown (0) already counts as old in makeRoom().
  uint64_t frame = 2;
} table;

void premultiply(uint8_t* p, size_t pixels) {
  for (size_t i = 0; i < pixels * 4; i += 4) {
    uint32_t a = p[i + 3];
    // Divides by 255 with rounding: 200 at alpha 128 gives (25600 + 128) * 257 >> 16 = 100.
    for (size_t c = i; c < i + 3; c++) p[c] = uint8_t((p[c] * a + 128) * 257 >> 16);
  }
}

/// A picture that can't be read is a quiet grey one.
Pixels unreadable(std::string why) {
  auto grey = std::make_shared<std::array<uint8_t, 4>>(std::array<uint8_t, 4>{29, 40, 66, 160});
  return {1, 1, grey, std::move(why)};
}

Pixels decode(const std::string& path) {
  // Held until the return, so that it covers converting and premultiplying too.
  Place place;
  SDL_Surface* s = IMG_Load(path.c_str());
  if (s && s->format->format != SDL_PIXELFORMAT_ABGR8888) {
    auto* converted = SDL_ConvertSurfaceFormat(s, SDL_PIXELFORMAT_ABGR8888, 0);
    SDL_FreeSurface(s);
    s = converted;
  }
  // Reached when loading or converting failed. SDL keeps its error per thread, so it is read here
  // and travels with the pixels.
  if (!s) return unreadable(SDL_GetError());
  // The pixels belong to the surface, so the last owner frees the surface and not the memory
  // itself.
  std::shared_ptr<void> pixels(s->pixels, [s](void*) { SDL_FreeSurface(s); });
  // Closes the gaps between rows in place. With 12 bytes of pixels in a pitch of 16, row 2 moves
  // from 32 to 24: the ranges overlap, hence memmove, and going downwards no unread row is
  // overwritten.
  for (int y = 0; y < s->h; y++) {
    auto* row = static_cast<uint8_t*>(s->pixels) + size_t(y) * size_t(s->w) * 4;
    if (s->pitch != s->w * 4)
      std::memmove(row, static_cast<uint8_t*>(s->pixels) + size_t(y) * size_t(s->pitch), size_t(s->w) * 4);
    premultiply(row, size_t(s->w));
  }
  return {s->w, s->h, std::move(pixels), {}};
}

Pixels arrived(Texture& t) {
  // get() waits for the worker and empties the future, so a picture that returns later is decoded
  // again.
  auto pixels = t.coming.valid() ? t.coming.get() : decode(t.path);
  if (!pixels.fault.empty()) warn("pictures", t.path + " can't be read: " + pixels.fault);
  t.width = pixels.width;
  t.height = pixels.height;
  return pixels;
}

/// When much lies on the GPU, what was not shown for longest goes. It comes back by itself.
void makeRoom() {
  constexpr size_t most = 192 << 20;
  for (size_t all = textures::memory(); all > most;) {
    Texture* oldest = nullptr;
    for (auto& t : table.all) {
      bool returns = !t.path.empty() || !t.parts.empty();
      // What was drawn in this frame or the last one stays: in frame 10, 8 may go and 9 not. Blank
      // ones never go, since no file could bring them back.
      if (t.gl && returns && t.shown + 1 < table.frame && (!oldest || t.shown < oldest->shown)) oldest = &t;
    }
    if (!oldest) return;
    all -= oldest->bytes();
    glDeleteTextures(1, &oldest->gl);
    oldest->gl = 0;
  }
}

/// Smaller copies of a picture are asked of a GPU only where it makes them for any size.
bool makesCopies() {
  auto says = [](GLenum what, const char* part) {
    auto* text = reinterpret_cast<const char*>(glGetString(what));
    return text && std::strstr(text, part);
  };
  return says(GL_EXTENSIONS, "GL_OES_texture_npot") || says(GL_VERSION, "OpenGL ES 3");
}

void upload(Texture& t, const void* rgba) {
  makeRoom();
  glGenTextures(1, &t.gl);
  glBindTexture(GL_TEXTURE_2D, t.gl);
  GLint wrap = t.repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  // A page starts without pixels and is filled afterwards, so it gets no copies. The filter must
  // agree: one that expects copies finds the texture incomplete without them.
  bool copies = t.shrinks && rgba && makesCopies();
  for (auto [name, value] : {std::pair(GL_TEXTURE_MIN_FILTER, copies ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR),
                             {GL_TEXTURE_MAG_FILTER, GL_LINEAR},
                             {GL_TEXTURE_WRAP_S, wrap},
                             {GL_TEXTURE_WRAP_T, wrap}})
    glTexParameteri(GL_TEXTURE_2D, GLenum(name), value);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, t.width, t.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, rgba);
  if (copies) glGenerateMipmap(GL_TEXTURE_2D);
}

void compose(Texture& t) {
  // Leaves the page bound, which the writes below rely on. Files must be laid before this, as
  // bind() composes only while the page has no GL name.
  upload(t, nullptr);
  for (auto& part : t.parts) {
    auto& file = table.all[part.file];
    auto pixels = arrived(file);
    glTexSubImage2D(GL_TEXTURE_2D, 0, part.x, part.y, pixels.width, pixels.height, GL_RGBA, GL_UNSIGNED_BYTE,
                    pixels.rgba.get());
  }
}
}  // namespace

namespace textures {
uint32_t file(const std::string& path) {
  auto [at, isNew] = table.byPath.try_emplace(path, uint32_t(table.all.size()));
  if (isNew) table.all.emplace_back().path = path;
  return at->second;
}

uint32_t page(const std::string& name) {
  uint32_t id = file("page " + name);
  // Without a path it is never read as a file; the key in byPath still leads the same name to the
  // same page.
  table.all[id].path.clear();
  return id;
}
/// In two columns, since no sheet is wider than half of what every GPU takes.
Vec2 lay(uint32_t id, uint32_t file, int height) {
  constexpr int column = 2048;
  auto& t = table.all[id];
  auto known = std::ranges::find(t.parts, file, &Texture::Part::file);
  if (known != t.parts.end()) return {float(known->x), float(known->y)};
  int ends[2] = {};
  // Parts are stored in the order they were laid, so the last of each column sets its end. Heights
  // 1000, 600 and 300 go left at 0, right at 0, and right at 600.
  for (auto& part : t.parts) ends[part.x > 0] = part.y + part.height;
  bool right = ends[1] < ends[0];
  t.parts.push_back({file, right ? column : 0, ends[right], height});
  t.width = 2 * column;
  t.height = std::max(t.height, ends[right] + height);
  return {float(t.parts.back().x), float(t.parts.back().y)};
}

void ahead(uint32_t id) {
  auto& t = table.all[id];
  if (t.gl) return;
  // A page has nothing to read itself; its files are decoded side by side, and compose() collects
  // them.
  for (auto& part : t.parts) ahead(part.file);
  if (t.coming.valid() || t.path.empty()) return;
  t.coming = std::async(std::launch::async, [path = t.path] {
    auto pixels = decode(path);
    SDL_TLSCleanup();  // the thread was not SDL's own
    return pixels;
  });
}

Vec2 pixels(uint32_t id) {
  auto& t = table.all[id];
  if (t.width == 0 && !t.path.empty()) {
    // The size stands at the front of a PNG; anything else is read whole.
    unsigned char head[24] = {};
    std::ifstream(t.path, std::ios::binary).read(reinterpret_cast<char*>(head), sizeof head);
    // PNG numbers have their highest byte first: 0, 0, 4, 0 is 1024.
    auto whole = [&](int at) { return head[at] << 24 | head[at + 1] << 16 | head[at + 2] << 8 | head[at + 3]; };
    if (std::memcmp(head, "\x89PNG", 4) == 0 && std::memcmp(head + 12, "IHDR", 4) == 0) {
      t.width = whole(16);
      t.height = whole(20);
    } else {
      auto all = arrived(t);
      std::promise<Pixels> again;
      // Puts the decoded pixels back as a finished future, so that bind() needn't decode again.
      // The fault is cleared because arrived() has already told it.
      t.coming = again.get_future();
      all.fault.clear();
      again.set_value(std::move(all));
    }
  }
  return {float(t.width), float(t.height)};
}

uint32_t blank(int width, int height, bool target) {
  if (table.free.empty()) {
    table.free.push_back(uint32_t(table.all.size()));
    table.all.emplace_back();
  }
  uint32_t id = table.free.back();
  table.free.pop_back();
  // Wipes whatever the number's former owner left.
  auto& t = table.all[id] = {};
  t.width = width;
  t.height = height;
  // Zeroes are transparent. A target keeps no pixels here, so upload() only reserves its storage.
  if (!target) t.kept.rgba = std::shared_ptr<void>(std::calloc(size_t(width) * size_t(height), 4), std::free);
  return id;
}
void write(uint32_t id, int x, int y, int width, int height, const void* rgba) {
  auto& t = table.all[id];
  for (int row = 0; row < height; row++)
    std::memcpy(static_cast<uint8_t*>(t.kept.rgba.get()) + (size_t(y + row) * size_t(t.width) + size_t(x)) * 4,
                static_cast<const uint8_t*>(rgba) + size_t(row) * size_t(width) * 4, size_t(width) * 4);
  // Not uploaded yet: bind() will send the kept pixels, this change included.
  if (!t.gl) return;
  glBindTexture(GL_TEXTURE_2D, t.gl);
  glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rgba);
}

void newFrame() { table.frame++; }
uint32_t bind(uint32_t id) {
  auto& t = table.all[id];
  // Set before any upload, so that makeRoom() sees it as in use.
  t.shown = table.frame;
  if (t.gl) glBindTexture(GL_TEXTURE_2D, t.gl);
  else if (!t.parts.empty()) compose(t);
  else if (t.path.empty()) upload(t, t.kept.rgba.get());
  else upload(t, arrived(t).rgba.get());
  return t.gl;
}
void repeat(uint32_t id) {
  auto& t = table.all[id];
  // Before the upload the flag is enough, since upload() reads it. Afterwards the texture must be
  // bound to change it.
  if (std::exchange(t.repeats, true) || !t.gl) return;
  glBindTexture(GL_TEXTURE_2D, t.gl);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_REPEAT);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_REPEAT);
}

void shrink(uint32_t id) { table.all[id].shrinks = true; }

void release(uint32_t id) {
  if (id == 0) return;
  auto& t = table.all[id];
  if (t.gl) glDeleteTextures(1, &t.gl);
  t.gl = 0;
  // Dropping a future of std::async waits until its worker is done.
  t.coming = {};
  for (auto& part : t.parts) table.all[part.file].coming = {};
  if (t.path.empty() && t.parts.empty()) {
    t.kept = {};
    // The next blank() may hand out this number, so nobody may use it after its release.
    table.free.push_back(id);
  }
}
size_t memory() {
  size_t all = 0;
  for (auto& t : table.all) all += t.bytes();
  return all;
}
/// Their numbers stay: whoever still names one gets what lies there now.
void forget() {
  for (auto& [path, id] : table.byPath) {
    auto& t = table.all[id];
    if (t.gl) glDeleteTextures(1, &t.gl);
    // Size, parts and pending pixels go; a size of 0 makes pixels() read the file's head again.
    t = {.path = std::move(t.path), .repeats = t.repeats, .shrinks = t.shrinks, .shown = t.shown};
  }
}
void lost() {
  // The names died with their context, so they are dropped without glDeleteTextures.
  for (auto& t : table.all) t.gl = 0;
}
}  // namespace textures
