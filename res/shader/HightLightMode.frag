// What could stand here, as a hologram.
precision mediump float;
uniform sampler2D u_texture;
uniform float SpriteOpacity;
varying mediump vec2 v_texCoord;
varying lowp vec4 v_color;
void main() {
  vec4 c = texture2D(u_texture, v_texCoord) * v_color;
  float light = dot(c.rgb, vec3(0.3, 0.59, 0.11));
  gl_FragColor = vec4((vec3(0.1, 0.55, 0.85) * c.a + vec3(0.3, 0.8, 1.0) * light) * 0.75 * SpriteOpacity, 0.0);   // no alpha: it adds up
}
