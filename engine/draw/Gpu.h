#pragma once
#include <GLES2/gl2.h>

#include <map>
#include <string>

#include "engine/draw/Canvas.h"

/// The side of the canvas that talks to OpenGL ES 2. It touches the GPU only when a frame is complete.
struct Canvas::Gpu {
  static std::shared_ptr<Gpu> shared(bool make);  // none without a window
  Gpu();
  ~Gpu();
  void draw(Canvas&);
  float sharpness = 1;  // the window's pixels a point

private:
  struct Program {
    GLuint id = 0;
    GLint stage = -1;  // from points to the target
    std::map<std::string, GLint, std::less<>> places;
  };
  Program& program(const State&);
  Program link(const std::string& vertex, const std::string& fragment, const std::string& vertexName,
               const std::string& fragmentName);
  void set(Program&, const ShaderState&);
  void clear(const Canvas&);
  void upload(const Canvas&);
  static void clip(const Canvas&, const Rect&);
  static int drawQuads(size_t firstCorner, size_t corners);
  static size_t blurred(const Canvas&);
  void blur(const Rect& port, float share, bool again);
  void prepareBlur(GLsizei width, GLsizei height);

  Program _plain, _grey, _soft;
  std::map<std::string, Program> _own;  // by the names of both files
  GLuint _vertices = 0, _indices = 0;
  struct Blur {
    GLsizei width = 0, height = 0;
    GLuint sharp = 0, soft[2] = {}, targets[2] = {};  // the window as it is, and twice a small picture to blur it in
    const void* by = nullptr;
    bool rests = false;  // what it shows is from the frame before
  } _blur;
};
