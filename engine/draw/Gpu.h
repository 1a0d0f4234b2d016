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

  Program _plain, _grey;
  std::map<std::string, Program> _own;  // by the names of both files
  GLuint _vertices = 0, _indices = 0;
};
