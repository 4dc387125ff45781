// A vignette: dark and slightly blurred edges.
#include "Picture"

layout(std140) uniform Material
{
    float _Intensity;       // 3
    float _Blur;            // 0.2
};

#ifndef VERTEX
void main()
{
    vec2 away = (uv - 0.5) * 2.0;
    float rim = dot(away, away);
    vec2 pixel = rim * _Blur * 6.0 / vec2(textureSize(_MainTex, 0));
    vec4 soft = texture(_MainTex, uv + pixel) + texture(_MainTex, uv - pixel)
        + texture(_MainTex, uv + vec2(pixel.x, -pixel.y)) + texture(_MainTex, uv + vec2(-pixel.x, pixel.y));
    result = mix(texture(_MainTex, uv), soft * 0.25, clamp(rim * _Blur, 0.0, 1.0));
    result.rgb *= 1.0 - clamp(rim * rim * _Intensity * 0.03, 0.0, 1.0);
}
#endif
