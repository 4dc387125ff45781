// Depth of field. The alpha channel holds the blur of each pixel.
#include "Picture"

layout(std140) uniform Material
{
    vec4 _CurveParams;      // 1 0.05 1 0.1
    vec4 _Offsets;          // 0 1 0 1
    float _BlurScreenIntensity; // 0.4
};

uniform sampler2D _LowRez; // black
uniform sampler2D _FgOverlap; // clear

#ifndef VERTEX
// The distance, relative to the far plane.
float distanceAt(vec2 place)
{
    float near = 0.3, far = max(CameraForward.w, 1.0), depth = texture(SceneDepth, place).r * 2.0 - 1.0;
    return 2.0 * near / (far + near - depth * (far - near));
}

// The blur at a distance, as in a lens: beyond a point it no longer grows.
float softness(float fromFocus, float distance)
{
    return clamp((fromFocus - _CurveParams.y * 0.5) / max(distance, 0.0001) * _CurveParams.z, 0.0, 1.0);
}

// Averages neighbours on a disc. Sharp ones don't bleed into blurred ones.
vec4 disc(int count, float least)
{
    vec2 pixel = _Offsets.y / vec2(textureSize(_MainTex, 0));
    vec4 middle = texture(_MainTex, uv);
    float reach = max(middle.a, least);
    vec4 sum = vec4(middle.rgb, 1.0);
    for (int i = 1; i <= count; i++)
    {
        float turn = float(i) * 2.39996, radius = sqrt(float(i) / float(count)) * reach * 4.0;
        vec4 tap = texture(_MainTex, uv + vec2(cos(turn), sin(turn)) * radius * pixel);
        sum += vec4(tap.rgb, 1.0) * clamp(max(tap.a, least) + 0.05, 0.0, 1.0);
    }
    return vec4(sum.rgb / sum.a, middle.a);
}

void main()
{
#if PASS == 0 || PASS == 13
    float here = distanceAt(uv);
    result = vec4(0.0, 0.0, 0.0, max(softness(abs(here - _CurveParams.w), here), texture(_FgOverlap, uv).a));
#elif PASS == 4
    float here = distanceAt(uv);
    result = vec4(0.0, 0.0, 0.0, softness(_CurveParams.w - here, here));
#elif PASS == 2
    vec2 pixel = _Offsets.xy / vec2(textureSize(_MainTex, 0));
    result = vec4(0.0);
    for (int i = -3; i <= 3; i++)
        result = max(result, texture(_MainTex, uv + pixel * float(i)) * (1.0 - abs(float(i)) * 0.2));
#elif PASS == 11
    result = disc(12, 0.0);
#elif PASS == 12 || PASS == 18
    vec4 source = texture(_MainTex, uv);
    result = vec4(mix(source.rgb, texture(_LowRez, uv).rgb, smoothstep(0.05, 0.6, source.a)), 1.0);
#elif PASS == 16
    result = vec4(mix(texture(_MainTex, uv).rgb, vec3(1.0, 0.3, 0.0), texture(_MainTex, uv).a * 0.7), 1.0);
#elif PASS == 17
    result = disc(28, 0.0);
#elif PASS == 23
    result = disc(28, _BlurScreenIntensity);
#else
    result = texture(_MainTex, uv);
#endif
}
#endif
