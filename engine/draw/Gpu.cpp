/*
 * Turns a finished canvas into OpenGL ES 2 calls. One object is shared by its users and holds the
 * programs, a buffer for corners, a fixed index list and the textures of the blur. For each frame,
 * draw picks the target, clears it, uploads the corners of all batches at once and then goes
 * through the batches in order, setting program, textures, blending and clip before drawQuads. A
 * batch that asks for a blur draws no quads of its own but softens what the window shows so far.
 * Colours are premultiplied throughout, and all of this needs a current GL context.
 */
#include "engine/draw/Gpu.h"

#include <cstddef>
#include <cstdlib>

#include "engine/core/Files.h"
#include "engine/draw/Textures.h"

// 16383 quads have 65532 corners, so the highest index is 65531 and fits into a uint16_t. Longer
// batches are split by drawQuads.
static constexpr size_t quadsInOneDraw = 16383;  // indices have 16 bits

// u_stage holds a scale in xy and an offset in zw, so the same shader serves points on a canvas
// and the ready-made corners of the blur.
static const char* const plainVertex = R"(
attribute vec2 a_position;
attribute vec2 a_texCoord;
attribute vec4 a_color;
uniform vec4 u_stage;
varying vec2 v_texCoord;
varying vec4 v_color;
void main() {
  gl_Position = vec4(a_position * u_stage.xy + u_stage.zw, 0.0, 1.0);
  v_texCoord = a_texCoord;
  v_color = a_color;
}
)";
/// Stands before every fragment shader. Medium precision is too coarse for a page 4096 wide, and takes software
/// rasterisers twice as long. Of a picture that has smaller copies the larger one is taken for longer: it stays sharp.
static const char* const fragmentHead = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
uniform sampler2D u_texture;
varying vec2 v_texCoord;
varying vec4 v_color;
vec4 texel(vec2 at) { return max(texture2D(u_texture, at, -0.6), float(v_texCoord.x < -9999.0)); }  // no picture: white
#line 1
)";
// A u below -9999 makes texel return white, so what has no picture is drawn in its bare colour by
// the same program and needs no switch.
static const char* const plainFragment = "void main() { gl_FragColor = texel(v_texCoord) * v_color; }";
static const char* const greyFragment = R"(
void main() {
  vec4 c = texel(v_texCoord) * v_color;
  gl_FragColor = vec4(vec3(dot(c.rgb, vec3(0.299, 0.587, 0.114))), c.a);
}
)";
/// The mean of four places around.
static const char* const softFragment = R"(
uniform vec2 u_step;
void main() {
  vec2 back = vec2(u_step.x, -u_step.y);
  gl_FragColor = 0.25 * (texture2D(u_texture, v_texCoord + u_step) + texture2D(u_texture, v_texCoord - u_step) +
                         texture2D(u_texture, v_texCoord + back) + texture2D(u_texture, v_texCoord - back));
}
)";

// Only a weak pointer is kept here: the object goes with its last user, and a later call with
// `make` builds a new one. Without `make` the answer may be null.
std::shared_ptr<Canvas::Gpu> Canvas::Gpu::shared(bool make) {
  static std::weak_ptr<Gpu> one;
  auto gpu = one.lock();
  if (!gpu && make) one = gpu = std::make_shared<Gpu>();
  return gpu;
}

Canvas::Gpu::Gpu() {
  _plain = link(plainVertex, plainFragment, "", "");
  _grey = link(plainVertex, greyFragment, "", "");
  _soft = link(plainVertex, softFragment, "", "");
  glGenBuffers(1, &_vertices);
  glGenBuffers(1, &_indices);
  std::vector<uint16_t> corners;
  corners.reserve(quadsInOneDraw * 6);
  // Two triangles a quad, over corners 0 1 2 and 0 2 3; the second quad has 4 5 6 and 4 6 7. The
  // list never changes, so it is uploaded once.
  for (size_t i = 0; i < quadsInOneDraw * 4; i += 4)
    for (size_t c : {0, 1, 2, 0, 2, 3}) corners.push_back(uint16_t(i + c));
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(corners.size() * 2), corners.data(), GL_STATIC_DRAW);
}
Canvas::Gpu::~Gpu() { textures::lost(); }

/// Names the file and the line of the first fault.
static GLuint compile(GLenum kind, const std::string& text, const std::string& name) {
  GLuint shader = glCreateShader(kind);
  // Fragment shaders get the head with u_texture, v_texCoord, v_color and texel in front. The
  // #line at its end keeps the head out of the line numbers in error messages.
  const char* parts[] = {kind == GL_FRAGMENT_SHADER ? fragmentHead : "", text.c_str()};
  glShaderSource(shader, 2, parts, nullptr);
  glCompileShader(shader);
  GLint good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (good) return shader;
  char log[1024] = {};
  glGetShaderInfoLog(shader, sizeof log, nullptr, log);
  std::string said = log;
  auto at = said.find("0:");  // "0:12(3): error: ..." or "ERROR: 0:12: ..."
  // From "ERROR: 0:12: ..." atoi reads 12 and stops at the colon, so the warning begins with the
  // name and ":12". A log without "0:" gives no line.
  std::string line = at == said.npos ? "" : ":" + std::to_string(std::atoi(said.c_str() + at + 2));
  warn("shader", name + line + ": " + said.substr(0, said.find('\n')));
  glDeleteShader(shader);
  return 0;
}

// On any failure the Program returned has id 0, after a warning; callers test that id before they
// use it.
Canvas::Gpu::Program Canvas::Gpu::link(const std::string& vertex, const std::string& fragment,
                                       const std::string& vertexName, const std::string& fragmentName) {
  Program p;
  GLuint v = compile(GL_VERTEX_SHADER, vertex, vertexName),
         f = v ? compile(GL_FRAGMENT_SHADER, fragment, fragmentName) : 0;
  if (!f) return p;
  p.id = glCreateProgram();
  glAttachShader(p.id, v);
  glAttachShader(p.id, f);
  // Fixed places for the attributes, the same in every program: blur and drawQuads set pointers 0,
  // 1 and 2 without asking. This has an effect only if done before linking.
  for (auto [at, name] : {std::pair(0u, "a_position"), {1u, "a_texCoord"}, {2u, "a_color"}})
    glBindAttribLocation(p.id, at, name);
  glLinkProgram(p.id);
  glDeleteShader(v);
  glDeleteShader(f);
  GLint good = 0;
  glGetProgramiv(p.id, GL_LINK_STATUS, &good);
  if (!good) {
    char log[1024] = {};
    glGetProgramInfoLog(p.id, sizeof log, nullptr, log);
    warn("shader", fragmentName + " does not go with " + vertexName + ": " + log);
    glDeleteProgram(p.id);
    return {};
  }
  p.stage = glGetUniformLocation(p.id, "u_stage");
  return p;
}

// An own shader goes before grey. Programs are kept by both file names, failures too, so a broken
// shader is read and reported once. The reference stays good because a std::map does not move its
// entries, and draw compares addresses to see whether the program changed.
Canvas::Gpu::Program& Canvas::Gpu::program(const State& s) {
  if (!s.shader) return s.grey ? _grey : _plain;
  auto [at, isNew] = _own.try_emplace(s.shader->_vertex + "\n" + s.shader->_fragment);
  if (isNew) {
    auto vertex = files().read(s.shader->_vertex), fragment = files().read(s.shader->_fragment);
    if (!vertex) warn("shader", s.shader->_vertex + " is missing");
    else if (!fragment) warn("shader", s.shader->_fragment + " is missing");
    else at->second = link(*vertex, *fragment, s.shader->_vertex, s.shader->_fragment);
  }
  return at->second.id ? at->second : _plain;  // a broken one draws plainly
}

// The program must already be in use, since glUniform writes to the current one. Places are looked
// up once by name; a name the shader lacks is kept as -1, which GL ignores.
void Canvas::Gpu::set(Program& p, const ShaderState& s) {
  auto place = [&](const std::string& name) {
    auto [at, isNew] = p.places.try_emplace(name);
    if (isNew) at->second = glGetUniformLocation(p.id, name.c_str());
    return at->second;
  };
  for (auto& [name, value] : s._values) glUniform1f(place(name), value);
  // Unit 0 stays with u_texture, the batch's own picture, so further pictures count from 1.
  // Afterwards unit 0 is made active again, for the binds that follow.
  int unit = 1;
  for (auto& [name, frame] : s._pictures) {
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    textures::bind(frame->texture);
    glUniform1i(place(name), unit++);
  }
  glActiveTexture(GL_TEXTURE0);
}

void Canvas::Gpu::clear(const Canvas& c) {
  // glClear respects the scissor, which would leave the borders uncleared; draw turns it on again
  // afterwards.
  glDisable(GL_SCISSOR_TEST);
  if (!c._clear) return;
  // Premultiplied like everything drawn: red 255 with alpha 51 is cleared as 0.2 red and 0.2
  // alpha.
  float a = float(c._clear->a) / 255;
  glClearColor(float(c._clear->r) / 255 * a, float(c._clear->g) / 255 * a, float(c._clear->b) / 255 * a, a);
  glClear(GL_COLOR_BUFFER_BIT);
}

/// The corners of all batches, one after the other.
void Canvas::Gpu::upload(const Canvas& c) {
  size_t corners = 0;
  for (size_t i = 0; i < c._open; i++) corners += c._batches[i]->used;
  glBindBuffer(GL_ARRAY_BUFFER, _vertices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
  // Room for everything is asked for first, without data, so the driver may hand out fresh memory
  // instead of waiting for draws that still read the old. The batches then fill it in order: after
  // one of 8 corners the next begins at corner 8.
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(corners * sizeof(Vertex)), nullptr, GL_STREAM_DRAW);
  for (size_t i = 0, at = 0; i < c._open; at += c._batches[i++]->used)
    glBufferSubData(GL_ARRAY_BUFFER, GLintptr(at * sizeof(Vertex)), GLsizeiptr(c._batches[i]->used * sizeof(Vertex)),
                    c._batches[i]->vertices.data());
  for (GLuint i = 0; i < 3; i++) glEnableVertexAttribArray(i);
}

/// From points to the pixels of the target.
void Canvas::Gpu::clip(const Canvas& c, const Rect& clip) {
  // Both edges are rounded, and the size is their difference, so clips that touch in points also
  // touch in pixels. With 640 points on 960 pixels, a clip at 10 that is 5 wide runs from 15 to 23
  // (22.5 rounded), and its neighbour starts at 23.
  const Rect &port = c._port, &all = c._clips[0];
  auto pixel = [](float at, float from, float length, float portFrom, float portLength) {
    return GLint(std::lround(portFrom + (at - from) / length * portLength));
  };
  GLint left = pixel(clip.x, all.x, all.width, port.x, port.width),
        right = pixel(clip.x + clip.width, all.x, all.width, port.x, port.width);
  GLint low = pixel(clip.y, all.y, all.height, port.y, port.height),
        high = pixel(clip.y + clip.height, all.y, all.height, port.y, port.height);
  glScissor(left, low, right - left, high - low);
}

static constexpr GLsizei softWidth = 160, softHeight = 284;  // a quarter of the design

// The small textures and their framebuffers are made once, the sharp one again whenever the size
// of the port changes.
void Canvas::Gpu::prepareBlur(GLsizei width, GLsizei height) {
  auto& b = _blur;
  auto make = [](GLuint& texture, GLenum format, GLsizei w, GLsizei h) {
    if (!texture) glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GLint(format), w, h, 0, format, GL_UNSIGNED_BYTE, nullptr);
    // Without these settings the textures could not be sampled: the default filter expects smaller
    // copies, and ES 2 wants clamping for sizes that are no powers of two.
    for (GLenum side : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, side, GL_LINEAR);
    for (GLenum way : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, way, GL_CLAMP_TO_EDGE);
  };
  if (!b.sharp) {
    glGenFramebuffers(2, b.targets);
    for (int i : {0, 1}) {
      make(b.soft[i], GL_RGBA, softWidth, softHeight);
      glBindFramebuffer(GL_FRAMEBUFFER, b.targets[i]);
      glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, b.soft[i], 0);
    }
    // blur copies from the bound framebuffer next, so the window must be bound again.
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
  }
  if (b.width == width && b.height == height) return;
  // RGB has no alpha to copy and reads as alpha 1, so the blurred picture is opaque before `share`
  // is applied.
  make(b.sharp, GL_RGB, b.width = width, b.height = height);
}

/// The draw that hides all before it behind a blur; 0: none does.
size_t Canvas::Gpu::blurred(const Canvas& c) {
  // Searched from the end, as the last full blur hides the most. One at index 0 has nothing before
  // it, so 0 can also stand for none.
  for (size_t i = c._open; i-- > 0;)
    if (c._batches[i]->state.blur == 255) return i;
  return 0;
}

/// Of what the window shows there by now, or `again` what the frame before has shown.
void Canvas::Gpu::blur(const Rect& port, float share, bool again) {
  if (!_soft.id) return;
  if (!again) {
    prepareBlur(GLsizei(port.width), GLsizei(port.height));
    glBindTexture(GL_TEXTURE_2D, _blur.sharp);
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, GLint(port.x), GLint(port.y), _blur.width, _blur.height);
  }

  static constexpr float corners[] = {-1, -1, 0, 0, 1, -1, 1, 0, -1, 1, 0, 1, 1, 1, 1, 1};  // x, y, u, v
  // With no buffer bound, the pointers below are addresses in memory; otherwise GL would take them
  // as offsets into the buffer.
  glBindBuffer(GL_ARRAY_BUFFER, 0);
  glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, 4 * sizeof(float), corners);
  glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, 4 * sizeof(float), corners + 2);
  glDisableVertexAttribArray(2);
  // One constant colour for all four corners. As it is premultiplied, a share of 0.5 lays the blur
  // half over the sharp picture.
  glVertexAttrib4f(2, share, share, share, share);
  glDisable(GL_SCISSOR_TEST);
  auto draw = [](const Program& program, GLuint picture) {
    glUniform4f(program.stage, 1, 1, 0, 0);
    glBindTexture(GL_TEXTURE_2D, picture);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
  };
  if (!again) {
    glUseProgram(_soft.id);
    glDisable(GL_BLEND);
    glViewport(0, 0, softWidth, softHeight);
    GLint step = glGetUniformLocation(_soft.id, "u_step");
    // Two passes: the sharp copy into the first small texture, then that into the second, since a
    // texture must not be read while it is drawn to. The result stays in soft[1], where `again`
    // finds it in the next frame.
    for (int i : {0, 1}) {
      float reach = i ? .5f : .25f;  // pixels of the small picture
      glBindFramebuffer(GL_FRAMEBUFFER, _blur.targets[i]);
      glUniform2f(step, reach / softWidth, reach / softHeight);
      draw(_soft, i ? _blur.soft[0] : _blur.sharp);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(GLint(port.x), GLint(port.y), _blur.width, _blur.height);
    glEnable(GL_BLEND);
  }
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glUseProgram(_plain.id);
  draw(_plain, _blur.soft[1]);

  // Back to what upload has set up; drawQuads relies on the bound buffer and on all three arrays.
  glEnable(GL_SCISSOR_TEST);
  glEnableVertexAttribArray(2);
  glBindBuffer(GL_ARRAY_BUFFER, _vertices);
}

/// Of what was uploaded. Returns how many draws that took.
int Canvas::Gpu::drawQuads(size_t firstCorner, size_t corners) {
  int draws = 0;
  for (size_t done = 0; done < corners; draws++) {
    // ES 2 cannot add a base to the indices, so the pointers move on instead. 70000 corners take
    // two draws: 65532, then 4468, which are 1117 quads or 6702 indices.
    size_t now = std::min(corners - done, quadsInOneDraw * 4);
    auto from = [&](size_t field) {
      return reinterpret_cast<const void*>((firstCorner + done) * sizeof(Vertex) + field);
    };
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), from(offsetof(Vertex, x)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), from(offsetof(Vertex, u)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), from(offsetof(Vertex, color)));
    glDrawElements(GL_TRIANGLES, GLsizei(now / 4 * 6), GL_UNSIGNED_SHORT, nullptr);
    done += now;
  }
  return draws;
}

void Canvas::Gpu::draw(Canvas& c) {
  for (size_t i = 0; i < c._open; i++) textures::ahead(c._batches[i]->state.texture);  // all that is new, side by side
  GLuint target = 0;
  if (c._texture) {
    GLuint texture = textures::bind(c._texture);
    glGenFramebuffers(1, &target);
    glBindFramebuffer(GL_FRAMEBUFFER, target);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
  } else {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    textures::newFrame();
  }
  clear(c);  // also beside the design: nothing of older frames may show there
  const Rect &port = c._port, &all = c._clips[0];
  glViewport(GLint(port.x), GLint(port.y), GLsizei(port.width), GLsizei(port.height));
  glEnable(GL_SCISSOR_TEST);
  glEnable(GL_BLEND);
  upload(c);

  // What is blurred is drawn in every second frame only: nobody sees it, and a computer without a GPU has time again.
  size_t hidden = _soft.id ? blurred(c) : 0;
  if (!c._texture && all == design) {  // not beside it
    // The blur rests only if the same blurredBy was there in the frame before, and then every
    // other time. When it first appears, frame 1 is drawn in full, frame 2 shows the kept picture,
    // frame 3 is drawn in full again.
    const void* by = hidden ? c._batches[hidden]->blurredBy : nullptr;
    bool stays = std::exchange(_blur.by, by) == by && by;
    _blur.rests = stays && !_blur.rests;
  }

  Program* current = nullptr;
  size_t first = 0;
  for (size_t i = 0; i < c._open; i++) {
    const Batch& b = *c._batches[i];
    if (i < hidden && _blur.rests) {
      // Skipped corners were uploaded all the same, so they must be counted, or later batches
      // would draw the wrong ones.
      first += b.used;
      continue;
    }
    if (b.state.blur) {
      blur(port, float(b.state.blur) / 255, _blur.rests && i == hidden);
      // blur has changed the program and also u_stage of _plain, so the next batch must set both
      // again.
      current = nullptr;
      continue;
    }
    Program& p = program(b.state);
    if (&p != current) {
      current = &p;
      glUseProgram(p.id);
      // Points to the range from -1 to 1: with all.x 0 and a width of 640, x 0 gives -1 and x 640
      // gives 2 - 1 = 1.
      glUniform4f(p.stage, 2 / all.width, 2 / all.height, -1 - 2 * all.x / all.width, -1 - 2 * all.y / all.height);
    }
    if (b.state.shader) set(p, *b.state.shader);
    if (b.state.texture) textures::bind(b.state.texture);
    // The source factor is one because colours are already multiplied by alpha. `replace`
    // overwrites the target, alpha included.
    glBlendFunc(GL_ONE, b.state.replace ? GL_ZERO : GL_ONE_MINUS_SRC_ALPHA);
    clip(c, c._clips[b.state.clip]);
    c._drawn += drawQuads(first, b.used);
    first += b.used;
  }
  glDisable(GL_SCISSOR_TEST);
  if (target) {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDeleteFramebuffers(1, &target);
  }
}
