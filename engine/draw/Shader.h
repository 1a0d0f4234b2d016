#pragma once
#include <map>
#include <memory>
#include <string>

struct Frame;

/// One state of a shader, shared by all nodes that use it: writing a value changes every one of them.
class ShaderState {
public:
  /// Files are found through the search paths, and compiled when first drawn.
  ShaderState(std::string vertexFile, std::string fragmentFile);
  ~ShaderState();
  void set(const std::string& uniform, float value) { _values[uniform] = value; }
  float get(const std::string& uniform) const;                                  // 0 if it was never set
  void setPicture(const std::string& uniform, const std::string& frameOrFile);  // a second texture, all of it

private:
  friend class Canvas;
  std::string _vertex, _fragment;
  std::map<std::string, float> _values;
  std::map<std::string, std::shared_ptr<const Frame>> _pictures;
};
