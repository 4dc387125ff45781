// Things that stand in the scene: houses, trees, stones, and transparent copies of them.
#include "Light"
#include "Objects"

layout(std140) uniform Material
{
    vec4 _Color;            // 1 1 1 1
    vec4 _MainTex_ST;       // 1 1 0 0
    vec4 _SpecColor;        // 0.5 0.5 0.5 1
    float _Shininess;       // 0.5
    float _Cutoff;          // 0.5
    float _ShineValue;      // 0
};

uniform sampler2D _MainTex; // white

#ifdef VERTEX
out vec3 position;
out vec3 normal;
out vec2 uv;
out vec2 lightmapPlace;
out vec4 tint;

void main()
{
    Place place = vertexPlace();
    position = toWorldPoint(place, inPosition);
    normal = toWorldDirection(place, inNormal);
    uv = inUv * _MainTex_ST.xy + _MainTex_ST.zw;
    lightmapPlace = lightmapUv();
    tint = inColor;
    gl_Position = ViewProjection * vec4(position, 1.0);
}
#else
in vec3 position;
in vec3 normal;
in vec2 uv;
in vec2 lightmapPlace;
in vec4 tint;
out vec4 result;

void main()
{
    vec4 surface = texture(_MainTex, uv) * _Color * tint;
#ifdef CUT_OUT
    if (surface.a < _Cutoff)
        discard;
#endif
#ifdef DEPTH_ONLY
    result = vec4(0.0);
#else
    vec3 facing = normalize(gl_FrontFacing ? normal : -normal);
    Lighting light = lightAt(position, facing, lightmapPlace);
    vec3 color = surface.rgb * diffuse(light, facing);
#ifdef SPECULAR
    color += _SpecColor.rgb * highlight(light, position, facing, _Shininess);
#endif
    color = mix(color, vec3(1.0), _ShineValue * 0.6);
#ifdef TRANSPARENT
    result = vec4(inFog(color, position), surface.a);
#else
    result = vec4(inFog(color, position), 1.0);
#endif
#endif
}
#endif
