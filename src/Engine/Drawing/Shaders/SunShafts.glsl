// Sun shafts past the objects in front of the sun.
#include "Picture"

layout(std140) uniform Material
{
    vec4 _BlurRadius4;      // 0 0 0 0
    vec4 _SunPosition;      // 0.5 0.5 1 0.75
    vec4 _SunThreshold;     // 0.87 0.74 0.65 1
    vec4 _SunColor;         // 1 1 1 1
};

uniform sampler2D _ColorBuffer; // black
uniform sampler2D _Skybox; // black

#ifndef VERTEX
// The light of the sky near the sun.
vec4 seenSky(bool isSky)
{
    vec2 away = (_SunPosition.xy - uv) * vec2(Screen.x * Screen.w, 1.0);
    float near = clamp(1.0 - length(away) / _SunPosition.w, 0.0, 1.0);
    vec3 bright = max(texture(_MainTex, uv).rgb - _SunThreshold.rgb, 0.0);
    return isSky ? vec4(vec3(dot(bright, vec3(1.0)) * near * near), 1.0) : vec4(0.0);
}

void main()
{
#if PASS == 0
    vec4 source = texture(_MainTex, uv);
    // Shafts are visible in front of dark surfaces; a bright sky keeps its clouds.
    float dark = 1.0 - 0.75 * clamp(max(source.r, max(source.g, source.b)), 0.0, 1.0);
    vec3 rays = clamp(texture(_ColorBuffer, uv).rgb * _SunColor.rgb * dark, 0.0, 1.0);
    result = vec4(1.0 - (1.0 - source.rgb) * (1.0 - rays), source.a);
#elif PASS == 1
    vec2 step = (_SunPosition.xy - uv) * _BlurRadius4.xy;
    vec4 sum = vec4(0.0);
    for (int i = 0; i < 6; i++)
        sum += texture(_MainTex, uv + step * float(i));
    result = sum / 6.0;
#elif PASS == 2
    result = seenSky(texture(SceneDepth, uv).r > 0.999999);
#elif PASS == 3
    vec3 difference = abs(texture(_Skybox, uv).rgb - texture(_MainTex, uv).rgb);
    result = seenSky(dot(difference, vec3(1.0)) < 0.2);
#else
    vec4 source = texture(_MainTex, uv);
    result = vec4(source.rgb + texture(_ColorBuffer, uv).rgb * _SunColor.rgb, source.a);
#endif
}
#endif
