// A lit surface: the vertex shader and the functions that most shaders of the scene share. Their fragment shaders write "result".
#include "Light"
#include "Objects"

#ifdef VERTEX
#define VARYING out
#else
#define VARYING in
out vec4 result;
#endif

VARYING vec3 position;
VARYING vec3 normal;
VARYING vec4 tangent;
VARYING vec4 tint;
VARYING vec2 uv;
VARYING vec2 lightmapPlace;
flat VARYING float tile;    // number of the tile in a ground mesh

#if defined(SPLAT) || defined(FAR)
// Grass grows upright, so a meadow that is inclined towards the sun is hardly brighter than a level one.
vec3 upright(vec3 direction, float grass)
{
    float leaning = dot(direction, SunDirection.xyz) - SunDirection.y;
    return normalize(mix(direction, vec3(0.0, 1.0, 0.0), grass * 0.6 * smoothstep(0.0, 0.2, leaning)));
}
#endif

#ifdef VERTEX
void main()
{
    Place place = vertexPlace();
    position = toWorldPoint(place, inPosition);
    normal = toWorldDirection(place, inNormal);
    tangent = vec4(toWorldDirection(place, inTangent.xyz), inTangent.w);
    tint = inColor;
    uv = inUv;
    lightmapPlace = lightmapUv();
    tile = inTile;
#ifdef PLAIN
    vec3 direction = normalize(normal);
#if defined(SPLAT) || defined(FAR)
    // The layers are only known for each pixel, but steep ground is rock.
    direction = upright(direction, smoothstep(0.55, 0.7, direction.y));
#endif
    light(position, direction);
#endif
    gl_Position = ViewProjection * vec4(position, 1.0);
#ifdef OVERLAY
    // Compares the depth of a point slightly nearer, so that feet on the ground don't count as hidden.
    vec4 nearer = ViewProjection * vec4(position + normalize(CameraPosition.xyz - position) * 0.3, 1.0);
    gl_Position.z = nearer.z / nearer.w * gl_Position.w;
#endif
}
#else
// The surface normal, towards the camera.
vec3 facing()
{
    return normalize(gl_FrontFacing ? normal : -normal);
}

// The normal with a normal map's texel applied.
vec3 bumped(vec3 texel)
{
    vec3 up = facing();
    if (dot(tangent.xyz, tangent.xyz) < 0.0001)
        return up;
    vec3 along = normalize(tangent.xyz - up * dot(up, tangent.xyz));
    vec3 across = cross(up, along) * tangent.w;
    vec3 bump = texel * 2.0 - 1.0;
    return normalize(along * bump.x + across * bump.y + up * max(bump.z, 0.05));
}
#endif
