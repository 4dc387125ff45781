// The quads of windows: pictures, glyphs and boxes with round corners.
#include "Frame"

layout(std140) uniform Objects
{
    vec4 ObjectRows[1024];
};

uniform sampler2D _MainTex; // white
uniform sampler2D _Texture1; // white
uniform sampler2D _Texture2; // white
uniform sampler2D _Texture3; // white

#ifdef SHAPED
layout(std140) uniform Material
{
    vec4 _MainOffset;           // 0 0 1 1
    float _isGray;              // 0
    float _Alpha;               // 1
};

uniform sampler2D _MaskTex;     // white
uniform sampler2D _RendTex;     // white
#endif

#ifdef VERTEX
layout(location = 0) in vec2 inPosition;
layout(location = 3) in vec4 inColor;
layout(location = 4) in vec2 inUv;
layout(location = 6) in vec4 inKind;    // effect, texture, opacity, softness
layout(location = 7) in vec4 inShape;   // half width, half height, radius, line
layout(location = 8) in float inFirstObject;
out vec2 uv;
out vec4 color;
flat out ivec2 kind;
flat out vec4 shape;
flat out vec2 edge;                     // opacity, softness

void main()
{
    vec4 point = vec4(inPosition, 0.0, 1.0);
    int row = int(inFirstObject) * 4;
    vec3 place = vec3(dot(ObjectRows[row], point), dot(ObjectRows[row + 1], point), dot(ObjectRows[row + 2], point));
    uv = inUv;
    color = inColor;
    kind = ivec2(inKind.xy + 0.5);
    shape = inShape / 16.0;
    edge = vec2(inKind.z / 255.0, inKind.w / 4.0);
    gl_Position = ViewProjection * vec4(place, 1.0);
}
#else
const int ATLAS_PICTURE = 1;
const int GREY = 2;
const int TEXT = 3;
const int BOX = 4;

in vec2 uv;
in vec4 color;
flat in ivec2 kind;
flat in vec4 shape;
flat in vec2 edge;
out vec4 result;

vec4 picture()
{
#ifndef ONE_TEXTURE
    if (kind.y == 1)
        return texture(_Texture1, uv);
    if (kind.y == 2)
        return texture(_Texture2, uv);
    if (kind.y == 3)
        return texture(_Texture3, uv);
#endif
    return texture(_MainTex, uv);
}

vec3 grey(vec3 value)
{
    return vec3(dot(value, vec3(0.3, 0.59, 0.11)));
}

// Blending isn't linear, which makes light letters on a dark ground too thin. This corrects their weight.
float inkCover(float cover)
{
    return mix(cover, sqrt(cover), 0.6 * grey(color.rgb).r);
}

// The part of this pixel that the box covers.
float boxCover()
{
    vec2 corner = abs(uv) - shape.xy + shape.z;
    float outside = length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - shape.z;
    float pixel = max(fwidth(uv.x), fwidth(uv.y)) + 0.0001;
    if (edge.y > 0.0)
    {
        float faded = clamp(1.0 - outside / edge.y, 0.0, 1.0);
        return faded * faded;
    }
    float cover = clamp(0.5 - outside / pixel, 0.0, 1.0);
    if (shape.w > 0.0)
        cover *= clamp(0.5 + (outside + shape.w) / pixel, 0.0, 1.0);
    return cover;
}

#ifdef SHAPED
// The position within the sprite selects the part of the mask.
vec4 shaped(vec4 texel)
{
    vec2 place = (uv - _MainOffset.xy) / max(_MainOffset.zw, vec2(0.0001));
    float cover = texture(_MaskTex, place).a * texture(_RendTex, place).a;
#ifdef ALL_GREY
    texel.rgb = grey(texel.rgb);
#endif
    return vec4(mix(texel.rgb, grey(texel.rgb), _isGray), texel.a * cover * _Alpha);
}
#endif

// Dithering, as soft gradients would show steps on a dark screen.
vec3 spread(vec4 value)
{
    float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) - 0.5;
    return value.rgb + noise / 255.0 / max(value.a, 0.05);
}

void main()
{
    if (kind.x == BOX)
    {
        result = vec4(color.rgb, color.a * boxCover());
    }
    else
    {
        vec4 texel = picture();
#ifdef SHAPED
        texel = shaped(texel);
#endif
        if (kind.x == TEXT)
            result = vec4(color.rgb, color.a * inkCover(texel.r));
        else if (kind.x == ATLAS_PICTURE && color.a == 0.0)
            result = vec4(grey(texel.rgb) * 0.8, texel.a);
        else if (kind.x == GREY)
            result = vec4(grey(texel.rgb), texel.a * color.a);
        else
            result = texel * color;
    }
    result.a *= edge.x;
    if (kind.x == BOX || kind.x == TEXT)
        result.rgb = spread(result);
}
#endif
