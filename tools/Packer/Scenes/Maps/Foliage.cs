using SkiaSharp;

namespace Orrin.Packer.Scenes.Maps;

/// <summary>The look of a kind of tree on a map.</summary>
/// <param name="Height">The usual height on the map, in metres.</param>
internal sealed record Foliage(Foliage.Form Shape, uint Light, uint Dark, float Height)
{
    public enum Form
    {
        /// <summary>A crown of dabs.</summary>
        Broad,

        /// <summary>Layers of needles.</summary>
        Pine,

        /// <summary>Thin canes with strokes for leaves.</summary>
        Bamboo,

        /// <summary>Hanging branches.</summary>
        Willow,
    }

    private static readonly Dictionary<string, Foliage> s_kinds = new()
    {
        ["Pine"] = new(Form.Pine, 0x5E7F62, 0x2F4B40, 7),
        ["PineLeaning"] = new(Form.Pine, 0x5E7F62, 0x2F4B40, 7),
        ["PineTall"] = new(Form.Pine, 0x557660, 0x28433A, 9),
        ["FarPine"] = new(Form.Pine, 0x6F8F74, 0x3F5D50, 6),
        ["Camphor"] = new(Form.Broad, 0x8DA65E, 0x4D6B45, 7),
        ["FarTree"] = new(Form.Broad, 0x93A970, 0x587455, 5),
        ["Maple"] = new(Form.Broad, 0xD8804A, 0x9C4630, 6),
        ["FarMaple"] = new(Form.Broad, 0xC79A5C, 0x8A5D3C, 5),
        ["Ginkgo"] = new(Form.Broad, 0xE6C05A, 0xB08436, 7),
        ["Peach"] = new(Form.Broad, 0xF0C0BC, 0xC67C84, 5),
        ["Willow"] = new(Form.Willow, 0xA3B676, 0x5F7A4E, 7),
        ["Bamboo"] = new(Form.Bamboo, 0x8FA868, 0x4B6B48, 6),
        ["BambooGrove"] = new(Form.Bamboo, 0x8FA868, 0x4B6B48, 8),
        ["FarBamboo"] = new(Form.Bamboo, 0x9AB078, 0x5C7A55, 6),
    };

    public SKColor LightColor => new(0xFF000000 | Light);

    public SKColor DarkColor => new(0xFF000000 | Dark);

    /// <summary>Null for everything but trees.</summary>
    public static Foliage? Of(string name) => s_kinds.GetValueOrDefault(name);
}
