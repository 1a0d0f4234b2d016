/*
 * Makes each shader state on first request and hands out the same one from then on.
 */
#include "src/app/util/ShaderMgr.h"

std::shared_ptr<ShaderState> ShaderMgr::getShaderGL(Id id) {
  static const std::map<Id, std::string> files{{rgba_actor, "shader/rgba.frag"},
                                               {move_city, "shader/HightLightMode.frag"}};
  // A new id gets an empty entry here, filled just below. An Id without a line in `files` makes
  // files.at throw.
  auto& state = _states[id];
  if (!state) state = std::make_shared<ShaderState>("shader/position_texture_color.vert", files.at(id));
  return state;
}

void ShaderMgr::tint(ShaderState& state, float red, float green, float blue, float alpha) {
  state.set("u_redAdj", red);
  state.set("u_greenAdj", green);
  state.set("u_blueAdj", blue);
  state.set("u_alphaAdj", alpha);
}
