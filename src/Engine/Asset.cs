using Orrin.Framework;

namespace Orrin.Engine;

/// <summary>Base of what bundles hold and many nodes share: textures, meshes, clips, texts, templates and their like.</summary>
public abstract class Asset : EngineObject
{
    protected Asset(string name) : base(name)
    {
    }

    /// <summary>It came out of a bundle, which hands the same object to everybody who asks.</summary>
    [NotStored]
    public bool IsShared { get; internal set; }

    /// <summary>How many things show the asset that end it when the last of them goes.</summary>
    internal int Owners { get; set; }

    /// <summary>Ends the asset and gives its memory back. Whoever still shows it shows a placeholder.</summary>
    public void Release()
    {
        if (IsDestroyed)
            return;
        IsDestroyed = true;
        OnReleased();
    }

    protected virtual void OnReleased() { }
}
