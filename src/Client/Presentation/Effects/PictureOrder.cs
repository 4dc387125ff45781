namespace Orrin.Client.Presentation;

/// <summary>The order in which a camera's image effects are applied.</summary>
internal enum PictureOrder
{
    AmbientOcclusion,
    DistantFog,
    Flare,
    Tonemapping,
    Bloom,
    DepthOfField,
    TopColor,
    Vignette,
    SunShafts,
    SmallBloom,
    Refraction,
    Twirl,
    MotionBlur,
    RadialBlur,
    Distortion,
    Death,
}
