// A sky without a picture: blue above, haze at the horizon, the sun with its glow, and thin clouds that drift.
#include "Frame"

layout(std140) uniform Material
{
    vec4 _SkyTint;          // 1 1 1 1
    vec4 _GroundColor;      // 1 1 1 1
    float _SunSize;         // 0.5
    float _AtmosphereThickness; // 1
    float _Exposure;        // 1.3
};

#ifdef VERTEX
out vec3 ray;

void main()
{
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    ray = CameraForward.xyz + CameraRight.xyz * CameraRight.w * corner.x + CameraUp.xyz * CameraUp.w * corner.y;
    gl_Position = vec4(corner, 1.0, 1.0);
}
#else
in vec3 ray;
out vec4 result;

float grain(vec2 cell)
{
    return fract(sin(dot(cell, vec2(127.1, 311.7))) * 43758.5453);
}

float noise(vec2 place)
{
    vec2 cell = floor(place), part = fract(place);
    part *= part * (3.0 - 2.0 * part);
    return mix(mix(grain(cell), grain(cell + vec2(1.0, 0.0)), part.x), mix(grain(cell + vec2(0.0, 1.0)), grain(cell + vec2(1.0, 1.0)), part.x), part.y);
}

void main()
{
    vec3 direction = normalize(ray);
    float height = max(direction.y, 0.0);
    float towardsSun = max(dot(direction, SunDirection.xyz), 0.0);
    vec3 sun = SunColor.rgb;

    vec3 zenith = vec3(0.24, 0.42, 0.62) * _SkyTint.rgb;
    vec3 haze = mix(vec3(0.74, 0.82, 0.86), sun, 0.35 * towardsSun) * mix(vec3(1.0), _GroundColor.rgb, 0.3);
    vec3 color = mix(haze, zenith, 1.0 - exp(-height * 3.2 / max(_AtmosphereThickness, 0.05)));
    color += sun * (0.22 * pow(towardsSun, 8.0) + 0.35 * pow(towardsSun, 90.0));

    if (height > 0.01)
    {
        vec2 place = direction.xz / (height + 0.12) * 1.4 + CameraPosition.w * 0.004;
        place.x *= 0.55;
        float cloud = noise(place) * 0.55 + noise(place * 2.3 + 7.0) * 0.3 + noise(place * 5.1 + 3.0) * 0.15;
        cloud = smoothstep(0.52, 0.86, cloud) * smoothstep(0.02, 0.25, height);
        color = mix(color, mix(vec3(0.93, 0.95, 0.97), sun, 0.25 + 0.4 * towardsSun), cloud * 0.65);
    }

    float disc = smoothstep(0.9996 - 0.0012 * _SunSize, 0.9999 - 0.0008 * _SunSize, towardsSun);
    color = mix(color, vec3(1.0, 0.97, 0.9), disc);
    // Where the ground ends in fog, the sky begins in it.
    float foggy = FogParams.y < 0.0 || FogParams.x > 0.0 ? 1.0 : 0.0;
    vec3 fog = FogParams.y < 0.0 ? LinearFogColor.rgb : DenseFogColor.rgb;
    color = mix(color * _Exposure / 1.3, fog, foggy * smoothstep(0.16, 0.0, direction.y));
    result = vec4(color, 1.0);
}
#endif
