// Fog over the finished picture, by distance and by height.
#include "Picture"

layout(std140) uniform Material
{
    vec4 _HeightParams;     // 1 0 0 1
    vec4 _DistanceParams;   // 0 1 0 0
    vec4 _pFogColor;        // 1 1 1 1
    vec4 _SceneFogParams;   // 0 0 0 1
    vec4 _SceneFogMode;     // 1 0 0 0
};

#ifndef VERTEX
void main()
{
    vec4 source = texture(_MainTex, uv);
    float depth = texture(SceneDepth, uv).r;
    float near = 0.3, far = CameraForward.w;
    float ahead = 2.0 * near * far / (far + near - (depth * 2.0 - 1.0) * (far - near));
    vec2 corner = uv * 2.0 - 1.0;
    vec3 ray = (CameraForward.xyz + CameraRight.xyz * CameraRight.w * corner.x + CameraUp.xyz * CameraUp.w * corner.y) * ahead;

    float away = _SceneFogMode.y > 0.0 ? length(ray) : ahead;
    float amount = 0.0;
#if PASS != 2
    amount += max(0.0, away + _DistanceParams.x);
#endif
#if PASS != 1
    // The part of the ray below the fog's upper edge.
    float below = clamp((_HeightParams.x - CameraPosition.y) / (abs(ray.y) < 0.001 ? 0.001 : ray.y), 0.0, 1.0);
    float inside = CameraPosition.y < _HeightParams.x ? (ray.y > 0.0 ? below : 1.0) : (ray.y < 0.0 ? 1.0 - below : 0.0);
    amount += length(ray) * inside * _HeightParams.w * 0.1;
#endif
    float clear = _SceneFogMode.x < 1.5 ? amount * _SceneFogParams.z + _SceneFogParams.w
        : _SceneFogMode.x < 2.5 ? exp2(-amount * _SceneFogParams.y) : exp2(-amount * amount * _SceneFogParams.x * _SceneFogParams.x);
    if (depth > 0.999999 && _DistanceParams.y < 1.5)
        clear = 1.0;
    result = vec4(mix(_pFogColor.rgb, source.rgb, clamp(clear, 0.0, 1.0)), source.a);
}
#endif
