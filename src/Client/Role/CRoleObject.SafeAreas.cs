using System.Numerics;
using Orrin.Framework.Tools;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Circles in which nobody is attacked and nobody stands in the way, by the identity of what makes them.</summary>
    public readonly DictionaryEx<string, Cricle2D> mSafeArea = [];

    public void AddSafeArea(string strIdent, Cricle2D c2d) => Unbuilt.Here();

    /// <summary>False when there was none.</summary>
    public bool RemoveSafeArea(string strIdent) => Unbuilt.Here(false);

    public bool CheckSafeArea(Vector3 pos) => Unbuilt.Here(false);

    /// <summary>The whole scene is safe.</summary>
    public bool bInSafeArea() => Unbuilt.Here(false);
}
