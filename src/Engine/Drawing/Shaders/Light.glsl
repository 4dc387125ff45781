// Lighting for objects in the scene: sun, ambient light, shadows, lightmaps and fog.
#include "Frame"

uniform sampler2DShadow ShadowMap;
// For objects without a lightmap, this is the height map of the hills' shadow.
uniform sampler2D LightmapTexture;

// In plain pictures, light, fog and shadow coordinates are computed for each vertex and interpolated.
#ifdef PLAIN
#ifdef VERTEX
#define BETWEEN out
#else
#define BETWEEN in
#endif
BETWEEN vec4 haze;
BETWEEN vec3 dullAround;    // light from all sides on a matte surface
BETWEEN vec3 dullSun;       // sunlight on a matte surface, without shadows
BETWEEN vec3 shadowPlace;
#endif

#ifndef LIGHTMAP_ON
// The sunlight that the hills let through, as in the lightmap of the ground. It is never 0, or characters in the shadow would hardly be
// visible.
float sunPastHills(vec3 position)
{
    if (HillShade.x == 0.0)
        return 1.0;
    float shade = texture(LightmapTexture, position.xz * HillShade.x + 0.5).r * HillShade.y;
    return clamp(0.3 + 0.35 * (position.y - shade), 0.3, 1.0);
}
#endif

#ifndef VERTEX
struct Lighting
{
    vec3 Around;    // light from all sides
    vec3 Sun;       // sunlight on a surface that faces the sun, weakened by shadows
};

// The part of the sunlight that reaches a point, 0 to 1.
float sunReaching(vec3 position, vec3 normal)
{
#ifdef UNSHADED
    return 1.0;
#endif
#ifdef PLAIN
    vec2 fromEdge = 0.5 - abs(shadowPlace.xy - 0.5);
    return 1.0 - (1.0 - texture(ShadowMap, shadowPlace)) * SunDirection.w * clamp(min(fromEdge.x, fromEdge.y) * 16.0, 0.0, 1.0);
#endif
    float strength = SunDirection.w;
    if (strength == 0.0)
        return 1.0;
    // An offset along the normal prevents surfaces from shadowing themselves.
    float slope = 1.0 - max(dot(normal, SunDirection.xyz), 0.0);
    vec3 place = (ShadowProjection * vec4(position + normal * (0.02 + 0.2 * ShadowParams.z + 0.12 * slope), 1.0)).xyz;
    vec2 toEdge = abs(place.xy - 0.5) * 2.0;
    float fade = clamp((1.0 - max(toEdge.x, toEdge.y)) * 8.0, 0.0, 1.0);
    if (fade == 0.0 || place.z >= 1.0)
        return 1.0;
    float pixel = ShadowParams.y;
    float lit = texture(ShadowMap, place + vec3(-0.6, -0.9, 0.0) * vec3(pixel, pixel, 1.0))
        + texture(ShadowMap, place + vec3(0.9, -0.6, 0.0) * vec3(pixel, pixel, 1.0))
        + texture(ShadowMap, place + vec3(0.6, 0.9, 0.0) * vec3(pixel, pixel, 1.0))
        + texture(ShadowMap, place + vec3(-0.9, 0.6, 0.0) * vec3(pixel, pixel, 1.0));
    return 1.0 - (1.0 - lit * 0.25) * strength * fade;
}

Lighting lightAt(vec3 position, vec3 normal, vec2 lightmapPlace)
{
    vec3 around = mix(AmbientEquator.rgb, normal.y > 0.0 ? AmbientSky.rgb : AmbientGround.rgb, abs(normal.y));
    float sun = sunReaching(position, normal);
#ifdef LIGHTMAP_ON
    vec4 baked = texture(LightmapTexture, lightmapPlace);
    around *= baked.rgb * 2.0;
    sun = min(sun, baked.a);
#else
    sun = min(sun, sunPastHills(position));
#endif
    return Lighting(around, SunColor.rgb * sun);
}

// The light on a matte surface.
vec3 diffuse(Lighting light, vec3 normal)
{
    float facing = max(dot(normal, SunDirection.xyz), 0.0);
    vec3 tint = mix(ShadeTint.rgb, SunnyTint.rgb, facing);
    return (light.Around + light.Sun * facing) * tint;
}

// The light on a matte surface at a position.
vec3 diffuseAt(vec3 position, vec3 normal, vec2 lightmapPlace)
{
#ifdef PLAIN
    float sun = sunReaching(position, normal);
#ifdef LIGHTMAP_ON
    vec4 baked = texture(LightmapTexture, lightmapPlace);
    return dullAround * baked.rgb + dullSun * min(sun, baked.a);
#endif
    return dullAround + dullSun * sun;
#else
    return diffuse(lightAt(position, normal, lightmapPlace), normal);
#endif
}

// The specular highlight of the sun; sharpness 0 is wide, 1 is a point.
vec3 highlight(Lighting light, vec3 position, vec3 normal, float sharpness)
{
    vec3 between = normalize(SunDirection.xyz + normalize(CameraPosition.xyz - position));
    float power = exp2(1.0 + 10.0 * clamp(sharpness, 0.0, 1.0));
    return light.Sun * pow(max(dot(normal, between), 0.0), power) * step(0.0, dot(normal, SunDirection.xyz));
}
#endif

// The fog at a position: alpha is the part of the colour that remains, and the rest is added to it.
vec4 hazeAt(vec3 position)
{
    float away = distance(position, CameraPosition.xyz);
    float clear = clamp(away * FogParams.y + FogParams.z, 0.0, 1.0);
    vec4 haze = vec4(LinearFogColor.rgb * (1.0 - clear), clear);
    float dense = away * FogParams.x;
    float left = exp(-(FogParams.w > 0.0 ? dense * dense : dense));
    haze = vec4(haze.rgb * left + DenseFogColor.rgb * (1.0 - left), haze.a * left);
    // Ground fog gets denser with the distance, or it would hide characters that stand in it.
    left = 1.0 - clamp(position.y * LowFogParams.x + LowFogParams.y, 0.0, 1.0) * (1.0 - exp(-away * 0.015));
    haze = vec4(haze.rgb * left + LowFogColor.rgb * (1.0 - left), haze.a * left);
    // The fog glows towards a low sun.
    float towardsSun = max(dot(position - CameraPosition.xyz, SunDirection.xyz) / max(away, 0.001), 0.0);
    left = 1.0 - towardsSun * towardsSun * towardsSun * smoothstep(0.55, 0.25, SunDirection.y) * min((1.0 - clear) * 2.2, 0.7) * (1.0 - LowFogParams.z);
    return vec4(haze.rgb * left + SunColor.rgb / max(1.0, SunColor.r) * (1.0 - left), haze.a * left);
}

#ifdef VERTEX
#ifdef PLAIN
// Computes the light at a vertex.
void light(vec3 position, vec3 normal)
{
    haze = hazeAt(position);
    float facing = max(dot(normal, SunDirection.xyz), 0.0);
    vec3 tint = mix(ShadeTint.rgb, SunnyTint.rgb, facing);
    dullAround = mix(AmbientEquator.rgb, normal.y > 0.0 ? AmbientSky.rgb : AmbientGround.rgb, abs(normal.y)) * tint;
#ifdef LIGHTMAP_ON
    dullAround *= 2.0;
#endif
    dullSun = SunColor.rgb * facing * tint;
#ifndef LIGHTMAP_ON
    dullSun *= sunPastHills(position);
#endif
    shadowPlace = (ShadowProjection * vec4(position + normal * (0.14 + 0.2 * ShadowParams.z - 0.12 * facing), 1.0)).xyz;
}
#endif
#else
vec3 inFog(vec3 color, vec3 position)
{
#ifndef PLAIN
    vec4 haze = hazeAt(position);
#endif
    return color * haze.a + haze.rgb;
}
#endif
