// Particles, lines and trails, whose corners come ready made.

VARYING vec4 color;
VARYING vec2 uv;

#ifdef VERTEX
void main() {
  gl_Position = Projected(vertex);
  color = vertexColor * (1.0 - Fog(FogDepth(vertex)));
  uv = vertexUv;
}
#endif

#ifdef FRAGMENT
void main() { result = color * Picture(uv); }
#endif
