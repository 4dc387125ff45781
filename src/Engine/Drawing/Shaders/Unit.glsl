// Objects of the scene: houses, trees, stones, and transparent copies of them.
#include "Surface"

layout(std140) uniform Material
{
    vec4 _Color;            // 1 1 1 1
    vec4 _MainTex_ST;       // 1 1 0 0
    vec4 _SpecColor;        // 0.5 0.5 0.5 1
    float _Shininess;       // 0.5
    float _Cutoff;          // 0.5
    float _ShineValue;      // 0
    float _Lerp;            // 0
};

uniform sampler2D _MainTex; // white

#ifndef VERTEX
#ifdef IN_THE_WAY
// Cuts an opening into objects between the camera and its subject, with a dithered edge. Floors that the subject may walk on stay.
void open()
{
    vec3 way = Subject.xyz + vec3(0.0, 1.2, 0.0) - CameraPosition.xyz, here = position - CameraPosition.xyz;
    float part = dot(here, way) / dot(way, way), away = distance(here, way * part) / max(Subject.w * part, 0.01);
    float height = position.y - Subject.y - 0.9 - 0.3 * distance(position.xz, Subject.xz);
    float left = smoothstep(0.7, 1.0, away) * smoothstep(1.2, 4.0, length(here));
#ifndef LIGHTMAP_ON
    // Without a lightmap, its offset holds how far the object opens on all sides because the camera is inside.
    left *= 1.0 - lightmapPlace.x;
#endif
    left = max(left, smoothstep(0.3, -0.1, height));
    left = max(left, smoothstep(-0.9, -0.4, (part - 1.0) * length(way)));
    if (left < 0.02 + 0.96 * fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))))
        discard;
}
#endif

void main()
{
#ifdef IN_THE_WAY
    open();
#endif
    vec4 surface = texture(_MainTex, uv * _MainTex_ST.xy + _MainTex_ST.zw) * _Color * tint;
#ifdef CUT_OUT
    if (surface.a < _Cutoff)
        discard;
#endif
#ifdef DEPTH_ONLY
    result = vec4(0.0);
#else
#ifdef GREENING
    surface.rgb = mix(surface.rgb, dot(surface.rgb, vec3(0.4, 0.5, 0.1)) * vec3(0.72, 1.0, 0.55), _Lerp);
#endif
#ifdef CUT_OUT
    // Leaves are lit like the whole crown, whichever side of a card is visible.
    vec3 direction = normalize(normal);
#else
    vec3 direction = facing();
#endif
    vec3 color = surface.rgb * diffuseAt(position, direction, lightmapPlace);
#if !defined(CUT_OUT) && !defined(TRANSPARENT)
    // Lamps and windows glow once the sky is dark. The vertex alpha holds their strength, as nothing else here needs it.
    if (tint.a < 0.999)
    {
        float core = abs(dot(direction, normalize(CameraPosition.xyz - position)));
        vec3 glow = surface.rgb * mix(vec3(1.2, 0.9, 0.8), vec3(2.2, 2.6, 2.2), core * core * core);
        color = max(color, glow * ((1.0 - tint.a) * 1.7 * clamp(3.4 - 5.2 * AmbientSky.g, 0.0, 1.0)));
    }
#endif
#if defined(SPECULAR) && !defined(PLAIN)
    color += _SpecColor.rgb * highlight(lightAt(position, direction, lightmapPlace), position, direction, _Shininess);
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
