// Plants as cards whose corners all start at one point of the ground. The tangent holds the corner's offset on the card, how much it sways,
// and a random number for each plant.
#include "Light"
#include "Objects"

layout(std140) uniform Material
{
    vec4 _Color;            // 0.5 0.5 0.5 1
    vec4 _WaveAndDistance;  // 0.5 0.2 3 1000000
    mat4 _Treads0;          // Recent footsteps, one in each row: the position, and the radius in which the grass is pressed down
    mat4 _Treads1;
    mat4 _Treads2;
    mat4 _Treads3;
    float _Cutoff;          // 0.35
};

uniform sampler2D _MainTex; // white

#ifdef VERTEX
out vec3 position;
out vec2 uv;
out vec2 lightmapPlace;
out vec4 tint;
out float sway;

// Presses the tip of a blade down, and away from a footstep.
vec3 trodden(vec3 root, float height, mat4 treads)
{
    vec3 shift = vec3(0.0);
    for (int i = 0; i < 4; i++)
    {
        vec2 away = root.xz - treads[i].xz;
        float distance = length(away), pressed = clamp(1.0 - distance / max(treads[i].w, 0.01), 0.0, 1.0);
        shift += vec3(away.x, 0.0, away.y) / max(distance, 0.1) * pressed * 0.5 - vec3(0.0, pressed * 0.6, 0.0);
    }
    return shift * height;
}

void main()
{
    Place place = vertexPlace();
    vec3 root = toWorldPoint(place, inPosition);
    vec3 toEye = root - CameraPosition.xyz;
    float far = dot(toEye, toEye) / max(_WaveAndDistance.w, 1.0);
    vec2 corner = inTangent.xy * clamp((1.0 - far) * 5.0, 0.0, 1.0);
#ifdef TOWARDS_CAMERA
    vec3 side = CameraRight.xyz;
#else
    float turn = fract(sin(dot(inPosition.xz, vec2(12.9898, 78.233))) * 43758.5453) * 6.2831853;
    vec3 side = vec3(cos(turn), 0.0, sin(turn));
#endif
    float time = CameraPosition.w;
    // Gusts travel over the field; each plant also trembles on its own.
    float pace = 0.6 + _WaveAndDistance.y * 4.0;
    float gust = 0.5 * sin(root.x * 0.52 + root.z * 0.27 + time * pace) + 0.3 * sin(root.x * 0.31 - root.z * 0.68 + time * pace * 0.7)
        + 0.2 * sin(root.x * 1.3 + root.z * 0.9 + time * pace * 1.4);
    sway = gust * inTangent.z;
    vec2 bend = vec2(0.75, 0.45) * (gust * 0.6 + 0.25) + 0.12 * vec2(sin(time * 2.7 + inTangent.w), cos(time * 2.1 + inTangent.w));
    position = root + side * corner.x + vec3(0.0, corner.y, 0.0);
    position.xz += bend * inTangent.z * corner.y * clamp(_WaveAndDistance.x, 0.0, 1.0);
#ifndef PLAIN
    vec3 shift = trodden(root, corner.y, _Treads0) + trodden(root, corner.y, _Treads1) + trodden(root, corner.y, _Treads2) + trodden(root, corner.y, _Treads3);
    position += vec3(clamp(shift.xz, -corner.y, corner.y), max(shift.y, -0.8 * corner.y)).xzy;
#endif
    uv = inUv;
    lightmapPlace = lightmapUv();
    tint = inColor;
#ifdef PLAIN
    light(position, vec3(0.0, 1.0, 0.0));
#endif
    gl_Position = ViewProjection * vec4(position, 1.0);
}
#else
in vec3 position;
in vec2 uv;
in vec2 lightmapPlace;
in vec4 tint;
in float sway;
out vec4 result;

void main()
{
    vec4 surface = texture(_MainTex, uv);
    if (surface.a < _Cutoff)
        discard;
    vec3 up = vec3(0.0, 1.0, 0.0);
    vec3 color = surface.rgb * tint.rgb * _Color.rgb * 2.0 * diffuseAt(position, up, lightmapPlace);
    result = vec4(inFog(color * (1.0 + 0.08 * sway), position), 1.0);
}
#endif
