// A repeating picture, shifted, and its colours, each with a factor.
uniform float u_StartX, u_StartY, u_redAdj, u_greenAdj, u_blueAdj;
void main() {
  vec4 c = texel(v_texCoord + vec2(u_StartX, u_StartY)) * v_color;
  gl_FragColor = vec4(min(c.rgb * vec3(u_redAdj, u_greenAdj, u_blueAdj), c.a), c.a);
}
