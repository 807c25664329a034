// Water: clear at the coast and darker with its depth, with ripples, glints, and surf that runs up to the land.

flat VARYING vec3 deep, shallow;
flat VARYING float body;  // 0 leaves only the ripples and the surf, over water that is painted on the ground
VARYING vec4 uvDepthAndFog;
VARYING vec4 waveUvs;

#ifdef VERTEX
uniform vec2 detailScale;

void main() {
  vec3 place = Place();
  gl_Position = Projected(place);
  deep = mainColor.rgb;
  body = mainColor.a;
  shallow = highlight.rgb;
  uvDepthAndFog = vec4(Uv(), vertexColor.r, FogDepth(place));
  vec2 at = (place.xz + eyeAndTime.xz) * detailScale;
  waveUvs = vec4(at, at * 0.61) + eyeAndTime.w * vec4(0.011, 0.019, -0.009, -0.007);
}
#endif

#ifdef FRAGMENT
const float SurfDepth = 0.22;  // where it begins

void main() {
  float depth = uvDepthAndFog.z * Picture(uvDepthAndFog.xy).r;
  // Two fields of waves drift through each other.
  float wave = texture(second, waveUvs.xy).g + texture(second, waveUvs.zw).b - 1.0;
  vec3 water = mix(shallow, deep, smoothstep(0.0, 0.8, depth + wave * 0.06)) * (1.0 + wave * 0.13);
  float glint = smoothstep(0.46, 0.66, wave) * 0.22;

  float roller = fract(depth * 9.0 + eyeAndTime.w * 0.17 + wave * 0.3);
  float crest = smoothstep(0.0, 0.08, roller) * (1.0 - smoothstep(0.08, 0.5, roller));
  float nearCoast = max(1.0 - depth / SurfDepth, 0.0);
  float foam = nearCoast * (crest * 0.6 + nearCoast * nearCoast * (0.45 + wave * 0.5));

  float cover = min(0.6 + depth * 2.0, 1.0) * body;
  vec4 stirred = mix(vec4(deep * 0.5, 1) * max(-wave, 0.0) * 0.22, vec4(water, 1), cover);
  float white = min(foam * 0.8 + glint + max(wave, 0.0) * 0.05, 1.0);
  result = Fogged(mix(stirred, vec4(0.96, 0.98, 1, 1), white) * smoothstep(0.0, 0.025, depth), uvDepthAndFog.w);
}
#endif
