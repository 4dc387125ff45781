using Orrin.Client.Objects;
using Orrin.Engine;

namespace Orrin.Client.Presentation;

public static partial class EffectControl
{
    /// <summary>The first effect of a name on an object, or null.</summary>
    public static Node? GetEffectObjByEffectName(CGameObject? cObj, string strEffectName) => Unbuilt.Here<Node?>(null);
}
