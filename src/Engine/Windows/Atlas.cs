using System.Linq;
using System.Numerics;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Engine.Storage;

namespace Orrin.Engine.Windows;

/// <summary>Sprites that share a texture, found by name.</summary>
public sealed class Atlas : Asset, IAssetParts
{
    public const string FileSuffix = ".atlas";

    private readonly Dictionary<string, Sprite> _sprites;
    private Material? _material;

    public Atlas(string name, Texture texture, IEnumerable<Sprite> sprites) : base(name)
    {
        Texture = texture;
        _sprites = sprites.ToDictionary(sprite => sprite.Name);
    }

    public Texture Texture { get; }

    /// <summary>Draws an image in greyscale if the alpha of its colour is 0.</summary>
    public Material Material => _material.OrNull() ?? (_material = new(Image.AtlasShader, Name) { MainTexture = Texture });

    public IReadOnlyCollection<Sprite> Sprites => _sprites.Values;

    public static Atlas Read(AssetFile file)
    {
        var stored = StoredObjects.Read<AtlasFile>(file.Bytes, file.Path);
        var texture = Texture.Decode(stored.Picture, file.Name).OrNull() ?? new Texture(1, 1);
        texture.Repeats = false;
        return new(file.Name, texture, stored.Entries.Select(entry => new Sprite(texture, entry.Rect, entry.Name)
        {
            Pivot = entry.Pivot,
            Border = entry.Border,
            PixelsPerUnit = stored.PixelsPerUnit,
        }));
    }

    public Sprite? Find(string name) => _sprites.GetValueOrDefault(name);

    /// <summary>The names that contain all words, ignoring case. If a name is equal to the text, only that one.</summary>
    public List<string> Search(string match)
    {
        if (_sprites.Keys.FirstOrDefault(name => name.Equals(match, StringComparison.OrdinalIgnoreCase)) is { } exact)
            return [exact];
        string[] words = match.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return [.. _sprites.Keys.Where(name => words.All(word => name.Contains(word, StringComparison.OrdinalIgnoreCase)))];
    }

    object? IAssetParts.FindPart(string name) => Find(name);
}

/// <summary>An atlas as it is stored.</summary>
public sealed class AtlasFile
{
    /// <summary>In PNG form.</summary>
    public byte[] Picture { get; set; } = [];

    public float PixelsPerUnit { get; set; } = 1;

    public AtlasEntry[] Entries { get; set; } = [];
}

/// <summary>A sprite of an <see cref="AtlasFile"/>. Its values are in pixels, as those of a <see cref="Sprite"/>.</summary>
public sealed class AtlasEntry
{
    public string Name { get; set; } = "";

    public Rect Rect { get; set; }

    public Vector2 Pivot { get; set; }

    public Margins Border { get; set; }
}
