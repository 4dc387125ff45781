// Colours the picture by its brightness, with a colour ramp.
#include "Picture"

layout(std140) uniform Material
{
    float _RampOffset;      // 0
    float _Strength;        // 1
};

uniform sampler2D _RampTex; // grey

#ifndef VERTEX
void main()
{
    vec4 source = texture(_MainTex, uv);
    float light = clamp(dot(source.rgb, vec3(0.22, 0.7, 0.08)) + _RampOffset, 0.01, 0.99);
    result = vec4(mix(source.rgb, texture(_RampTex, vec2(light, 0.5)).rgb, _Strength), source.a);
}
#endif
