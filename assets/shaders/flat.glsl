// Signs and glows, which neither light nor fog touch: UNLIT, ADDITIVE or ICON.

VARYING vec4 color;
VARYING vec2 uv;

#ifdef VERTEX
void main() {
  gl_Position = Projected(Place());
  uv = Uv();
  color = vertexColor * mainColor;
#ifdef ICON
  color *= tintColor;
#endif
  color = Premultiplied(color);
#ifdef ADDITIVE
  color.a = 0.0;
#endif
}
#endif

#ifdef FRAGMENT
void main() {
  result = color * Picture(uv);
#ifdef ICON
  if (result.a < 0.2) discard;
#endif
}
#endif
