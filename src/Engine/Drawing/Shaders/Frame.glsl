// The values for all draws of one camera. FrameConstants.cs has the same members in the same order.
layout(std140) uniform Frame
{
    mat4 ViewProjection;
    mat4 ShadowProjection;  // from the world to the shadow map, 0 to 1
    vec4 CameraPosition;    // w: running time in seconds
    vec4 CameraRight;       // w: half the width of what is seen at distance 1
    vec4 CameraUp;          // w: half the height
    vec4 CameraForward;     // w: far distance
    vec4 Screen;            // width and height in pixels, and their reciprocals
    vec4 SunDirection;      // towards the sun; w: how much a shadow takes away
    vec4 SunColor;
    vec4 AmbientSky;
    vec4 AmbientEquator;
    vec4 AmbientGround;
    vec4 ShadeTint;         // colours of the shaded and of the sunny side
    vec4 SunnyTint;
    vec4 LinearFogColor;
    vec4 DenseFogColor;
    vec4 LowFogColor;
    vec4 FogParams;         // density; linear: scale and offset; w: 1 for squared density
    vec4 LowFogParams;      // scale and offset of the height; z: how far clouds cover the sky; w: how bright they are
    vec4 ShadowParams;      // distance at which shadows end, how soft their edge is in the map, bias
    vec4 HillShade;         // reciprocal of the width of the hills' height map, or 0 without one; the height that white stands for
    vec4 Subject;           // position of a character that nothing may hide; w: radius of the opening around it
};
