// Trails of light with vertex colours.
#include "Light"
#include "Objects"

layout(std140) uniform Material
{
    vec4 _TintColor;        // 1 1 1 1
};

#ifdef VERTEX
out vec4 color;

void main()
{
    color = inColor * _TintColor;
    gl_Position = ViewProjection * vec4(toWorldPoint(vertexPlace(), inPosition), 1.0);
}
#else
in vec4 color;
out vec4 result;

void main()
{
    result = color;
}
#endif
