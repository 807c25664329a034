// All that the canvas draws: pictures, letters and plain colours. Places are pixels; alpha is multiplied in.

uniform vec2 targetSize, pictureSize;

VARYING vec4 color;
#ifdef TEXTURED
VARYING vec2 uv;
flat VARYING vec4 uvLimits;
flat VARYING float grey;
#endif

#ifdef VERTEX
layout(location = 0) in vec4 placeAndTexel;
layout(location = 1) in vec4 source;
layout(location = 2) in vec4 vertexColor;
layout(location = 3) in float vertexGrey;

void main() {
  gl_Position = vec4(placeAndTexel.xy / targetSize * 2.0 - 1.0, 0, 1);
  color = vertexColor;
#ifdef TEXTURED
  uv = placeAndTexel.zw / pictureSize;
  uvLimits = (source + vec4(0.5, 0.5, -0.5, -0.5)) / pictureSize.xyxy;  // its neighbours in the atlas stay out
  grey = vertexGrey;
#endif
}
#endif

#ifdef FRAGMENT
uniform sampler2D picture, second;
uniform vec4 innerBox, outerBox, maskAxes;
uniform vec2 innerSteepness, outerSteepness, maskOrigin;
out vec4 result;

float Fade(vec4 box, vec2 steepness) {
  vec2 inside = clamp(min(gl_FragCoord.xy - box.xy, box.zw - gl_FragCoord.xy) * steepness, 0.0, 1.0);
  return inside.x * inside.y;
}

void main() {
  result = color;
#if defined(REPEATING)
  result *= texture(picture, uv);
#elif defined(TEXTURED)
  vec4 texel = texture(picture, clamp(uv, uvLimits.xy, uvLimits.zw));
  result *= vec4(mix(texel.rgb, vec3(dot(texel.rgb, vec3(0.299, 0.587, 0.114))), grey), texel.a);
#endif
#ifdef MASKED
  result *= texture(second, mat2(maskAxes) * gl_FragCoord.xy + maskOrigin).a;
#endif
#ifdef FADING
  result *= Fade(innerBox, innerSteepness) * Fade(outerBox, outerSteepness);
#endif
}
#endif
