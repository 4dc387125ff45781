// Characters and animals. In a merged body, u selects the part: body 0 to 1, head 1 to 2, weapon 2 to 3. Each has its own textures and
// values.
#include "Surface"

layout(std140) uniform Material
{
    vec4 _Color;            // 1 1 1 1
    vec4 _Color1;           // 1 1 1 1
    vec4 _Color2;           // 1 1 1 1
    vec4 _SpecColor;        // 0.25 0.25 0.25 1
    vec4 _SpecColor1;       // 0.25 0.25 0.25 1
    vec4 _SpecColor2;       // 0.25 0.25 0.25 1
    vec4 _RimColor;         // 0.5 0.5 0.45 1
    vec4 _TransparentColor; // 0.15 0.43 0.97 1
    float _Metallic;        // 0
    float _Metallic1;       // 0
    float _Metallic2;       // 0
    float _Glossiness;      // 0.4
    float _Glossiness1;     // 0.4
    float _Glossiness2;     // 0.4
    float _RimPower;        // 3
    float _Alpha;           // 1
    float _Amount;          // 0
    float _Shininess;       // 0.3
    float _EnvTexMul;       // 1
    float _MainTexMul;      // 1
    float _ShineValue;      // 0
};

uniform sampler2D _MainTex; // white
#ifdef COMBINED
uniform sampler2D _MainTex1; // white
uniform sampler2D _MainTex2; // white
uniform sampler2D _BumpMap; // flat
uniform sampler2D _BumpMap1; // flat
#ifdef DISSOLVING
// A material can have twelve textures, and one is the noise. Dissolving bodies show no normal map anyway.
#define _BumpMap2 _BumpMap
#else
uniform sampler2D _BumpMap2; // flat
#endif
uniform sampler2D _MetallicMap; // white
uniform sampler2D _MetallicMap1; // white
uniform sampler2D _MetallicMap2; // white
uniform sampler2D _SpecGlossMap; // white
uniform sampler2D _SpecGlossMap1; // white
uniform sampler2D _SpecGlossMap2; // white
#else
uniform sampler2D _BumpMap; // flat
uniform sampler2D _MetallicMap; // white
uniform sampler2D _SpecGlossMap; // white
#endif
#ifdef DISSOLVING
uniform sampler2D _NoiseTex; // white
#endif

#ifndef VERTEX
struct Skin
{
    vec4 Color;
    vec3 Shine;
    float Metallic;
    float Gloss;
    vec3 Bump;
};

Skin skin()
{
#ifdef COMBINED
    if (uv.x >= 2.0)
        return Skin(texture(_MainTex2, uv) * _Color2, _SpecColor2.rgb * texture(_SpecGlossMap2, uv).rgb, _Metallic2 * texture(_MetallicMap2, uv).r,
            _Glossiness2, texture(_BumpMap2, uv).xyz);
    if (uv.x >= 1.0)
        return Skin(texture(_MainTex1, uv) * _Color1, _SpecColor1.rgb * texture(_SpecGlossMap1, uv).rgb, _Metallic1 * texture(_MetallicMap1, uv).r,
            _Glossiness1, texture(_BumpMap1, uv).xyz);
#endif
    return Skin(texture(_MainTex, uv) * _Color, _SpecColor.rgb * texture(_SpecGlossMap, uv).rgb, _Metallic * texture(_MetallicMap, uv).r,
        _Glossiness, texture(_BumpMap, uv).xyz);
}

vec3 lit(Skin skin)
{
#ifdef PLAIN
    vec3 front = facing();
    Lighting dull = lightAt(position, front, vec2(0.0));
    float sunny = smoothstep(-0.35, 0.75, dot(front, SunDirection.xyz));
    return mix(skin.Color.rgb * (dull.Around + dull.Sun * sunny * 0.74) * mix(ShadeTint.rgb, SunnyTint.rgb, sunny), vec3(1.0), _ShineValue * 0.6);
#else
    vec3 direction = bumped(skin.Bump);
    vec3 toEye = normalize(CameraPosition.xyz - position);
    Lighting light = lightAt(position, direction, vec2(0.0));
    // Light wraps around the body, so that faces don't fall into two halves.
    float turned = dot(direction, SunDirection.xyz);
    float warm = smoothstep(-0.35, 0.75, turned);
    vec3 color = skin.Color.rgb * (light.Around + light.Sun * warm * 0.74) * mix(ShadeTint.rgb, SunnyTint.rgb, warm);
    vec3 mirrored = mix(AmbientGround.rgb, AmbientSky.rgb * 1.4, reflect(-toEye, direction).y * 0.5 + 0.5);
    color = mix(color, skin.Color.rgb * mirrored * 1.5, skin.Metallic * 0.6);
    color += mix(skin.Shine, skin.Color.rgb, skin.Metallic) * highlight(light, position, direction, skin.Gloss) * (0.4 + skin.Metallic);
    float rim = pow(1.0 - max(dot(direction, toEye), 0.0), max(_RimPower, 0.5));
    color += _RimColor.rgb * rim * (light.Around * 0.5 + light.Sun * smoothstep(-0.6, 0.6, turned) * 0.6);
    // Bright cloth keeps its folds instead of burning out.
    color = min(color, color / (0.62 + 0.43 * color));
    return mix(color, vec3(1.0), _ShineValue * 0.6);
#endif
}

void main()
{
#ifdef OVERLAY
    // The silhouette of a character behind a wall. Parts below its feet are in the ground, such as the hem of a robe when it sits.
    if (position.y < Subject.y)
        discard;
    float edge = 1.0 - abs(dot(facing(), normalize(CameraPosition.xyz - position)));
    result = vec4(_TransparentColor.rgb, _TransparentColor.a * (0.25 + 0.6 * edge * edge));
#else
#ifdef DISSOLVING
    // The edge of the dissolving parts glows. At an amount of 1 nothing is left.
    float left = texture(_NoiseTex, uv).r * 0.98 + 0.01 - _Amount;
    if (left <= 0.0 && _Amount > 0.0)
        discard;
#endif
#ifdef DEPTH_ONLY
    result = vec4(0.0);
#else
    Skin skin = skin();
#ifdef STATUE
    // Old bronze: of the texture's colour, only the red channel counts, as its brightness.
    skin.Color.rgb = mix(vec3(0.6, 0.5, 0.34), _Color.rgb, 0.22) * (0.3 + 0.6 * skin.Color.r) * _MainTexMul;
    skin.Shine = skin.Color.rgb;
    skin.Metallic = 0.55 * _EnvTexMul;
    skin.Gloss = 0.45;
#endif
    vec3 color = lit(skin);
#ifdef DISSOLVING
    color += vec3(1.6, 0.7, 0.2) * (1.0 - smoothstep(0.0, 0.06, left)) * step(0.001, _Amount);
#endif
    result = vec4(inFog(color, position), _Alpha);
#endif
#endif
}
#endif
