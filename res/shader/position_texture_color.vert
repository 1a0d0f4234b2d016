// A corner as the canvas gives it. Far outside the picture means: no picture, the colour alone.
attribute vec2 a_position;
attribute vec2 a_texCoord;
attribute vec4 a_color;
uniform vec4 u_stage;
varying mediump vec2 v_texCoord;
varying lowp vec4 v_color;
varying lowp float v_solid;
void main() {
  gl_Position = vec4(a_position * u_stage.xy + u_stage.zw, 0.0, 1.0);
  v_texCoord = a_texCoord;
  v_color = a_color;
  v_solid = a_texCoord.x < -9999.0 ? 1.0 : 0.0;
}
