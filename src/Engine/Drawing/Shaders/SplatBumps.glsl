// Blends the normal maps of four ground layers by their weights.
#include "Picture"

layout(std140) uniform Material
{
    vec4 _Splat0_ST;        // 1 1 0 0
    vec4 _Splat1_ST;        // 1 1 0 0
    vec4 _Splat2_ST;        // 1 1 0 0
    vec4 _Splat3_ST;        // 1 1 0 0
};

uniform sampler2D _Control; // black
uniform sampler2D _Splat0; // flat
uniform sampler2D _Splat1; // flat
uniform sampler2D _Splat2; // flat
uniform sampler2D _Splat3; // flat

#ifndef VERTEX
void main()
{
    mat4 layers = mat4(
        texture(_Splat0, uv * _Splat0_ST.xy), texture(_Splat1, uv * _Splat1_ST.xy), texture(_Splat2, uv * _Splat2_ST.xy), texture(_Splat3, uv * _Splat3_ST.xy));
    result = vec4((layers * texture(_Control, uv)).rgb, 1.0);
}
#endif
