// A lit surface: the way from the mesh to the fragment that most shaders of the scene share. They write "result".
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
#ifdef PLAIN
    light(position, normalize(normal));
#endif
    gl_Position = ViewProjection * vec4(position, 1.0);
#ifdef OVERLAY
    // Compares a little in front of itself, so that feet on the ground don't count as hidden.
    vec4 nearer = ViewProjection * vec4(position + normalize(CameraPosition.xyz - position) * 0.3, 1.0);
    gl_Position.z = nearer.z / nearer.w * gl_Position.w;
#endif
}
#else
// The surface's own direction, towards the viewer.
vec3 facing()
{
    return normalize(gl_FrontFacing ? normal : -normal);
}

#ifdef IN_THE_WAY
// Leaves out what hides whom the camera follows, in a fine pattern towards the edge of the gap. What he may walk on stays.
void open()
{
    vec3 way = Subject.xyz + vec3(0.0, 1.2, 0.0) - CameraPosition.xyz, here = position - CameraPosition.xyz;
    float part = dot(here, way) / dot(way, way), away = distance(here, way * part) / max(Subject.w * part, 0.01);
    float height = position.y - Subject.y - 0.9 - 0.3 * distance(position.xz, Subject.xz);
    float left = max(smoothstep(0.7, 1.0, away) * smoothstep(1.2, 4.0, length(here)), smoothstep(0.3, -0.1, height));
    left = max(left, smoothstep(-0.9, -0.4, (part - 1.0) * length(way)));
    if (left < 0.02 + 0.96 * fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))))
        discard;
}
#endif

// The direction after a normal map's texel.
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
