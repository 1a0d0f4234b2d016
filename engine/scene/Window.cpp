#include "engine/scene/Window.h"

#include <SDL.h>
#include <SDL_image.h>
#ifdef __linux__
#include <dlfcn.h>
#endif
#ifdef __SANITIZE_ADDRESS__
#include <link.h>
#endif

#include <chrono>
#include <csignal>
#include <thread>

#include "engine/draw/Canvas.h"
#include "engine/draw/Gpu.h"
#include "engine/scene/Director.h"
#include "engine/scene/Sprite.h"

using Clock = std::chrono::steady_clock;

#ifdef __SANITIZE_ADDRESS__
/// A driver leaves memory behind when it is unloaded, which would be taken for a leak of ours. So it stays.
static void keepDriver() {
  std::vector<std::string> loaded;
  auto note = [](dl_phdr_info* library, size_t, void* names) {
    static_cast<std::vector<std::string>*>(names)->push_back(library->dlpi_name);
    return 0;
  };
  dl_iterate_phdr(note, &loaded);
  for (auto& name : loaded)
    if (!name.empty()) dlopen(name.c_str(), RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
}
#else
static void keepDriver() {}
#endif

/// What the X server's library does when that refuses something: by itself it ends the program. Returns what it did
/// before.
using XHandler = int (*)(void*, void*);
static XHandler onXError(XHandler handler) {
#ifdef __linux__
  void* library = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);
  if (auto* set = library ? dlsym(library, "XSetErrorHandler") : nullptr)
    return reinterpret_cast<XHandler (*)(XHandler)>(set)(handler);
#endif
  return handler;
}

struct Window::Screen {
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  std::unique_ptr<Canvas> canvas;
  std::string beside;  // WindowOptions
  bool headless = false, hidden = false, open = true;

  // How often it draws
  bool vsync = false;
  float refresh = 60;  // of the display, a second
  int refreshes = 1;   // that each frame stays there
  Clock::time_point next = Clock::now();
  Clock::time_point touched = Clock::now();  // or typed, or pointed: by a person

  // Touches
  std::map<SDL_FingerID, int> fingers;      // small numbers for the director; 0 is the mouse
  std::vector<std::pair<int, Vec2>> moved;  // in this frame
  /// The button was let go while the window was away, or beside it when another had the focus. SDL missed that, and
  /// does not report the next press.
  bool pressUnseen = false;

  // Typing
  const Typing* field = nullptr;  // that was written into in the frame before
  bool commanding = false;        // the key pressed last is no text, though it may still arrive as one
  bool keyed = false;             // by a key whose text is still to come
  bool composing = false;         // the input method holds a word that is not yet written
  std::string late;  // what a key wrote that the input method passed on: the word that it ended comes after it

  Vec2 pixels() const {
    int w = 0, h = 0;
    if (window) SDL_GL_GetDrawableSize(window, &w, &h);
    return {float(w), float(h)};
  }
  /// The whole design, as large as it fits, in the middle.
  Rect fitted() const {
    Vec2 all = pixels();
    float scale = std::max(std::min(all.x / design.width, all.y / design.height), .01f);
    float w = std::round(design.width * scale), h = std::round(design.height * scale);
    return {std::floor((all.x - w) / 2), std::floor((all.y - h) / 2), w, h};
  }
  /// From a share of the window, with y down, to the stage.
  Vec2 onStage(float x, float y) const {
    Rect fit = fitted();
    Vec2 all = pixels();
    return {(x * all.x - fit.x) / fit.width * design.width, ((1 - y) * all.y - fit.y) / fit.height * design.height};
  }
  Vec2 mouse(int x, int y) const {
    int w = 1, h = 1;
    SDL_GetWindowSize(window, &w, &h);
    return onStage(float(x) / float(w), float(y) / float(h));
  }

  bool drawBeside();
  void draw();
  void followDisplay();
  bool watched() const { return !hidden && Clock::now() - touched < std::chrono::minutes(3); }  // by somebody
  void keepAwake();
  void wait(float framesPerSecond);

  void handle(const SDL_Event&, Window&);
  void move(int id, Vec2 at);
  void flushMoves();
  void letGo();
  void finger(const SDL_TouchFingerEvent&, Uint32 type);
  static bool buttonHeld() { return SDL_GetGlobalMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK; }
  void seePress(Vec2 at) {
    pressUnseen = false;
    director->touchBegan(0, at);
  }
  void seeRelease() {
    if (pressUnseen || !(SDL_GetMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK) || buttonHeld()) return;
    pressUnseen = true;
    std::erase_if(moved, [](auto& m) { return m.first == 0; });
    director->touchCancelled(0);
  }
  void key(const SDL_KeyboardEvent&);
  void typed(const char* utf8);
  void flushLate();
  void followTyping();
};

/// As much of the desktop as a window of that shape may take.
static SDL_Rect onDesktop(SDL_Rect place) {
  SDL_Rect desktop;
  if (SDL_GetDisplayUsableBounds(0, &desktop) != 0) return place;
  int room = desktop.h - 40;                                   // for a title bar
  int high = std::min(std::max(place.h, room * 3 / 4), room);  // dense displays have small pixels
  int wide = place.w * high / place.h;
  // SDL's own middle may lie below a panel
  return {desktop.x + (desktop.w - wide) / 2, desktop.y + (room - high) / 2, wide, high};
}

Window::Window(WindowOptions options) : _screen(std::make_unique<Screen>()) {
  auto& s = *_screen;
  bool display = std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY") || std::getenv("SDL_VIDEODRIVER");
#ifndef __linux__
  display = true;
#endif
  if (!display && !options.headless) info("window", "there is no display: drawing offscreen");
  s.headless = options.headless || !display;
  if (s.headless) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a finger is a finger, and the mouse is the mouse
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  SDL_SetHint(SDL_HINT_APP_NAME, options.title.c_str());              // as the system's mixer lists it
  SDL_SetHint(SDL_HINT_ORIENTATIONS, "Portrait PortraitUpsideDown");  // of a phone
  if (SDL_InitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS) != 0) {
    warn("window", std::string("can't open one: ") + SDL_GetError());
    return;
  }
  if (!s.headless && SDL_GetCurrentVideoDriver() == std::string_view("offscreen") && !std::getenv("SDL_VIDEODRIVER")) {
    warn("window", "the display does not answer, so nobody would see the game. --headless plays without one");
    return;
  }
  for (auto [what, value] : {std::pair(SDL_GL_CONTEXT_PROFILE_MASK, int(SDL_GL_CONTEXT_PROFILE_ES)),
                             {SDL_GL_CONTEXT_MAJOR_VERSION, 2},
                             {SDL_GL_CONTEXT_MINOR_VERSION, 0},
                             {SDL_GL_DEPTH_SIZE, 0},
                             {SDL_GL_STENCIL_SIZE, 0}})
    SDL_GL_SetAttribute(what, value);
  s.beside = options.beside;
  SDL_Rect place{SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width, options.height};
  if (!s.headless) place = onDesktop(place);
  // Without any driver the server refuses what SDL tries first. SDL goes on, and says what it lacks.
  auto* before = onXError([](void*, void*) { return 0; });
  s.window = SDL_CreateWindow(options.title.c_str(), place.x, place.y, place.w, place.h,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  s.context = s.window ? SDL_GL_CreateContext(s.window) : nullptr;
  onXError(before);
  if (!s.context) {
    warn("window", std::string("there is no driver for OpenGL ES 2: ") + SDL_GetError());
    if (s.headless || options.cantDraw.empty()) return;
    for (int signal : {SIGINT, SIGTERM}) std::signal(signal, SIG_DFL);  // SDL's event for them would wait for the box
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, options.title.c_str(), options.cantDraw.c_str(), nullptr);
    return;
  }
  keepDriver();
  if (auto* icon = options.icon.empty() ? nullptr : IMG_Load(options.icon.c_str())) {
    SDL_SetWindowIcon(s.window, icon);
    SDL_FreeSurface(icon);
  }
  if (!s.headless) s.followDisplay();
  s.canvas = std::make_unique<Canvas>(true);
  framesPerSecond = s.headless ? 0 : 60;
}

Window::~Window() {
  auto& s = *_screen;
  s.canvas.reset();
  if (s.context) SDL_GL_DeleteContext(s.context);
  if (s.window) SDL_DestroyWindow(s.window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS);
}

bool Window::good() const { return _screen->canvas != nullptr; }

bool Window::frame() {
  auto& s = *_screen;
  if (!good()) return false;
  if (director) director->live = !s.headless;
  for (SDL_Event event; SDL_PollEvent(&event);) s.handle(event, *this);
  s.flushMoves();
  s.flushLate();
  s.followTyping();
  if (!s.headless) s.keepAwake();
  if (!s.hidden) {
    s.draw();
    SDL_GL_SwapWindow(s.window);
    if (s.headless) glFinish();  // nothing is swapped there, and the driver would keep whatever it has to draw
  }
  s.wait(s.hidden ? 10 : s.headless || s.watched() ? framesPerSecond : 20);
  return s.open;
}

/// What is longer or wider than the design shows its frame there.
bool Window::Screen::drawBeside() {
  Rect fit = fitted();
  Vec2 all = pixels();
  if (beside.empty() || (fit.x < 1 && fit.y < 1)) return false;
  auto frame = pictures::find(beside);
  canvas->beginWindow(all);
  float k = fit.x < 1 ? all.x / frame->size.x : all.y / frame->size.x, deep = frame->size.y * k;
  Rect whole{0, 0, frame->size.x * k, deep};
  for (bool second : {false, true}) {
    float edge = fit.x < 1 ? (second ? fit.y : fit.y + fit.height) : (second ? fit.x : fit.x + fit.width);
    float out = second ? -1.f : 1.f;
    canvas->place = fit.x < 1 ? Affine{1, 0, 0, out, 0, edge} : Affine{0, 1, out, 0, edge, 0};
    canvas->picture(*frame, whole);
  }
  canvas->end();
  return true;
}

void Window::Screen::draw() {
  canvas->begin(fitted(), drawBeside());
  if (director) director->draw(*canvas);
  canvas->end();
}

/// Even motion needs frames that all stay for the same number of refreshes: as many as still make 60 frames a second.
void Window::Screen::followDisplay() {
  SDL_DisplayMode mode{};
  SDL_GetCurrentDisplayMode(std::max(SDL_GetWindowDisplayIndex(window), 0), &mode);
  refresh = mode.refresh_rate > 0 ? float(mode.refresh_rate) : 60;
  refreshes = std::max(1, int(refresh + 1) / 60);  // 119 stands for 119.88
  vsync = SDL_GL_SetSwapInterval(refreshes) == 0;
  if (vsync) refreshes = std::max(1, SDL_GL_GetSwapInterval());  // some systems know only one
}

/// The screen stays bright through a story or a battle, and goes dark when nobody is there any more.
void Window::Screen::keepAwake() {
  bool bright = watched();
  if (bright == bool(SDL_IsScreenSaverEnabled())) bright ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

/// The display's own rhythm is better than ours: where its swap waits, we are never ahead of it, and only keep those
/// from wasting power that don't wait although they say so.
void Window::Screen::wait(float framesPerSecond) {
  if (framesPerSecond <= 0) return;
  auto step = std::chrono::duration_cast<Clock::duration>(
      std::chrono::duration<float>(vsync && watched() ? .9f * float(refreshes) / refresh : 1 / framesPerSecond));
  auto now = Clock::now();
  next = std::max(next + step, now - step);  // a late frame is not made up for
  std::this_thread::sleep_until(next);
}

bool Window::save(const std::filesystem::path& png) {
  auto& s = *_screen;
  if (!good()) return false;
  s.draw();  // what was swapped away can't be read everywhere
  int w = int(s.pixels().x), h = int(s.pixels().y);
  std::vector<uint8_t> rows(size_t(w) * size_t(h) * 4), pixels(rows.size());
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, w, h, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
  for (size_t y = 0, line = size_t(w) * 4; y < size_t(h); y++)
    std::copy_n(&rows[(size_t(h) - 1 - y) * line], line, &pixels[y * line]);
  for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;
  auto* picture = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), w, h, 32, w * 4, SDL_PIXELFORMAT_ABGR8888);
  bool good = picture && IMG_SavePNG(picture, png.c_str()) == 0;
  if (!good) warn("window", png.string() + " was not written: " + SDL_GetError());
  SDL_FreeSurface(picture);
  return good;
}

// Events

/// All fingers that moved in a frame are told together: only so can two of them pinch.
void Window::Screen::move(int id, Vec2 at) {
  auto known = std::ranges::find(moved, id, &std::pair<int, Vec2>::first);
  if (known == moved.end()) moved.push_back({id, at});
  else known->second = at;
}
void Window::Screen::flushMoves() {
  if (!moved.empty()) director->touchMoved(std::exchange(moved, {}));
}

/// The window may never hear how they end.
void Window::Screen::letGo() {
  moved.clear();
  director->touchCancelled(0);
  for (auto& [finger, id] : std::exchange(fingers, {})) director->touchCancelled(id);
}

void Window::Screen::finger(const SDL_TouchFingerEvent& e, Uint32 type) {
  Vec2 at = onStage(e.x, e.y);
  if (type == SDL_FINGERDOWN) {
    int id = 1;
    while (std::ranges::any_of(fingers, [id](auto& f) { return f.second == id; })) id++;
    fingers[e.fingerId] = id;
    flushMoves();
    director->touchBegan(id, at);
    return;
  }
  auto known = fingers.find(e.fingerId);
  if (known == fingers.end()) return;
  if (type == SDL_FINGERMOTION) return move(known->second, at);
  flushMoves();
  int id = known->second;
  fingers.erase(known);
  director->touchEnded(id, at);
}

void Window::Screen::key(const SDL_KeyboardEvent& e) {
  using Key = Typing::Key;
  bool control = e.keysym.mod & (KMOD_CTRL | KMOD_GUI), shift = e.keysym.mod & KMOD_SHIFT;
  SDL_Keycode k = e.keysym.sym;
  auto place = e.keysym.scancode;
  commanding = control && !(e.keysym.mod & (KMOD_ALT | KMOD_MODE)) && place < SDL_SCANCODE_LCTRL;
  if (k > 127 && place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_Z)  // other letters than Latin: these lie below them
    k = SDLK_a + (place - SDL_SCANCODE_A);
  if (!director->typing) return;
  auto tell = [&](Key key) { guarded("typing", [&] { director->typing->pressed(key, shift, control); }); };
  if (control)
    for (auto [code, key] :
         {std::pair(SDLK_a, Key::selectAll), {SDLK_c, Key::copy}, {SDLK_x, Key::cut}, {SDLK_v, Key::paste}})
      if (k == code) return tell(key);
  for (auto [code, key] : {std::pair(SDLK_LEFT, Key::left),
                           {SDLK_RIGHT, Key::right},
                           {SDLK_HOME, Key::home},
                           {SDLK_END, Key::end},
                           {SDLK_BACKSPACE, Key::backspace},
                           {SDLK_DELETE, Key::erase},
                           {SDLK_TAB, Key::tab},
                           {SDLK_RETURN, Key::enter},
                           {SDLK_KP_ENTER, Key::enter}})
    if (k == code) return tell(key);
}

void Window::Screen::typed(const char* utf8) {
  if (std::exchange(keyed, false) && composing) {
    late += utf8;
    return;
  }
  if (director->typing) guarded("typing", [&] { director->typing->typed(utf8); });
  flushLate();
}
void Window::Screen::flushLate() {
  auto text = std::exchange(late, {});
  if (!text.empty() && director && director->typing) guarded("typing", [&] { director->typing->typed(text); });
}

/// The screen keyboard and the input method come and go with the field that is written into.
void Window::Screen::followTyping() {
  bool wanted = director && director->typing;
  if (wanted != bool(SDL_IsTextInputActive())) wanted ? SDL_StartTextInput() : SDL_StopTextInput();
  else if (wanted && director->typing != field) SDL_ClearComposition();  // the field before has kept it
  if (field != (director ? director->typing : nullptr)) composing = false;
  field = director ? director->typing : nullptr;
  if (!wanted) return;
  Rect at = director->typing->place(), fit = fitted();
  int w = 1, h = 1;
  SDL_GetWindowSize(window, &w, &h);
  float k = fit.width / design.width, toWindow = float(w) / std::max(pixels().x, 1.f);
  SDL_Rect place{int((fit.x + at.x * k) * toWindow), int((pixels().y - fit.y - (at.y + at.height) * k) * toWindow),
                 int(at.width * k * toWindow), int(at.height * k * toWindow)};
  SDL_SetTextInputRect(&place);
}

void Window::Screen::handle(const SDL_Event& e, Window& window) {
  auto background = [&](bool away) {
    if (std::exchange(hidden, away) == away) return;
    letGo();
    pressUnseen = false;
    if (!away) seeRelease();
    if (auto f = away ? window.toBackground : window.toForeground) guarded("window", f);
  };
  if (e.type == SDL_QUIT) open = false;
  if (e.type >= SDL_KEYDOWN && e.type <= SDL_FINGERMOTION) touched = Clock::now();
  if (!director) return;
  switch (e.type) {
    case SDL_WINDOWEVENT:
      if (e.window.event == SDL_WINDOWEVENT_MINIMIZED || e.window.event == SDL_WINDOWEVENT_HIDDEN) background(true);
      if (e.window.event == SDL_WINDOWEVENT_ENTER && !hidden) seeRelease();
      if (e.window.event == SDL_WINDOWEVENT_DISPLAY_CHANGED) followDisplay();
      if (e.window.event == SDL_WINDOWEVENT_RESTORED || e.window.event == SDL_WINDOWEVENT_SHOWN) background(false);
      break;
    case SDL_APP_WILLENTERBACKGROUND: background(true); break;
    case SDL_APP_DIDENTERFOREGROUND: background(false); break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: finger(e.tfinger, e.type); break;
    case SDL_MOUSEBUTTONDOWN:
      if (e.button.button != SDL_BUTTON_LEFT) break;
      SDL_CaptureMouse(SDL_TRUE);  // a drag may leave the window
      pressUnseen = false;
      flushMoves();
      director->touchBegan(0, mouse(e.button.x, e.button.y));
      break;
    case SDL_MOUSEMOTION:
      if (pressUnseen && buttonHeld()) seePress(mouse(e.motion.x, e.motion.y));
      if (e.motion.state & SDL_BUTTON_LMASK) move(0, mouse(e.motion.x, e.motion.y));
      break;
    case SDL_MOUSEBUTTONUP:
      if (e.button.button != SDL_BUTTON_LEFT) break;
      SDL_CaptureMouse(SDL_FALSE);
      if (pressUnseen) seePress(mouse(e.button.x, e.button.y));
      flushMoves();
      director->touchEnded(0, mouse(e.button.x, e.button.y));
      break;
    case SDL_MOUSEWHEEL: {
      int x = 0, y = 0;
      SDL_GetMouseState(&x, &y);
      director->wheel(mouse(x, y), e.wheel.preciseY != 0 ? e.wheel.preciseY : float(e.wheel.y));
      break;
    }
    case SDL_KEYDOWN:
      keyed = true;
      key(e.key);
      break;
    case SDL_KEYUP: commanding = false; break;
    case SDL_TEXTINPUT:
      if (!commanding) typed(e.text.text);
      break;
    case SDL_TEXTEDITING:
      composing = *e.edit.text;
      if (director->typing) guarded("typing", [&] { director->typing->composing(e.edit.text); });
      break;
    default: break;
  }
}
