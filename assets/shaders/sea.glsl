// Water: clear at the coast and darker with its depth, with ripples, glints, and surf that runs up to the land.

flat VARYING vec3 deep, shallow;
VARYING vec4 uvDepthAndFog;
VARYING vec4 waveUvs;

#ifdef VERTEX
uniform vec2 detailScale;

void main() {
  vec3 place = Place();
  gl_Position = Projected(place);
  deep = mainColor.rgb;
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

  float cover = smoothstep(0.0, 0.025, depth) * min(0.6 + depth * 2.0 + foam, 1.0);
  result = Fogged(vec4(mix(water, vec3(0.96, 0.98, 1), min(foam + glint, 1.0)), 1) * cover, uvDepthAndFog.w);
}
#endif
