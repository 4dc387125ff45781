using Orrin.Framework;

namespace Orrin.Engine;

/// <summary>The base class of textures, meshes, clips, texts and other data that many nodes can share.</summary>
public abstract class Asset : EngineObject
{
    protected Asset(string name) : base(name)
    {
    }

    /// <summary>Whether it was loaded from a bundle, so that others may use the same object.</summary>
    [NotStored]
    public bool IsShared { get; internal set; }

    /// <summary>The number of raw images that hold the asset, so that the last one can release it.</summary>
    internal int Owners { get; set; }

    /// <summary>Destroys the asset. Whatever still uses the asset goes on without it.</summary>
    public void Release()
    {
        if (IsDestroyed)
            return;
        IsDestroyed = true;
        OnReleased();
    }

    protected virtual void OnReleased() { }
}
