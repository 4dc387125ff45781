// Terrain. Near tiles blend four layers by weights from a texture array with one layer for each tile. The distant and the baked ground have
// a single texture.
#include "Surface"

layout(std140) uniform Material
{
    vec4 _Splat0_ST;        // 1 1 0 0
    vec4 _Splat1_ST;        // 1 1 0 0
    vec4 _Splat2_ST;        // 1 1 0 0
    vec4 _Splat3_ST;        // 1 1 0 0
    vec4 _MainTex_ST;       // 1 1 0 0
    vec4 _Color;            // 1 1 1 1
    vec4 _SpecColor;        // 0.2 0.2 0.2 1
    vec4 _TileCenterPos;    // 0 0 0 0
    float _Shininess;       // 0.3
    float _Glossiness;      // 0
    float _FirstTile;       // 0
};

#ifdef SPLAT
uniform sampler2DArray _Control; // clear
uniform sampler2D _Splat0; // grey
uniform sampler2D _Splat1; // grey
uniform sampler2D _Splat2; // grey
uniform sampler2D _Splat3; // grey
#ifdef BUMPED
uniform sampler2D _Normal0; // flat
uniform sampler2D _Normal1; // flat
uniform sampler2D _Normal2; // flat
uniform sampler2D _Normal3; // flat
#endif
#else
uniform sampler2D _MainTex; // white
#endif

#ifndef VERTEX
#ifdef SPLAT
// The third layer is rock. On steep ground it is projected from the sides, since from above it would be stretched.
vec4 rock(sampler2D picture, vec3 direction)
{
#ifdef PLAIN
    return texture(picture, (abs(direction.y) > 0.6 ? position.xz : abs(direction.x) > abs(direction.z) ? position.zy : position.xy) * _Splat2_ST.x / 32.0);
#endif
    vec3 place = position * _Splat2_ST.x / 32.0, shares = pow(abs(direction), vec3(6.0));
    vec4 sum = texture(picture, place.zy) * shares.x + texture(picture, place.xz) * shares.y + texture(picture, place.xy) * shares.z;
    return sum / (shares.x + shares.y + shares.z);
}
#endif

void main()
{
#ifdef FAR
    // Leaves out the near tiles, which are drawn on their own: y is their size, w how far they reach. This ground extends a little below
    // them, so that there is no gap.
    float size = max(_TileCenterPos.y, 1.0);
    if (length(floor(abs(position.xz - _TileCenterPos.xz) / size + 0.6)) * size < _TileCenterPos.w)
        discard;
#endif
    vec3 direction = facing();
#ifdef SPLAT
    vec4 weights = texture(_Control, vec3(uv, tile + _FirstTile));
    // Without weights only the first layer shows.
    weights.x += max(0.0, 1.0 - dot(weights, vec4(1.0)));
    vec2 uv0 = uv * _Splat0_ST.xy + _Splat0_ST.zw;
    vec2 uv1 = uv * _Splat1_ST.xy + _Splat1_ST.zw;
    vec2 uv3 = uv * _Splat3_ST.xy + _Splat3_ST.zw;
    vec4 layer0 = texture(_Splat0, uv0), layer1 = texture(_Splat1, uv1), layer2 = rock(_Splat2, direction), layer3 = texture(_Splat3, uv3);
    // The brighter layer wins where two meet, so stones stick out of the grass instead of fading into it.
    vec4 height = vec4(layer0.g, layer1.g, layer2.g, layer3.g);
    weights *= weights * (0.3 + height);
    weights /= dot(weights, vec4(1.0));
    vec3 surface = layer0.rgb * weights.x + layer1.rgb * weights.y + layer2.rgb * weights.z + layer3.rgb * weights.w;
#ifndef PLAIN
    // Large light and dark patches hide the repetition of the layers.
    surface *= 0.82 + 0.36 * texture(_Splat0, position.xz * 0.0137).g;
#endif
#if defined(BUMPED) && !defined(PLAIN)
    direction = bumped(texture(_Normal0, uv0).xyz * weights.x + texture(_Normal1, uv1).xyz * weights.y
        + rock(_Normal2, direction).xyz * weights.z + texture(_Normal3, uv3).xyz * weights.w);
#endif
    direction = upright(direction, weights.x);
#else
#ifdef FAR
    direction = upright(direction, smoothstep(0.55, 0.7, direction.y));
#endif
    vec3 surface = texture(_MainTex, uv * _MainTex_ST.xy + _MainTex_ST.zw).rgb * _Color.rgb;
#endif
    vec3 color = surface * diffuseAt(position, direction, lightmapPlace);
#if defined(BUMPED) && !defined(PLAIN)
    color += _SpecColor.rgb * _Glossiness * highlight(lightAt(position, direction, lightmapPlace), position, direction, _Shininess);
#endif
    result = vec4(inFog(color, position), 1.0);
}
#endif
