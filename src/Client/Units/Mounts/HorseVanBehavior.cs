using Orrin.Client.Objects;
using Orrin.Engine;

namespace Orrin.Client.Units.Mounts;

/// <summary>The cart of an escort, which carries several riders.</summary>
public sealed class HorseVanBehavior : MountBehaviour
{
    /// <summary>Who sits on the cart, and where.</summary>
    public Dictionary<CGameObject, HorseVanData> mfbxs { get; } = [];

    public override void UpMountStart(CGameObject? cObj, bool immediately) => Unbuilt.Here();

    public override void DownMount(CGameObject? mCObj, bool immediately) => Unbuilt.Here();

    public sealed class HorseVanData
    {
        public Node? fbxPoint;
        public int idleType;
        public int runType;
    }
}
