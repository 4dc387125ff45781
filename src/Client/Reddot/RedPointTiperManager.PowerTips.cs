namespace Orrin.Client.Reddot;

public static partial class RedPointTiperManager
{
    /// <summary>What would make the role stronger now; only what is in it counts.</summary>
    public static readonly Dictionary<RedPointTippperKind, bool> powerTipDic = [];
}
