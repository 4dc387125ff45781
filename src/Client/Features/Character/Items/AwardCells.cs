using Orrin.Client.Resources;

namespace Orrin.Client.Features.Character;

/// <summary>Shows awards as item cells below a node. A window should call <see cref="Recycle"/> when it closes.</summary>
public static class AwardCells
{
    /// <summary>Replaces the award that is shown.</summary>
    public static void Show(Node parent, IEnumerable<PackDataViewBaseItem> award)
    {
        Recycle(parent);
        foreach (PackDataViewBaseItem item in award)
            UIManager.CreateNormalItem(item.itemInfo, item.StackNumber, tip: true).OrNull()?.AddTo(parent);
    }

    public static void Recycle(Node parent)
    {
        foreach (Node cell in parent.Children)
            UIManager.RecycleCommonUI<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem, cell);
    }
}
