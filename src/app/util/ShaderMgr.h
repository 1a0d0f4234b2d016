#pragma once
#include <map>

#include "engine/core/Core.h"
#include "engine/draw/Shader.h"
#include "src/app/Services.h"

/// The game's shaders. All nodes with the same one share its state: what is set there shows on every one of them.
class ShaderMgr : public Owner {
public:
  enum Id {
    rgba_actor,  // see tint
    move_city    // a hologram. SpriteOpacity: 0 to 1
  };
  std::shared_ptr<ShaderState> getShaderGL(Id);
  /// Factors of a picture's colours.
  static void tint(ShaderState&, float red, float green, float blue, float alpha = 1);

private:
  std::map<Id, std::shared_ptr<ShaderState>> _states;
};
