using System.Collections.Concurrent;
using System.IO;
using Orrin.Engine.Drawing;
using Orrin.Engine.Sound;
using Orrin.Engine.Storage;
using Orrin.Engine.Windows;

namespace Orrin.Engine.Assets;

/// <summary>A packed file from which an asset is created.</summary>
/// <param name="Path">Its path in the bundle.</param>
/// <param name="References">Finds the assets that it refers to; only on the main thread.</param>
public readonly record struct AssetFile(string Path, byte[] Bytes, IStoredReferences References)
{
    /// <summary>The file name without its suffix: the name of an asset that stores none.</summary>
    public string Name => System.IO.Path.GetFileNameWithoutExtension(Path);
}

/// <summary>How one kind of file becomes an asset.</summary>
/// <param name="Read">Creates the asset. An exception means that the file is damaged.</param>
/// <param name="NeedsMainThread">Whether files must be read on the main thread. Other kinds may be read on a worker thread, unless they
/// refer to other assets.</param>
public sealed record AssetKind(Func<AssetFile, object?> Read, bool NeedsMainThread = false)
{
    private static readonly AssetKind s_stored = new(ReadStored);
    private static readonly AssetKind s_texture = new(file => Texture.Decode(file.Bytes, file.Name));
    private static readonly AssetKind s_material =
        new(file => StoredObjects.Read<StoredMaterial>(file.Bytes, file.Path, file.References).Make(file.Name), NeedsMainThread: true);

    private static readonly ConcurrentDictionary<string, AssetKind> s_kinds = new(StringComparer.OrdinalIgnoreCase)
    {
        [".asset"] = s_stored,
        [".mesh"] = s_stored,
        [".anim"] = s_stored,
        [".controller"] = s_stored,
        [".mat"] = s_material,
        [".flare"] = s_material,
        [".prefab"] = new(file => StoredTemplate.Read(file.Bytes, file.Name, file.References), NeedsMainThread: true),
        [Atlas.FileSuffix] = new(Atlas.Read),
        [".ogg"] = new(file => AudioClip.Decode(file.Bytes, file.Name)),
        [".png"] = s_texture,
        [".jpg"] = s_texture,
        [".tga"] = s_texture,
        [".bmp"] = s_texture,
    };

    private static readonly AssetKind s_text = new(file => new TextAsset(file.Name, file.Bytes));

    /// <summary>Sets how files with a suffix such as ".ogg" are read. Those without a kind become a <see cref="TextAsset"/>.</summary>
    public static void Register(string suffix, AssetKind kind) => s_kinds[suffix] = kind;

    internal static AssetKind Of(string path) => s_kinds.GetValueOrDefault(Path.GetExtension(path), s_text);

    private static object ReadStored(AssetFile file)
    {
        object stored = StoredObjects.Read<object>(file.Bytes, file.Path, file.References);
        // Only a fallback: the path is in lower case. Assets that are looked up by their exact name store that name.
        if (stored is Asset { Name: "" } asset)
            asset.Name = file.Name;
        return stored;
    }
}
