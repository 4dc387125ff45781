using Orrin.Client.Movement.Leaps;
using Orrin.Client.Resources;

namespace Orrin.Client.Objects;

/// <summary>The leaps of each career.</summary>
public static partial class ObjectManager
{
    private static readonly Dictionary<(string Career, QinggongStage Stage), QinggongInfo> s_leaps = [];

    /// <summary>The variants for the demonstration of leaps. Only the sprint and the leaps after it have any.</summary>
    private static readonly Dictionary<(string Career, QinggongStage Stage), QinggongInfo> s_demonstratedLeaps = [];

    public static void LoadQinggongInfos() => ResourceManagerEx.LoadRes(ResourceDefine.QinggongPath, args =>
    {
        if (args[0] is not QinggongInfoDist asset)
            return;
        CacheObjects.PushForeverCache(ResourceDefine.QinggongPath, asset);
        TakeLeaps(asset.qinggongInfos);
    }, LoadedWeight.Low, TYPERES.ETE_ACTION);

    /// <summary>The leap of a career, or null.</summary>
    /// <param name="isShow">Whether to return the variant for the demonstration.</param>
    public static QinggongInfo? GetQinggongInfo(string job, QinggongStage stage, bool isShow) =>
        (isShow ? s_demonstratedLeaps : s_leaps).GetValueOrDefault((job, stage));

    /// <summary>Replaces all leaps.</summary>
    public static void TakeLeaps(IEnumerable<QinggongInfo> leaps)
    {
        s_leaps.Clear();
        s_demonstratedLeaps.Clear();
        foreach (var leap in leaps)
        {
            var key = (leap.job, leap.type);
            s_leaps.TryAdd(key, leap);
            if (leap.type is >= QinggongStage.Sprint and <= QinggongStage.SpeFiveUp
                && (leap.ID.Contains("show") || !s_demonstratedLeaps.ContainsKey(key)))
                s_demonstratedLeaps[key] = leap;
        }
    }
}
