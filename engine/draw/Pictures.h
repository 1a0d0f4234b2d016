#pragma once
#include <memory>
#include <string>

#include "engine/core/Geometry.h"

/// A picture from a sheet or a file, as it is kept for drawing.
struct Frame {
  std::string name;
  uint32_t texture = 0;
  Vec2 size;  // points, the whole picture with what was trimmed
  Rect part;  // what is drawn of it, from its lower left corner
  float u0 = 0, v0 = 0, u1 = 1, v1 = 1;
  struct {
    float left = 0, top = 0, right = 0, bottom = 0;
  } slice;  // points that keep their size when stretched
  bool sliced() const { return slice.left + slice.top + slice.right + slice.bottom > 0; }
};

/// Where pictures come from. A sprite is found by its frame name, whichever sheet holds it; sheets load when first
/// asked. What is missing is a placeholder, one log line, and remembered.
namespace pictures {
void index();  // reads which frame lies in which sheet; no pictures yet
std::shared_ptr<const Frame> find(const std::string& frameOrFile);
bool has(const std::string& frame);
bool load(const std::string& sheetOrFile);     // ahead of its use, by a worker; false: there is none
void release(const std::string& sheetOrFile);  // when nobody shows it any more
size_t memory();
}  // namespace pictures

enum class Blend : uint8_t { normal, additive, replace };  // replace: (source alpha, zero), cuts holes
