/*
 * Holds what a shader is drawn with: two file names, and the values and pictures given to its
 * uniforms.
 */
#include "engine/draw/Shader.h"

#include "engine/draw/Pictures.h"

ShaderState::ShaderState(std::string vertexFile, std::string fragmentFile)
    : _vertex(std::move(vertexFile)), _fragment(std::move(fragmentFile)) {}
ShaderState::~ShaderState() = default;
float ShaderState::get(const std::string& uniform) const {
  auto at = _values.find(uniform);
  return at == _values.end() ? 0 : at->second;
}
void ShaderState::setPicture(const std::string& uniform, const std::string& frameOrFile) {
  // Shares ownership, so the frame lives at least until this uniform gets another.
  _pictures[uniform] = pictures::find(frameOrFile);
}
