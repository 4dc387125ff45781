// Colour grading, and a second colour that grows towards the upper edge, less so when the camera looks down.
#include "Picture"

layout(std140) uniform Material
{
    vec4 _GradualColor;     // 0 0.2157 1 1
    vec4 _GradualBaseColor; // 1 1 1 1
    vec4 _vColorAdjustParam; // 1 0 3 1 (x: how much looking down counts; y: contrast; w: strength of colours)
    vec4 _VecViewDirection; // 0 0 1 0
    float _fGradualStart;   // 2
    float _fGradualEnd;     // 1
    float _fGradualExp;     // 3
};

#ifndef VERTEX
void main()
{
    vec4 source = texture(_MainTex, uv);
    float height = clamp(uv.y * _fGradualStart - _fGradualEnd, 0.0, 1.0);
    float looksUp = clamp(1.0 + _VecViewDirection.y * _vColorAdjustParam.x, 0.0, 1.0);
    float part = pow(height, max(_fGradualExp, 0.01)) * looksUp * _GradualColor.a * 0.35;
    vec3 color = source.rgb * _GradualBaseColor.rgb;
    color = clamp(mix(vec3(dot(color, vec3(0.3, 0.59, 0.11))), color, _vColorAdjustParam.w), 0.0, 1.0);
    // Bright clouds stay as they are.
    color = mix(color, color * color * (3.0 - 2.0 * color), _vColorAdjustParam.y * (1.0 - color * color));
    vec3 screened = 1.0 - (1.0 - color) * (1.0 - _GradualColor.rgb * 0.6);
    result = vec4(mix(color, screened, part), source.a);
}
#endif
