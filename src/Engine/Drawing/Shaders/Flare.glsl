// A lens flare: a glow around a distant light, and pale discs on the line from it through the centre of the picture.
#include "Picture"

layout(std140) uniform Material
{
    vec4 _Light;            // 0.5 0.5 1 1
    vec4 _Color;            // 1 1 1 1
};

#ifndef VERTEX
// The visible part of the light's disc. _Light holds its position on the picture, the picture's aspect and its brightness.
float seen()
{
    float open = 0.0;
    for (int i = 0; i < 8; i++)
    {
        vec2 way = vec2(cos(float(i) * 2.4) / _Light.z, sin(float(i) * 2.4)) * 0.008 * sqrt(float(i));
        open += step(0.99999, texture(SceneDepth, _Light.xy + way).r);
    }
    vec2 toEdge = min(_Light.xy, 1.0 - _Light.xy);
    return open / 8.0 * smoothstep(0.0, 0.06, min(toEdge.x, toEdge.y));
}

float away(vec2 place)
{
    return length((uv - place) * vec2(_Light.z, 1.0));
}

float disc(float along, float radius)
{
    return smoothstep(radius, radius * 0.75, away(mix(_Light.xy, vec2(0.5), along)));
}

void main()
{
    vec4 source = texture(_MainTex, uv);
    vec3 glare = _Color.rgb * (0.5 * exp(-away(_Light.xy) * 4.5) + 0.6 * exp(-away(_Light.xy) * 22.0));
    glare += vec3(0.07, 0.05, 0.02) * disc(0.55, 0.03) + vec3(0.02, 0.05, 0.04) * disc(1.25, 0.05) + vec3(0.05, 0.03, 0.04) * disc(1.7, 0.1);
    glare = clamp(glare * seen() * sqrt(_Light.w * 0.2), 0.0, 1.0);
    result = vec4(1.0 - (1.0 - source.rgb) * (1.0 - glare), source.a);
}
#endif
