// Converts a video frame from luma and chroma, with the highest row first. The rest of the screen is black.
#include "Picture"

layout(std140) uniform Material
{
    vec4 _Fit; // 1 1 0 0
};

uniform sampler2D _Blue; // grey
uniform sampler2D _Red; // grey

#ifndef VERTEX
void main()
{
    vec2 place = (vec2(uv.x, 1.0 - uv.y) - 0.5) * _Fit.xy;
    bool isBeside = max(abs(place.x), abs(place.y)) > 0.5;
    place += 0.5;

    // The BT.709 colour space of high definition video.
    float light = (texture(_MainTex, place).r - 16.0 / 255.0) * 255.0 / 219.0;
    float blue = (texture(_Blue, place).r - 128.0 / 255.0) * 255.0 / 224.0, red = (texture(_Red, place).r - 128.0 / 255.0) * 255.0 / 224.0;
    vec3 color = vec3(light + 1.5748 * red, light - 0.1873 * blue - 0.4681 * red, light + 1.8556 * blue);
    result = vec4(isBeside ? vec3(0.0) : clamp(color, 0.0, 1.0), 1.0);
}
#endif
