using Orrin.Client.Features.Character;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Presentation;

namespace Orrin.Client.Reddot;

/// <summary>The red dots that tell the player where something can be done. Each role in a scene has a new tree of them.</summary>
public static partial class RedPointTiperManager
{
    private static readonly Dictionary<RedPointTippperKind, OrderedDictionary<int, RPTTreeNode>> s_dots = [];
    private static readonly Queue<RPTTreeNode> s_waiting = [];
    private static readonly List<RPTTreeNode> s_next = [];
    private static readonly Dictionary<string, ItemInfo> s_changedItems = [];
    private static int s_mostInFrame;
    private static DailyRedPointTipper? s_dailyTipper;

    /// <summary>What would make the role stronger now; only what is in it counts.</summary>
    public static readonly Dictionary<RedPointTippperKind, bool> powerTipDic = [];

    /// <summary>
    /// Tells once a frame which kinds of items have come into the bag, changed there or gone. Thousands may do so at once.
    /// </summary>
    internal static Listeners<IReadOnlyCollection<ItemInfo>> ChangedItems { get; } = new();

    /// <summary>The dots of the main window, below which all others stand; null while no role is ready.</summary>
    public static MainViewRedPointTipper? mainViewTipper { get; private set; }

    public static void Initialize()
    {
        Release();
        s_mostInFrame = Math.Max(1, SystemSetting.redPointNumPerFrame);
        mainViewTipper = new();
        mainViewTipper.Init(null, 0);
        s_dailyTipper = new();
        s_dailyTipper.Init(null, 0);
        Instance.Get<PackageDataView>()!.Changed.Add(mainViewTipper, Collect);
    }

    public static void Release()
    {
        mainViewTipper?.Release();
        s_dailyTipper?.Release();
        (mainViewTipper, s_dailyTipper) = (null, null);
        s_dots.Clear();
        s_waiting.Clear();
        s_next.Clear();
        s_changedItems.Clear();
        ChangedItems.Clear();
        powerTipDic.Clear();
    }

    /// <summary>Looks at a few of those that asked before this frame.</summary>
    public static void MineUpdate()
    {
        if (s_changedItems.Count > 0)
        {
            ChangedItems.Raise(s_changedItems.Values);
            s_changedItems.Clear();
        }

        // A look may end the tree.
        for (int i = 0; i < s_next.Count; i++)
        {
            RPTTreeNode dot = s_next[i];
            try
            {
                dot.Evaluate();
            }
            catch (Exception error)
            {
                LogSystem.LogError(error);
            }
            dot.NeedsUpdate = false;
        }
        s_next.Clear();
        while (s_next.Count < s_mostInFrame && s_waiting.TryDequeue(out RPTTreeNode? dot))
            s_next.Add(dot);
    }

    private static void Collect(BagChange news)
    {
        if (news.Type is UpdataType.ADD or UpdataType.REMOVE_BEFORE or UpdataType.CHANAGE
            && Instance.Get<PackageDataView>()!.GetPackItemByIndex(news.Index)?.itemInfo is { } item)
            s_changedItems[item.strID] = item;
    }

    /// <summary>Lets a dot wait for its turn.</summary>
    public static void AddTask(RPTTreeNode dot)
    {
        dot.NeedsUpdate = true;
        s_waiting.Enqueue(dot);
    }

    public static void RegistRedPointTipper(RedPointTippperKind kind, RPTTreeNode tipper, int index)
    {
        if (kind == RedPointTippperKind.None)
            return;
        if (!s_dots.TryGetValue(kind, out var dots))
            s_dots.Add(kind, dots = []);
        dots[index] = tipper;
    }

    public static void UnRegistRedPointTipper(RedPointTippperKind kind, int index) => s_dots.GetValueOrDefault(kind)?.Remove(index);

    /// <summary>The first of a kind, or null.</summary>
    public static RPTTreeNode? GetRedPointTipper(RedPointTippperKind kind) => s_dots.GetValueOrDefault(kind)?.Values.FirstOrDefault();

    public static RPTTreeNode? GetRedPointTipper(RedPointTippperKind kind, int index) =>
        s_dots.GetValueOrDefault(kind)?.GetValueOrDefault(index);

    /// <summary>A dot of this kind has been looked at: the kind is a way to more power while any of its dots shines.</summary>
    internal static void SetPowerTip(RedPointTippperKind kind)
    {
        if (kind == RedPointTippperKind.None || !s_dots.TryGetValue(kind, out var dots)
            || TemplateManager.GetTemplateData<PowerTipData>()?.Find((int)kind) is null)
            return;
        bool shines = false;
        foreach (var (_, dot) in dots)
            shines |= dot.ShowRed;
        if (shines)
            powerTipDic[kind] = true;
        else
            powerTipDic.Remove(kind);
    }
}
