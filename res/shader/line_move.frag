// A pattern that runs along a line. 1 is its whole length.
precision highp float;
uniform sampler2D u_texture;
uniform float u_StartX;
varying mediump vec2 v_texCoord;
varying lowp vec4 v_color;
void main() { gl_FragColor = texture2D(u_texture, vec2(v_texCoord.x - u_StartX, v_texCoord.y)) * v_color; }
