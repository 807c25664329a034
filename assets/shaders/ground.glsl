// The land: its picture, and a grain over it that keeps it crisp from close by.

VARYING vec4 colorAndFog;
VARYING vec4 uvs;  // of the picture and of the grain

#ifdef VERTEX
uniform vec2 detailScale;

// The depth at which the line of sight meets the flat ground. A trace of the height keeps hills in their order.
float FlattenedDepth(vec3 place) {
  vec3 sight = mix(forwardAndPerspective.xyz, place, forwardAndPerspective.w);
  float level = fogAndFloor.z + 0.005 * (place.y + eyeAndTime.y);
  vec4 met = Projected(place + sight * (level - place.y) / min(sight.y, -1e-3));
  return min(met.z / met.w, 0.99999);
}

void main() {
  vec3 place = Place();
  gl_Position = Projected(place);
  if (fogAndFloor.w > 0.0 && gl_Position.w > 0.0) gl_Position.z = FlattenedDepth(place) * gl_Position.w;
  colorAndFog = vec4(vertexColor.rgb * mainColor.rgb * Daylight() * 2.0, FogDepth(place));
  uvs = vec4(Uv(), (place.xz + eyeAndTime.xz) * detailScale);
}
#endif

#ifdef FRAGMENT
void main() {
  result = Fogged(vec4(colorAndFog.rgb * Picture(uvs.xy).rgb * texture(second, uvs.zw).r, 1), colorAndFog.a);
}
#endif
