// Effects that distort the picture: shock wave, heat haze, whirl, and radial and motion blur.
#include "Picture"

layout(std140) uniform Material
{
    vec4 _CenterRadius;     // 0.5 0.5 0.4 0.4
    float _Scale;           // 1
    float _Density;         // 0.3
    float _Angle;           // 0
    float _Strength;        // 0.1
    float _DistortionPower; // 0.01
    float _DistortionPower2; // 0.01
    float _DistortionScrollX; // 0
    float _DistortionScrollY; // 0
    float _DistortionScaleX; // 1
    float _DistortionScaleY; // 1
    float _DistortionScrollX2; // 0
    float _DistortionScrollY2; // 0
    float _DistortionScaleX2; // 1
    float _DistortionScaleY2; // 1
};

#ifdef REFRACTOR
uniform sampler2D _DistortionMap; // grey
#endif
#ifdef TRAIL
uniform sampler2D _Previous; // black
#endif

#ifndef VERTEX
void main()
{
    vec2 aspect = vec2(Screen.x / max(Screen.y, 1.0), 1.0);
    vec2 place = uv;
#ifdef SHOCK_WAVE
    // A ring around the centre that pushes the picture outwards.
    vec2 away = (uv - 0.5) * aspect;
    float ring = length(away) * _Scale * 4.0 - 1.0, bend = exp(-ring * ring * 9.0) * _Density * _Strength;
    place -= normalize(away + 0.0001) / aspect * bend;
#endif
#ifdef WHIRL
    vec2 inside = (uv - _CenterRadius.xy) / max(_CenterRadius.zw, vec2(0.001));
    float turn = _Angle * (1.0 - smoothstep(0.0, 1.0, length(inside)));
    place = _CenterRadius.xy + mat2(cos(turn), sin(turn), -sin(turn), cos(turn)) * inside * _CenterRadius.zw;
#endif
#ifdef REFRACTOR
    vec2 one = texture(_DistortionMap, uv * vec2(_DistortionScaleX, _DistortionScaleY) + vec2(_DistortionScrollX, _DistortionScrollY)).xy;
    vec2 other = texture(_DistortionMap, uv * vec2(_DistortionScaleX2, _DistortionScaleY2) + vec2(_DistortionScrollX2, _DistortionScrollY2)).xy;
    place += (one - 0.5) * _DistortionPower + (other - 0.5) * _DistortionPower2;
#endif
    result = texture(_MainTex, place);
#ifdef SHOCK_WAVE
    result.rgb *= 1.0 + 4.0 * bend;
#endif
#ifdef RADIAL_BLUR
    for (int i = 1; i < 8; i++)
        result += texture(_MainTex, mix(uv, _CenterRadius.xy, float(i) / 8.0 * _Strength));
    result /= 8.0;
#endif
#ifdef TRAIL
    result = mix(result, texture(_Previous, uv), clamp(_Strength, 0.0, 0.95));
#endif
}
#endif
