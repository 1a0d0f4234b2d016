// What could stand here, as a hologram.
uniform float SpriteOpacity;
void main() {
  vec4 c = texel(v_texCoord) * v_color;
  float light = dot(c.rgb, vec3(0.3, 0.59, 0.11));
  gl_FragColor = vec4((vec3(0.1, 0.55, 0.85) * c.a + vec3(0.3, 0.8, 1.0) * light) * 0.75 * SpriteOpacity, 0.0);   // no alpha: it adds up
}
