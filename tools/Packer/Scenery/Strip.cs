namespace Orrin.Packer.Scenery;

/// <summary>
/// What surfaces of things are made of: a strip of the common texture, which repeats along its length. All things
/// share one material that way.
/// </summary>
/// <param name="Top">Where it begins in the texture, 0 to 1 from the top.</param>
/// <param name="Share">Its share of the texture's height.</param>
/// <param name="Height">How many units it covers upwards, and how many lengthwise until it repeats.</param>
internal sealed record Strip(float Top, float Share, float Height, float Length)
{
    /// <summary>Smaller copies of the texture mix neighbours.</summary>
    private const float Gap = 0.004f;

    public static readonly Strip Roof = new(0, 0.125f, 1, 4);
    public static readonly Strip Planks = new(0.125f, 0.125f, 1, 4);
    public static readonly Strip Masonry = new(0.25f, 0.1875f, 2.4f, 6);
    public static readonly Strip Plaster = new(0.4375f, 0.0625f, 3, 12);
    public static readonly Strip Lattice = new(0.5f, 0.125f, 1.6f, 3.2f);
    public static readonly Strip Frieze = new(0.625f, 0.0625f, 0.5f, 4);
    public static readonly Strip Rock = new(0.6875f, 0.125f, 3, 12);
    public static readonly Strip Bark = new(0.8125f, 0.0625f, 1, 4);
    public static readonly Strip Thatch = new(0.875f, 0.0625f, 1, 6);
    public static readonly Strip Plain = new(0.9375f, 0.0625f, 1, 4);

    /// <summary>The v of a texture whose 0 is at the bottom, for a part of the strip's height.</summary>
    public float V(float part) => 1 - Top - Gap - (1 - Math.Clamp(part, 0, 1)) * (Share - 2 * Gap);
}
