// A picture that falls apart where the mask is light first, with a glow along the edge.
uniform sampler2D u_mask_texture;
uniform float u_Alpha;                       // 1: whole, 0: gone
void main() {
  vec4 c = texel(v_texCoord) * v_color;
  float left = u_Alpha * 1.1 - texture2D(u_mask_texture, v_texCoord).r;
  float edge = smoothstep(0.1, 0.0, left) * step(u_Alpha, 0.99);
  gl_FragColor = (c + vec4(0.5, 0.9, 1.0, 0.0) * edge * c.a) * smoothstep(0.0, 0.04, left);
}
