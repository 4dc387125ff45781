// Water: a flat surface with two normal maps that move across each other. Shallow water is clear, and there is foam along the shore.
#include "Surface"

layout(std140) uniform Material
{
    vec4 _horizonColor;     // 0.62 0.74 0.78 1
    vec4 _WaveOffset;       // 0 0 0 0
    vec4 _SunLightDir;      // 0 0 0 0
    float _WaveScale;       // 0.02
    float _RefrDistort;     // 0.2
    float _Alpha;           // 1
    float _WaterSpecStrength; // 0.8
    float _WaterSpecRange;  // 0.7
};

uniform sampler2D _DeepTex; // white
uniform sampler2D _BumpMap; // flat
uniform sampler2D _ColorControl; // white

#ifndef VERTEX
void main()
{
    vec2 place = position.xz * _WaveScale * 4.0;
    vec3 waves = texture(_BumpMap, place + _WaveOffset.xy).xyz + texture(_BumpMap, place.yx * 0.63 + _WaveOffset.zw).xyz - 1.0;
    vec3 direction = normalize(vec3(waves.x * 0.22, 1.0, waves.y * 0.22));
    vec3 toEye = normalize(CameraPosition.xyz - position);

    float deep = clamp(texture(_DeepTex, uv + waves.xy * _RefrDistort * 0.04).r, 0.0, 1.0);
    float steep = clamp(dot(toEye, direction), 0.0, 1.0);
    float mirror = 0.05 + 0.8 * pow(1.0 - steep, 3.5);
    vec3 body = mix(vec3(0.22, 0.5, 0.44), vec3(0.06, 0.28, 0.31), deep) * texture(_ColorControl, vec2(deep, steep)).rgb;

    Lighting light = lightAt(position, vec3(0.0, 1.0, 0.0), lightmapPlace);
    vec3 color = body * (light.Around + light.Sun * 0.7);
    // The reflection is approximated: wooded hills, haze above them, then the sky.
    float rising = reflect(-toEye, direction).y;
    vec3 above = mix(_horizonColor.rgb, AmbientSky.rgb, smoothstep(0.15, 0.5, rising));
    color = mix(color, mix(mix(vec3(0.16, 0.27, 0.24), _horizonColor.rgb, 0.3), above, smoothstep(0.04, 0.2, rising)), mirror);
    vec3 sun = dot(_SunLightDir.xyz, _SunLightDir.xyz) > 0.0 ? normalize(_SunLightDir.xyz) : SunDirection.xyz;
    float glitter = pow(max(dot(normalize(sun + toEye), normalize(vec3(waves.x * 0.6, 1.0, waves.y * 0.6))), 0.0), exp2(5.0 + 5.0 * _WaterSpecRange));
    color += light.Sun * glitter * _WaterSpecStrength;

    float shore = smoothstep(0.16, 0.0, deep + waves.x * 0.06) * smoothstep(0.0, 0.03, deep);
    color = mix(color, vec3(0.92, 0.95, 0.93) * (light.Around + light.Sun * 0.6), shore * 0.55);
    float cover = mix(smoothstep(0.0, 0.35, deep) * 0.9, 1.0, mirror);
    result = vec4(inFog(color, position), clamp(max(cover, shore * 0.6), 0.0, 1.0) * _Alpha);
}
#endif
