// What all shaders of the world begin with. Places are relative to the camera, which keeps them exact far out on a
// map. Results and textures have their alpha multiplied in. In software a pixel costs about as much as a vertex and
// there are far more of them, so whatever can be is worked out for the vertex.

layout(std140) uniform ShotBlock {
  mat4 toClip;
  vec4 eyeAndTime;
  vec4 forwardAndPerspective;
  vec4 toSun;
  vec4 sunLight, skyLight, groundLight, shadowColor;
  vec4 fogColor;     // alpha: how thick it gets
  vec4 fogAndFloor;  // where it starts, 1 / its depth; the height of the flat ground, and whether there is one
  vec4 clouds;       // how dark their shadows are, 1 / their size, and how far they have come
};

#ifdef VERTEX
layout(location = 0) in vec3 vertex;
layout(location = 1) in vec4 normalAndOwned;
layout(location = 2) in vec4 vertexColor;
layout(location = 3) in vec2 vertexUv;
layout(location = 4) in vec4 positionAndLight;
layout(location = 5) in vec4 rotation;
layout(location = 6) in vec3 scale;
layout(location = 7) in vec4 mainColor;
layout(location = 8) in vec4 tintColor;
layout(location = 9) in vec4 highlight;

uniform vec4 uvScaleAndOffset;

vec3 Turned(vec3 v) {
  vec3 t = 2.0 * cross(rotation.xyz, v);
  return v + rotation.w * t + cross(rotation.xyz, t);
}

vec3 Place() { return positionAndLight.xyz + Turned(vertex * scale); }
vec4 Projected(vec3 place) { return vec4(place, 1) * toClip; }
vec2 Uv() { return vertexUv * uvScaleAndOffset.xy + uvScaleAndOffset.zw; }

// It is brighter between the shadows of the clouds, and cool in them. They are wide enough to be worked out for the vertex.
vec3 CloudLight(vec3 place) {
  vec2 at = (place.xz + eyeAndTime.xz) * clouds.y + clouds.zw;
  vec2 bent = at + 0.7 * sin(at.yx * 1.6 + vec2(0.4, 2.1));
  float cover = sin(bent.x) + sin(bent.y * 1.2) + 0.35 * sin(3.1 * bent.x - 2.3 * bent.y);
  return 1.0 + clouds.x * (0.3 - smoothstep(0.35, 1.35, cover) * vec3(1.0, 0.92, 0.75));
}

// The light that falls on the vertex. One without a normal keeps its colour.
vec3 Daylight() {
  vec3 stretched = normalAndOwned.xyz / scale;
  float square = dot(stretched, stretched);
  vec3 normal = Turned(stretched * inversesqrt(max(square, 1e-20)));
  vec3 light = mix(groundLight.rgb, skyLight.rgb, normal.y * 0.5 + 0.5) + sunLight.rgb * max(dot(normal, toSun.xyz), 0.0);
  return (square > 0.0 ? light : vec3(1)) * CloudLight(Place());
}

// 0 where the fog starts, 1 where it is thickest.
float FogDepth(vec3 place) { return (dot(place, forwardAndPerspective.xyz) - fogAndFloor.x) * fogAndFloor.y; }

// Troops are given their owner's darkest shade.
vec3 Lifted(vec3 tint) { return sqrt(tint) * 0.92 + 0.08; }
#endif

#ifdef FRAGMENT
uniform sampler2D picture, second;
out vec4 result;

vec4 Picture(vec2 uv) {
#ifdef TEXTURED
  return texture(picture, uv);
#else
  return vec4(1);
#endif
}
#endif

float Fog(float depth) { return clamp(depth, 0.0, 1.0) * fogColor.a; }
vec4 Fogged(vec4 color, float depth) { return vec4(mix(color.rgb, fogColor.rgb * color.a, Fog(depth)), color.a); }
vec4 Premultiplied(vec4 color) { return vec4(color.rgb * color.a, color.a); }
