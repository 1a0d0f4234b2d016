// The picture's colours, each with a factor. 1 leaves it, 5 makes it flash white.
precision mediump float;
uniform sampler2D u_texture;
uniform float u_redAdj, u_greenAdj, u_blueAdj, u_alphaAdj;
varying mediump vec2 v_texCoord;
varying lowp vec4 v_color;
varying lowp float v_solid;
void main() {
  vec4 c = max(texture2D(u_texture, v_texCoord), v_solid) * v_color;
  gl_FragColor = vec4(min(c.rgb * vec3(u_redAdj, u_greenAdj, u_blueAdj), c.a), c.a) * u_alphaAdj;
}
