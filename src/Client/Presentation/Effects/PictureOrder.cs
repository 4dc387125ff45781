namespace Orrin.Client.Presentation;

/// <summary>In which order the effects of a camera change its picture.</summary>
internal enum PictureOrder
{
    Occlusion,
    DistantFog,
    Flare,
    Tones,
    Bloom,
    Focus,
    TopColor,
    Rim,
    SunRays,
    SmallBloom,
    Refraction,
    Whirl,
    Trail,
    Rush,
    Wave,
    Death,
}
