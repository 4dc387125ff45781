// Raindrops and their splashes. All corners of a drop are at one point of the mesh and are spread here, so that it faces the camera. The
// drops repeat in all directions around the camera.
#include "Light"
#include "Objects"

layout(std140) uniform Material
{
    float _AreaSize;        // 40
    float _AreaHeight;      // 15
    float _DropSize;        // 0.2
    float _SceneSize;       // 480
    float _Strength;        // 1
};

// The highest surface at each position, roofs and bridges included: red and green are its height, blue marks water.
uniform sampler2D _Heights; // black

#ifdef VERTEX
#define VARYING out
#else
#define VARYING in
out vec4 result;
#endif

VARYING vec2 corner;
VARYING vec3 look;          // opacity, age, and whether it lies on water

#ifdef VERTEX
const float HighestThing = 128.0;
const vec2 Slant = vec2(0.06, 0.035);

vec2 surfaceAt(ivec2 pixel)
{
    vec4 here = texelFetch(_Heights, clamp(pixel, ivec2(0), textureSize(_Heights, 0) - 1), 0);
    return vec2((here.r * 65280.0 + here.g * 255.0) / 65535.0 * HighestThing, here.b);
}

ivec2 pixelAt(vec2 place, out vec2 part)
{
    vec2 pixel = (vec2(place.x, -place.y) / _SceneSize + 0.5) * vec2(textureSize(_Heights, 0)) - 0.5;
    part = fract(pixel);
    return ivec2(floor(pixel));
}

// Moves a point of the mesh into the area around the camera.
vec2 nearViewer(vec2 place)
{
    return mod(place - CameraPosition.xz, _AreaSize) - _AreaSize * 0.5 + CameraPosition.xz;
}

float grain(float a, float b)
{
    return fract(sin(a * 12.9898 + b * 78.233) * 43758.5453);
}

void main()
{
    vec3 point = inPosition + vec3(0.0, vertexPlace().Y.w, 0.0);
    corner = inUv * 2.0 - 1.0;
    vec2 part;
#ifdef SPLASH
    float time = CameraPosition.w * (1.6 + 0.8 * inUv2.y) + inUv2.x * 7.0, turn = floor(time);
    float age = time - turn;
    point.xz = nearViewer(point.xz + _AreaSize * vec2(grain(turn, inUv2.x), grain(turn, inUv2.y)));
    ivec2 pixel = pixelAt(point.xz, part);
    vec2 a = surfaceAt(pixel), b = surfaceAt(pixel + ivec2(1, 0)), c = surfaceAt(pixel + ivec2(0, 1)), d = surfaceAt(pixel + ivec2(1, 1));
    point.y = mix(mix(a.x, b.x, part.x), mix(c.x, d.x, part.x), part.y);
    vec2 ends = vec2(min(min(a.x, b.x), min(c.x, d.x)), max(max(a.x, b.x), max(c.x, d.x)));
    float water = step(0.5, min(min(a.y, b.y), min(c.y, d.y))), away = distance(point, CameraPosition.xyz);
    // There are no splashes on walls and edges, nor where the height is unknown.
    bool isThere = ends.x > 0.0 && ends.y - ends.x < 0.7;
    float size = _DropSize * (0.7 + 0.6 * inUv2.y);
    if (water > 0.0)
        point += vec3(corner.x, 0.0, corner.y) * size * 1.7 + vec3(0.0, 0.03, 0.0);
    else
        point += CameraRight.xyz * corner.x * size * 0.5 + vec3(0.0, (corner.y * 0.5 + 0.45) * size * 0.8, 0.0);
    look = vec3(isThere ? _Strength * smoothstep(_AreaSize * 0.5, _AreaSize * 0.25, away) : 0.0, age, water);
#else
    point.y = mod(point.y - CameraPosition.y + _AreaHeight, 2.0 * _AreaHeight) - _AreaHeight + CameraPosition.y;
    point.xz = nearViewer(point.xz - Slant * point.y);
    vec3 way = point - CameraPosition.xyz, fall = normalize(vec3(Slant.x, -1.0, Slant.y));
    float away = length(way), pixelSize = 2.0 * CameraUp.w * Screen.w * away;
    // Drops thinner than a pixel get fainter instead.
    float thick = _DropSize * 0.035 * (0.7 + 0.6 * inUv2.x), wide = max(thick, pixelSize * 0.75);
    bool isThere = point.y > surfaceAt(pixelAt(point.xz, part)).x;
    point += normalize(cross(fall, way)) * corner.x * wide + fall * corner.y * _DropSize * (1.2 + 1.2 * inUv2.y);
    float seen = smoothstep(0.06, 0.2, away / _AreaSize) * smoothstep(_AreaSize * 0.5, _AreaSize * 0.35, away) * min(1.0, thick / wide + 0.25);
    look = vec3(isThere ? _Strength * seen : 0.0, 0.0, 0.0);
#endif
    gl_Position = look.x > 0.0 ? ViewProjection * vec4(point, 1.0) : vec4(2.0, 2.0, 2.0, 1.0);
}
#else
void main()
{
    vec3 light = AmbientSky.rgb * 1.25 + SunColor.rgb * 0.25 + 0.12;
#ifdef SPLASH
    float cover;
    if (look.z > 0.5)
    {
        // Two growing rings.
        float away = length(corner), ring = look.y * 0.9;
        cover = (smoothstep(0.1, 0.0, abs(away - ring)) + 0.5 * smoothstep(0.08, 0.0, abs(away - ring * 0.55))) * (1.0 - look.y) * 0.45;
    }
    else
    {
        // A crown of droplets that rises and falls back.
        float rise = 4.0 * look.y * (1.0 - look.y), spread = 0.15 + 0.75 * look.y;
        cover = 0.0;
        for (int i = 0; i < 4; i++)
        {
            vec2 drop = vec2(spread * (float(i) * 0.6 - 0.9), -0.8 + rise * (i == 0 || i == 3 ? 0.9 : 1.5));
            cover += smoothstep(0.2, 0.05, length(corner - drop));
        }
        cover = min(1.0, cover + 0.7 * smoothstep(0.3, 0.0, length((corner - vec2(0.0, -0.85)) * vec2(0.5, 1.6))) * (1.0 - look.y)) * (1.0 - look.y * look.y) * 0.6;
    }
    result = vec4(light, cover * look.x);
#else
    float across = 1.0 - corner.x * corner.x, along = smoothstep(1.0, 0.2, abs(corner.y));
    result = vec4(light, 0.34 * across * along * look.x);
#endif
}
#endif
