// Common parts of full-screen passes: a triangle that covers the screen, and the source picture.
#include "Frame"

uniform sampler2D _MainTex; // black
uniform sampler2D SceneDepth;

#ifdef VERTEX
out vec2 uv;

void main()
{
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    uv = corner * 0.5 + 0.5;
    gl_Position = vec4(corner, 0.0, 1.0);
}
#else
in vec2 uv;
out vec4 result;
#endif
