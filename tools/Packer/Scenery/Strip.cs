namespace Orrin.Packer.Scenery;

/// <summary>A material for surfaces of props: a strip of the texture that all of them share. It repeats along its length.</summary>
/// <param name="Top">Where it begins in the texture, 0 to 1 from the top.</param>
/// <param name="Share">The part of the texture's height that it has.</param>
/// <param name="Height">The height of a surface that it covers, in metres.</param>
/// <param name="Length">The length after which it repeats, in metres.</param>
internal sealed record Strip(float Top, float Share, float Height, float Length)
{
    /// <summary>The fraction of the texture's height that is left out at both edges, since mipmaps mix neighbouring strips.</summary>
    private const float Padding = 0.004f;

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

    /// <summary>The texture's v at a fraction of the strip's height. v is 0 at the bottom.</summary>
    public float V(float fraction) => 1 - Top - Padding - (1 - Math.Clamp(fraction, 0, 1)) * (Share - 2 * Padding);
}
