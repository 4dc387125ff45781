using System.Numerics;
using Orrin.Client.Resources;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Terrain;

/// <summary>One ground texture of the terrain, with its tiling on a tile.</summary>
public sealed class Splat
{
    private Texture? _texture;
    private Texture? _normalMap;

    /// <summary>Null while it isn't loaded.</summary>
    public Texture? texture
    {
        get => _texture.OrNull();
        set => _texture = value;
    }

    /// <summary>Null while it isn't loaded.</summary>
    [LiveResult]
    public Texture? normalMap => _normalMap.OrNull();

    /// <summary>The texture's asset name.</summary>
    public string key = "";

    /// <summary>Tiling in x and y, then the offset.</summary>
    public Vector4 tilingOffset = new(2, 2, 0, 0);

    /// <summary>Whether loading has ended, also without success.</summary>
    public bool IsLoaded { get; private set; }

    internal void Load(SceneAssets assets, bool withBumps)
    {
        withBumps &= key.Length > 0;
        int pending = withBumps ? 2 : 1;
        assets.Load<Texture>(key, TYPERES.ETE_TEXTURE2D_TGA, loaded =>
        {
            _texture = loaded;
            IsLoaded = --pending == 0;
        });
        if (withBumps)
            assets.Load<Texture>(key + "_nmp", TYPERES.ETE_TEXTURE2D_PNG, loaded =>
            {
                _normalMap = loaded;
                IsLoaded = --pending == 0;
            });
    }
}
