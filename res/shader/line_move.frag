// A pattern that runs along a line. 1 is its whole length.
uniform float u_StartX;
void main() { gl_FragColor = texel(vec2(v_texCoord.x - u_StartX, v_texCoord.y)) * v_color; }
