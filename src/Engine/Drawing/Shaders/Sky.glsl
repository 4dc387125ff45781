// A procedural sky: blue above, haze at the horizon, the sun with its glow, and thin clouds that drift.
#include "Frame"

layout(std140) uniform Material
{
    vec4 _SkyTint;          // 1 1 1 1
    vec4 _GroundColor;      // 1 1 1 1
    float _SunSize;         // 0.5
    float _AtmosphereThickness; // 1
    float _Exposure;        // 1.3
    float _Clouds;          // 0.5
    float _Stars;           // 0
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
    vec3 sun = SunColor.rgb / max(1.0, max(SunColor.r, max(SunColor.g, SunColor.b)));
    // The lower the sun, the more of the sky takes its colour.
    float dawn = smoothstep(0.55, 0.25, SunDirection.y);

    vec3 zenith = vec3(0.24, 0.42, 0.62) * _SkyTint.rgb;
    vec3 haze = mix(vec3(0.72, 0.8, 0.85), sun * 0.9, (0.2 + 0.7 * dawn) * (0.35 + 0.65 * towardsSun)) * mix(vec3(1.0), _GroundColor.rgb, 0.3);
    vec3 color = mix(haze, zenith, 1.0 - exp(-height * 3.6 / max(_AtmosphereThickness, 0.05)));
    color = mix(color, sun * 0.9, 0.55 * pow(towardsSun, 14.0));
    color += sun * 0.25 * pow(towardsSun, 160.0);

    if (height > 0.01)
    {
        vec2 place = direction.xz / (height + 0.12) * 1.7 + CameraPosition.w * 0.004;
        place.x *= 0.6;
        float thick = noise(place) * 0.5 + noise(place * 2.3 + 7.0) * 0.27 + noise(place * 5.1 + 3.0) * 0.15 + noise(place * 11.7) * 0.08 + _Clouds - 0.5;
        vec3 lit = mix(vec3(0.88, 0.89, 0.9), sun * 0.95, 0.2 + 0.6 * dawn), shaded = mix(lit, zenith, 0.2 + 0.3 * dawn * towardsSun);
        color = mix(color, mix(lit, shaded, smoothstep(0.6, 0.8, thick)), smoothstep(0.5, 0.68, thick) * smoothstep(0.02, 0.22, height) * 0.8);
    }

    float disc = smoothstep(0.9996 - 0.0012 * _SunSize, 0.9999 - 0.0008 * _SunSize, towardsSun);
    // A dark sky doesn't dim the moon.
    color = mix(color, vec3(1.0, 0.97, 0.9) * max(1.0, 1.3 / _Exposure), disc);
    if (_Stars > 0.0)
    {
        vec2 place = direction.xz / (height + 0.4) * 70.0, cell = floor(place);
        float own = grain(cell), away = distance(place - cell, vec2(0.3) + 0.4 * vec2(own, grain(cell + 9.0)));
        color += _Stars * smoothstep(0.86, 1.0, own) * smoothstep(0.16, 0.02, away) * smoothstep(0.02, 0.3, height) / _Exposure;
    }
#ifdef OVERCAST
    vec2 place = direction.xz / (height + 0.2) + CameraPosition.w * 0.01;
    float thick = noise(place * 0.7) * 0.6 + noise(place * 1.9) * 0.3 + noise(place * 4.7) * 0.1;
    vec3 clouds = mix(vec3(0.56, 0.62, 0.66), mix(vec3(0.5, 0.55, 0.6), vec3(0.3, 0.35, 0.41), thick), smoothstep(0.0, 0.5, height)) * LowFogParams.w;
    color = mix(color, clouds, LowFogParams.z * 0.94);
#endif
    // If fog hides the ground in the distance, the lower sky has its colour too; under clouds this reaches above high hills.
    float foggy = FogParams.y < 0.0 || FogParams.x > 0.0 ? 1.0 : 0.0;
    vec3 fog = FogParams.y < 0.0 ? LinearFogColor.rgb : DenseFogColor.rgb;
    color = mix(color * _Exposure / 1.3, fog, foggy * smoothstep(0.16 + 0.5 * LowFogParams.z, 0.3 * LowFogParams.z, direction.y));
    result = vec4(color, 1.0);
}
#endif
