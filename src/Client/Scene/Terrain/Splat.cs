using System.Numerics;
using Orrin.Client.Resources;
using Orrin.Engine;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Terrain;

/// <summary>One ground texture of the terrain, with its tiling on a tile.</summary>
public sealed class Splat
{
    private Texture? _normalMap;
    private bool _isAsked;

    public Texture? texture;

    /// <summary>The texture's asset name.</summary>
    public string key = "";

    /// <summary>Tiling in x and y, then the offset.</summary>
    public Vector4 tilingOffset = new(2, 2, 0, 0);

    /// <summary>The texture's bumps; asked for at the first call and null until they arrive.</summary>
    public Texture? normalMap
    {
        get
        {
            if (!_isAsked && key.Length > 0)
            {
                _isAsked = true;
                ResourceManagerEx.LoadRes(key, "_nmp", args => _normalMap = args[0] as Texture, LoadedWeight.High, TYPERES.ETE_TEXTURE2D_PNG);
            }
            return _normalMap.OrNull();
        }
    }

    /// <summary>Asks for the texture that the key names.</summary>
    public void Load() =>
        ResourceManagerEx.LoadRes(key, args => texture = args[0] as Texture, LoadedWeight.High, TYPERES.ETE_TEXTURE2D_TGA);
}
