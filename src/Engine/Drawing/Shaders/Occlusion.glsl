// Ambient occlusion. The first three passes differ in their number of samples.
#include "Picture"

layout(std140) uniform Material
{
    vec4 _FarCorner;        // 1 1 1000 0
    vec4 _NoiseScale;       // 1 1 0 0
    vec4 _Params;           // 0.4 0.01 1 1.5
    vec4 _TexelOffsetScale; // 0 0 0 0
};

uniform sampler2D _SSAO; // white

#ifndef VERTEX
float distanceAt(vec2 place)
{
    float near = 0.3, far = max(_FarCorner.z, 1.0), depth = texture(SceneDepth, place).r * 2.0 - 1.0;
    return 2.0 * near * far / (far + near - depth * (far - near));
}

vec3 placeAt(vec2 place)
{
    return vec3((place * 2.0 - 1.0) * _FarCorner.xy / _FarCorner.z, 1.0) * distanceAt(place);
}

// The part of the hemisphere over a surface that its neighbours leave open.
float open(int count)
{
    vec3 own = placeAt(uv), outwards = normalize(cross(dFdy(own), dFdx(own)));
    float start = fract(sin(dot(gl_FragCoord.xy, vec2(12.9898, 78.233))) * 43758.5453) * 6.2832, covered = 0.0;
    vec2 reach = min(_Params.x / (own.z * _FarCorner.xy / _FarCorner.z) * 0.5, vec2(0.1));
    for (int i = 0; i < count; i++)
    {
        float turn = start + float(i) * 2.39996;
        vec3 way = placeAt(uv + vec2(cos(turn), sin(turn)) * reach * sqrt((float(i) + 0.5) / float(count))) - own;
        float near = clamp(1.0 - dot(way, way) * _Params.z / (_Params.x * _Params.x * 4.0), 0.0, 1.0);
        covered += max(0.0, dot(way, outwards) - _Params.y - own.z * 0.002) / (length(way) + 0.001) * near;
    }
    return clamp(1.0 - 2.0 * covered / float(count) * _Params.w, 0.0, 1.0);
}

void main()
{
#if PASS == 0
    result = vec4(vec3(open(8)), 1.0);
#elif PASS == 1
    result = vec4(vec3(open(14)), 1.0);
#elif PASS == 2
    result = vec4(vec3(open(26)), 1.0);
#elif PASS == 3
    result = texture(_SSAO, uv) * 0.4 + (texture(_SSAO, uv + _TexelOffsetScale.xy) + texture(_SSAO, uv - _TexelOffsetScale.xy)) * 0.3;
#else
    vec4 source = texture(_MainTex, uv);
    result = vec4(source.rgb * texture(_SSAO, uv).r, source.a);
#endif
}
#endif
