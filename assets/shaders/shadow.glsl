// The blurred shape of a mesh as seen from above, laid on the ground and drawn out away from the sun.
// One that comes with a height of 0 is the true shadow already.

VARYING vec3 uvAndStrength;

#ifdef VERTEX
uniform vec4 area;  // the middle and the size of the shape, in the mesh's x and z
uniform vec2 heightAndGround;

void main() {
  vec2 perHeight = -toSun.xz / max(toSun.y, 0.1);
  vec3 middle = positionAndLight.xyz + Turned(vec3(area.x, 0, area.y) * scale);
  vec2 across = Turned(vec3(area.z, 0, 0) * scale).xz, along = Turned(vec3(0, 0, area.w) * scale).xz;
  vec2 corner = across * vertex.x + along * vertex.z;
  float strength = shadowColor.a * mainColor.a;
#ifdef FLYING
  float altitude = max(middle.y - heightAndGround.y, 0.0);
  vec3 place = vec3(middle.xz + corner + perHeight * altitude, heightAndGround.y).xzy;
  strength *= mix(1.0, 0.7, min(altitude / (2.0 * length(along)), 1.0));
#else
  // The side toward the sun stays at the foot, the far side goes where the top's shadow falls. What is much wider
  // than high, as a wood is, moves as a whole.
  float height = heightAndGround.x * abs(scale.y);
  float side = dot(corner, perHeight) / max(abs(dot(across, perHeight)) + abs(dot(along, perHeight)), 1e-6);
  float upright = min(3.0 * height / length(across + along), 1.0);
  vec3 place = vec3(middle.xz + corner + perHeight * height * (0.45 + 0.9 * side * upright), positionAndLight.y).xzy;
#endif
  gl_Position = Projected(place);
  uvAndStrength = vec3(vertex.xz + 0.5, strength * (1.0 - Fog(FogDepth(place))));
}
#endif

#ifdef FRAGMENT
void main() { result = vec4(shadowColor.rgb, 1) * (Picture(uvAndStrength.xy).r * uvAndStrength.z); }
#endif
