using Orrin.Client.Movement.Leaps;
using Orrin.Client.Resources;

namespace Orrin.Client.Objects;

/// <summary>The leaps that people of each job can do.</summary>
public static partial class ObjectManager
{
    private static readonly Dictionary<(string Job, QinggongStage Stage), QinggongInfo> s_leaps = [];

    /// <summary>Those after a sprint may look different when they are shown to who learns them.</summary>
    private static readonly Dictionary<(string Job, QinggongStage Stage), QinggongInfo> s_shownLeaps = [];

    public static void LoadQinggongInfos() => ResourceManagerEx.LoadRes(ResourceDefine.QinggongPath, args =>
    {
        if (args[0] is not QinggongInfoDist asset)
            return;
        CacheObjects.PushForeverCache(ResourceDefine.QinggongPath, asset);
        TakeLeaps(asset.qinggongInfos);
    }, LoadedWeight.Low, TYPERES.ETE_ACTION);

    /// <summary>The leap of a job, or null.</summary>
    /// <param name="isShow">As it is shown to who learns it.</param>
    public static QinggongInfo? GetQinggongInfo(string job, QinggongStage stage, bool isShow) =>
        (isShow ? s_shownLeaps : s_leaps).GetValueOrDefault((job, stage));

    /// <summary>Replaces all leaps.</summary>
    public static void TakeLeaps(IEnumerable<QinggongInfo> leaps)
    {
        s_leaps.Clear();
        s_shownLeaps.Clear();
        foreach (var leap in leaps)
        {
            var key = (leap.job, leap.type);
            s_leaps.TryAdd(key, leap);
            if (leap.type is >= QinggongStage.Sprint and <= QinggongStage.SpeFiveUp
                && (leap.ID.Contains("show") || !s_shownLeaps.ContainsKey(key)))
                s_shownLeaps[key] = leap;
        }
    }
}
