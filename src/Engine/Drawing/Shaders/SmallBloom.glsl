// A cheap bloom: threshold, two blurs, and the sum with the picture.
#include "Picture"

layout(std140) uniform Material
{
    vec4 _Parameter;        // 0.5 0 0.4 0.5
    vec4 _ColorMix;         // 1 1 1 0
};

uniform sampler2D _Bloom; // black

#ifndef VERTEX
vec4 blurred(vec2 direction)
{
    vec2 step = direction * max(_Parameter.x, 0.25) * 2.0 / vec2(textureSize(_MainTex, 0));
    return texture(_MainTex, uv) * 0.3 + (texture(_MainTex, uv + step) + texture(_MainTex, uv - step)) * 0.23
        + (texture(_MainTex, uv + step * 2.0) + texture(_MainTex, uv - step * 2.0)) * 0.12;
}

void main()
{
    vec4 source = texture(_MainTex, uv);
#if PASS == 0
    result = vec4(source.rgb + texture(_Bloom, uv).rgb * _Parameter.w, source.a);
#elif PASS == 1
    result = vec4(max(source.rgb - _Parameter.z, 0.0), source.a);
#elif PASS == 2
    result = blurred(vec2(0.0, 1.0));
#elif PASS == 3
    result = blurred(vec2(1.0, 0.0));
#elif PASS == 4
    vec3 soft = texture(_Bloom, uv).rgb;
    vec3 mixed = mix(source.rgb, soft * _ColorMix.rgb, _ColorMix.a);
    result = vec4(mixed + soft * soft * clamp(1.0 - _Parameter.w, 0.0, 2.0) * 0.5, source.a);
#else
    // A hit briefly tints the picture.
    result = vec4(max(source.rgb, source.rgb * vec3(2.2, 0.7, 0.7)), source.a);
#endif
}
#endif
