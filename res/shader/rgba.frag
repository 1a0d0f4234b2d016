// The picture's colours, each with a factor. 1 leaves it, 5 makes it flash white.
uniform float u_redAdj, u_greenAdj, u_blueAdj, u_alphaAdj;
void main() {
  vec4 c = texel(v_texCoord) * v_color;
  gl_FragColor = vec4(min(c.rgb * vec3(u_redAdj, u_greenAdj, u_blueAdj), c.a), c.a) * u_alphaAdj;
}
