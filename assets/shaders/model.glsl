// Things in the light of the sun: LIT, BUILDING, TROOP, COVERT, STEEPED or CLEAR.

VARYING vec4 color;
#ifdef TEXTURED
VARYING vec3 uvAndFog;
#endif

#ifdef VERTEX
vec4 Paint() {
  vec4 paint = vertexColor * mainColor;
  vec3 light = Daylight();
  float owned = normalAndOwned.w;
#if defined(BUILDING)
  return vec4(paint.rgb * mix(vec3(1), tintColor.rgb, owned) * light + highlight.rgb * owned * 0.15, 1);
#elif defined(TROOP)
  return vec4(paint.rgb * mix(vec3(1), Lifted(tintColor.rgb), owned) * light, 1);
#elif defined(COVERT)
  return vec4(mix(vertexColor.rgb, vec3(0.8), 0.5) * mainColor.rgb * light, min(paint.a, 0.5));
#elif defined(STEEPED)
  return vec4(mix(paint.rgb, tintColor.rgb, 0.6) * light + positionAndLight.w, paint.a * tintColor.a);
#elif defined(CLEAR)
  return vec4(paint.rgb * light, paint.a);
#else
  return vec4(paint.rgb * light, 1);
#endif
}

void main() {
  vec3 place = Place();
  gl_Position = Projected(place);
#ifdef TEXTURED
  color = Premultiplied(Paint());
  uvAndFog = vec3(Uv(), FogDepth(place));
#else
  color = Fogged(Premultiplied(Paint()), FogDepth(place));
#endif
}
#endif

#ifdef FRAGMENT
void main() {
#ifdef TEXTURED
  result = Fogged(color * Picture(uvAndFog.xy), uvAndFog.z);
#else
  result = color;
#endif
}
#endif
