// A repeating picture, shifted. 1 is its whole size, and shows the same as 0.
uniform float u_StartX, u_StartY;
void main() { gl_FragColor = texel(v_texCoord + vec2(u_StartX, u_StartY)) * v_color; }
