#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "engine/core/Geometry.h"

/// What lies on the GPU, by numbers of our own: a frame can name its texture long before anything is read, and what was
/// released comes back by itself when it is shown again.
namespace textures {
uint32_t file(const std::string& path);  // nothing is read yet; the same file is the same texture
uint32_t page(const std::string& name);  // one that files are laid into side by side, so that they are drawn together
Vec2 lay(uint32_t page, uint32_t file, int height);  // where its upper left corner lies; no file is wider than 2048
void ahead(uint32_t);                                // a worker reads it from now on
Vec2 pixels(uint32_t);                               // of a file: read from its head
/// Transparent, to write into; or to draw into, by the GPU alone.
uint32_t blank(int width, int height, bool target = false);
void write(uint32_t, int x, int y, int width, int height, const void* rgba);  // premultiplied, rows from the top
void newFrame();                                                              // of the window
uint32_t bind(uint32_t);                                                      // the GL name, with everything uploaded
void repeat(uint32_t);   // what lies beyond its edge is the picture again
void shrink(uint32_t);   // from the next time that it is read: a file that is also shown at a third of its size or less
void release(uint32_t);  // its memory; a blank one is gone
size_t memory();         // bytes on the GPU
void forget();           // whatever came from files is read anew when it is shown again, and pages are empty
void lost();             // the window is gone, and all that lay on its GPU: it comes back in the next one
}  // namespace textures
