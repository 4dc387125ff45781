using Orrin.Client.Resources;

namespace Orrin.Client.Features.Character;

/// <summary>An award in a window: a cell for each item below a node. Whoever shows one takes it back when he closes.</summary>
public static class AwardCells
{
    /// <summary>Shows an award in place of the one that is there.</summary>
    public static void Show(Node place, IEnumerable<PackDataViewBaseItem> award)
    {
        TakeBack(place);
        foreach (PackDataViewBaseItem item in award)
            UIManager.CreateNormalItem(item.itemInfo, item.StackNumber, tip: true).OrNull()?.AddTo(place);
    }

    public static void TakeBack(Node place)
    {
        foreach (Node cell in place.Children)
            UIManager.RecycleCommonUI<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem, cell);
    }
}
