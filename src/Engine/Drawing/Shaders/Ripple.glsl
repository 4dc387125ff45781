// A growing ring on the water around a wading character.
#include "Surface"

layout(std140) uniform Material
{
    vec4 _Color;            // 0.5 0.5 0.5 1
    float _Scale;           // 1
};

uniform sampler2D _MainTex; // white

#ifndef VERTEX
void main()
{
    // The texture grows from the centre of the quad and is cut at its edges.
    vec2 place = (uv - 0.5) * 4.0 / max(_Scale, 0.01) + 0.5;
    vec2 inside = step(vec2(0.0), place) * step(place, vec2(1.0));
    vec4 ring = texture(_MainTex, place) * _Color * 2.0;
    result = vec4(inFog(ring.rgb * AmbientSky.rgb * 1.6, position), clamp(ring.a * 0.5, 0.0, 1.0) * inside.x * inside.y);
}
#endif
