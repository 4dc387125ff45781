// Bloom: the bright parts of the picture are blurred and added to it.
#include "Picture"

layout(std140) uniform Material
{
    vec4 _Threshhold;       // 0.4 0.4 0.4 0.4
    vec4 _Offsets;          // 0 0 0 0
    float _Intensity;       // 1
};

#ifdef BLEND
uniform sampler2D _ColorBuffer; // black
#endif

#ifndef VERTEX
vec4 averageAround()
{
    vec2 pixel = 0.75 / vec2(textureSize(_MainTex, 0));
    return (texture(_MainTex, uv + pixel) + texture(_MainTex, uv - pixel)
        + texture(_MainTex, uv + vec2(pixel.x, -pixel.y)) + texture(_MainTex, uv + vec2(-pixel.x, pixel.y))) * 0.25;
}

vec4 blurred()
{
    vec4 sum = texture(_MainTex, uv) * 0.225;
    sum += (texture(_MainTex, uv + _Offsets.xy) + texture(_MainTex, uv - _Offsets.xy)) * 0.19;
    sum += (texture(_MainTex, uv + _Offsets.xy * 2.0) + texture(_MainTex, uv - _Offsets.xy * 2.0)) * 0.122;
    return sum + (texture(_MainTex, uv + _Offsets.xy * 3.0) + texture(_MainTex, uv - _Offsets.xy * 3.0)) * 0.0755;
}

void main()
{
#ifdef BRIGHT_PASS
    vec4 source = texture(_MainTex, uv);
    result = vec4(max(source.rgb - _Threshhold.rgb, 0.0), source.a);
#endif
#ifdef BLUR
    result = blurred();
#endif
#ifdef BLEND
#if PASS == 0
    vec4 picture = texture(_ColorBuffer, uv);
    result = vec4(1.0 - (1.0 - clamp(picture.rgb, 0.0, 1.0)) * (1.0 - clamp(texture(_MainTex, uv).rgb * _Intensity, 0.0, 1.0)), picture.a);
#elif PASS == 1
    vec4 picture = texture(_ColorBuffer, uv);
    result = vec4(picture.rgb + texture(_MainTex, uv).rgb * _Intensity, picture.a);
#elif PASS == 10
    result = vec4(texture(_MainTex, uv).rgb, 1.0);
#else
    result = averageAround();
#endif
#endif
}
#endif
