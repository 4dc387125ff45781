// The particles of a particle system. Each has four vectors in place of the rows of a matrix.
#include "Light"

layout(std140) uniform Objects
{
    // Position and size; rotation and whether it lies flat, or direction of flight and length; colour; corner and size in the texture.
    vec4 Particles[1024];
};

layout(std140) uniform Material
{
    vec4 _TintColor;        // 1 1 1 1
};

uniform sampler2D _MainTex; // white

#ifdef VERTEX
layout(location = 0) in vec3 inPosition;
layout(location = 4) in vec2 inUv;
out vec2 uv;
out vec4 color;
out vec3 position;

void main()
{
    vec4 place = Particles[gl_InstanceID * 4];
    vec4 stretch = Particles[gl_InstanceID * 4 + 1];
    vec4 part = Particles[gl_InstanceID * 4 + 3];
    color = Particles[gl_InstanceID * 4 + 2] * _TintColor;
    vec3 right = CameraRight.xyz, up = CameraUp.xyz;
    if (stretch.w > 0.0)
    {
        // Sparks are stretched along their flight.
        up = stretch.xyz;
        right = normalize(cross(up, place.xyz - CameraPosition.xyz));
    }
    else if (stretch.y > 0.0)
    {
        right = vec3(1.0, 0.0, 0.0);
        up = vec3(0.0, 0.0, 1.0);
    }
    float turn = stretch.w > 0.0 ? 0.0 : stretch.x;
    vec2 corner = mat2(cos(turn), sin(turn), -sin(turn), cos(turn)) * inPosition.xy;
    position = place.xyz + (right * corner.x + up * corner.y * max(stretch.w, 1.0)) * place.w;
    uv = part.xy + inUv * part.z;
    gl_Position = ViewProjection * vec4(position, 1.0);
}
#else
in vec2 uv;
in vec4 color;
in vec3 position;
out vec4 result;

void main()
{
    result = texture(_MainTex, uv) * color;
}
#endif
