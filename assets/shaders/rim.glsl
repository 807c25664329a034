// The outline of what is selected: its shape in a pale shade of its owner's colour, shifted on the screen.

flat VARYING vec3 color;

#ifdef VERTEX
uniform vec2 shift;

void main() {
  gl_Position = Projected(Place());
  gl_Position.xy += shift * gl_Position.w;
  color = mix(Lifted(tintColor.rgb), vec3(1), 0.8);
}
#endif

#ifdef FRAGMENT
void main() { result = vec4(color, 1); }
#endif
