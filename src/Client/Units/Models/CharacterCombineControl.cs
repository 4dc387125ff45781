using Orrin.Engine;
using Orrin.Framework.Tools;

namespace Orrin.Client.Units;

/// <summary>Merges the parts of bodies one after another, so that a crowd costs no frame too much.</summary>
public sealed class CharacterCombineControl : Component
{
    public static Action<EngineObject?>? DestroyCache { get; set; }

    public void Init(int combineNumPerFrame) => Unbuilt.Here();

    /// <summary>Forgets the bodies that wait, and the sets that were kept at hand.</summary>
    public void Clear() => Unbuilt.Here();

    protected override void OnCreated() => Instance.Set(this);
}
