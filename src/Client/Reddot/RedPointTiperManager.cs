using Orrin.Client.Features.Character;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Presentation;

namespace Orrin.Client.Reddot;

/// <summary>The red dots that tell the player where something can be done. They are made anew whenever the role enters a scene.</summary>
public static partial class RedPointTiperManager
{
    private static readonly Dictionary<RedPointTippperKind, OrderedDictionary<int, RPTTreeNode>> s_dots = [];
    private static readonly Queue<RPTTreeNode> s_marked = [];
    private static readonly List<RPTTreeNode> s_updating = [];
    private static readonly Dictionary<string, ItemInfo> s_changedItems = [];
    private static int s_maxPerFrame;
    private static DailyRedPointTipper? s_dailyTipper;

    /// <summary>The kinds of dots that currently show a way to make the role stronger. Other kinds aren't in the dictionary.</summary>
    public static readonly Dictionary<RedPointTippperKind, bool> powerTipDic = [];

    /// <summary>
    /// Raised at most once per frame, with the kinds of items that were added to the bag, changed or removed. Thousands of changes can
    /// arrive at once.
    /// </summary>
    internal static Listeners<IReadOnlyCollection<ItemInfo>> ChangedItems { get; } = new();

    /// <summary>Null while no role is ready.</summary>
    public static MainViewRedPointTipper? mainViewTipper { get; private set; }

    public static void Initialize()
    {
        Release();
        s_maxPerFrame = Math.Max(1, SystemSetting.redPointNumPerFrame);
        mainViewTipper = new();
        mainViewTipper.Init(null, 0);
        s_dailyTipper = new();
        s_dailyTipper.Init(null, 0);
        Instance.Get<PackageDataView>()!.Changed.Add(mainViewTipper, CollectChangedItem);
    }

    public static void Release()
    {
        mainViewTipper?.Release();
        s_dailyTipper?.Release();
        (mainViewTipper, s_dailyTipper) = (null, null);
        s_dots.Clear();
        s_marked.Clear();
        s_updating.Clear();
        s_changedItems.Clear();
        ChangedItems.Clear();
        powerTipDic.Clear();
    }

    /// <summary>Updates the dots that the last call has chosen, and chooses the next ones.</summary>
    public static void MineUpdate()
    {
        if (s_changedItems.Count > 0)
        {
            ChangedItems.Raise(s_changedItems.Values);
            s_changedItems.Clear();
        }

        // An update may release all dots, which clears this list.
        for (int i = 0; i < s_updating.Count; i++)
        {
            RPTTreeNode dot = s_updating[i];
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
        s_updating.Clear();
        while (s_updating.Count < s_maxPerFrame && s_marked.TryDequeue(out RPTTreeNode? dot))
            s_updating.Add(dot);
    }

    private static void CollectChangedItem(BagChange change)
    {
        if (change.Type is UpdataType.ADD or UpdataType.REMOVE_BEFORE or UpdataType.CHANAGE
            && Instance.Get<PackageDataView>()!.GetPackItemByIndex(change.Index)?.itemInfo is { } item)
            s_changedItems[item.strID] = item;
    }

    /// <summary>Marks a dot for an update.</summary>
    public static void AddTask(RPTTreeNode dot)
    {
        dot.NeedsUpdate = true;
        s_marked.Enqueue(dot);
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

    /// <summary>The first dot of a kind, or null.</summary>
    public static RPTTreeNode? GetRedPointTipper(RedPointTippperKind kind) => s_dots.GetValueOrDefault(kind)?.Values.FirstOrDefault();

    public static RPTTreeNode? GetRedPointTipper(RedPointTippperKind kind, int index) =>
        s_dots.GetValueOrDefault(kind)?.GetValueOrDefault(index);

    /// <summary>Keeps a kind in <see cref="powerTipDic"/> while any of its dots shows, if the table of tips has it.</summary>
    internal static void SetPowerTip(RedPointTippperKind kind)
    {
        if (kind == RedPointTippperKind.None || !s_dots.TryGetValue(kind, out var dots)
            || TemplateManager.GetTemplateData<PowerTipData>()?.Find((int)kind) is null)
            return;
        bool isShown = false;
        foreach (var (_, dot) in dots)
            isShown |= dot.ShowRed;
        if (isShown)
            powerTipDic[kind] = true;
        else
            powerTipDic.Remove(kind);
    }
}
