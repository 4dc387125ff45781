// Tone mapping, by a fixed curve or by the average brightness of the last frames.
#include "Picture"

layout(std140) uniform Material
{
    vec4 _HdrParams;        // 0.4 0.4 0.4 4
    float _ExposureAdjustment; // 1.5
    float _RangeScale;      // 0.5
    float _AdaptionSpeed;   // 1.5
};

uniform sampler2D _Curve; // white
uniform sampler2D _SmallTex; // grey

#ifndef VERTEX
float brightness(vec3 color)
{
    return dot(color, vec3(0.22, 0.707, 0.071));
}

vec3 filmic(vec3 x)
{
    return (x * (0.15 * x + 0.05) + 0.004) / (x * (0.15 * x + 0.5) + 0.06) - 0.0667;
}

vec3 adapted(vec3 color, float white)
{
    float middle = max(0.001, _HdrParams.x), average = max(0.001, texture(_SmallTex, vec2(0.5)).r);
    float own = max(0.00001, brightness(color)), scaled = own * middle / average;
    return color * (scaled * (1.0 + scaled / max(white, 0.001)) / (1.0 + scaled)) / own;
}

void main()
{
    // Single pixels may have invalid values, which powers and averages would spread.
    vec4 source = clamp(texture(_MainTex, uv), 0.0, 1000.0);
    vec3 color = source.rgb * _ExposureAdjustment;
#if PASS == 0
    color = adapted(source.rgb, _HdrParams.w);
#elif PASS == 1
    color = vec3(log(brightness(source.rgb) + 0.001), brightness(source.rgb), 0.0);
#elif PASS == 2 || PASS == 3
    // Averages were taken of logarithms, so a small lamp doesn't darken a whole night.
    result = vec4(exp(source.r), source.g, 0.0, PASS == 3 ? 1.0 : clamp(0.0125 * _AdaptionSpeed, 0.0, 1.0));
    return;
#elif PASS == 4
    float own = max(0.00001, brightness(source.rgb));
    color = source.rgb * texture(_Curve, vec2(own * _RangeScale, 0.5)).r / own;
#elif PASS == 5
    color = filmic(color * 2.0) / filmic(vec3(11.2));
#elif PASS == 6
    color = color / (1.0 + color);
#elif PASS == 7
    vec3 x = max(vec3(0.0), color - 0.004);
    color = pow(x * (6.2 * x + 0.5) / (x * (6.2 * x + 1.7) + 0.06), vec3(2.2));
#elif PASS == 8
    // Like film: dark colours stay as they are, bright ones approach white.
    color = pow((1.0 - exp2(-1.9 * color)) / 0.9, vec3(1.6));
#elif PASS == 9
    vec2 pixel = 0.5 / vec2(textureSize(_MainTex, 0));
    vec4 a = texture(_MainTex, uv + pixel), b = texture(_MainTex, uv - pixel);
    color = vec3((a.r + b.r) * 0.5, max(a.g, b.g), 0.0);
#else
    float brightest = texture(_SmallTex, vec2(0.5)).g;
    color = adapted(source.rgb, brightest * brightest);
#endif
    result = vec4(color, source.a);
}
#endif
