// The arrows of orders. The left half of the texture is the body, which repeats and runs toward the head.

uniform vec4 arrow;  // the length of the body, the time now, how long it grows, how long it stays

VARYING vec4 color;
VARYING vec2 uv;

const float RepeatLength = 30.0, RepeatsASecond = 1.2, FadingSeconds = 0.4;

#ifdef VERTEX
void main() {
  gl_Position = Projected(Place());
  uv = Uv();
  color = Premultiplied(vertexColor * mainColor);
  if (arrow.z > 0.0) color *= clamp(1.0 - (arrow.y - arrow.z - arrow.w) / FadingSeconds, 0.0, 1.0);
}
#endif

#ifdef FRAGMENT
void main() {
  result = color;
#ifdef TEXTURED
  float along = uv.x * max(arrow.x / RepeatLength, 1.0);
  float body = mix(0.01, 0.49, fract(along * 2.0 - eyeAndTime.w * RepeatsASecond));
  vec2 slopeX = dFdx(uv), slopeY = dFdy(uv);  // the jumps of the body must not count as smallness
  result *= textureGrad(picture, vec2(uv.x < 0.5 ? body : clamp(uv.x, 0.51, 0.99), uv.y), slopeX, slopeY);
#endif
  if (arrow.z > 0.0) result *= clamp((arrow.y / arrow.z * 1.05 - uv.x) * 20.0, 0.0, 1.0);
}
#endif
