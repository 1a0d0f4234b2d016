// A corner as the canvas gives it.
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
