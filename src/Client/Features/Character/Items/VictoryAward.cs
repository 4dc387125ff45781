namespace Orrin.Client.Features.Character;

/// <summary>
/// The items of a victory window: the award and what the player has picked up. The best drops have large cells with names.
/// </summary>
public static class VictoryAward
{
    private const int MaxGreatDrops = 2;

    private const int CellsInRow = 6;

    /// <param name="great">The row of the best drops, Common/GreatFinds.xml.</param>
    /// <param name="others">The row of the first other items. The window must call <see cref="Recycle"/> for both when it closes.</param>
    public static void Show(Node great, Node others, IEnumerable<PackDataViewBaseItem> award)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        PackDataViewBaseItem[] drops = [.. role.Get<Gains>().Drops];
        PackDataViewBaseItem[] greats =
            [.. drops.Where(static drop => drop.itemInfo!.iColorLevel >= (int)ItemQuality.Purple).Take(MaxGreatDrops)];
        Recycle(great, others);
        great.Active = greats.Length > 0;
        for (int i = 0; i < MaxGreatDrops; i++)
        {
            Node place = great.FindChild($"Great{i}")!;
            place.Active = i < greats.Length;
            if (!place.Active)
                continue;
            ItemInfo item = greats[i].itemInfo!;
            Node cell = place.FindChild("Cell")!;
            UIManager.CreateNormalItem(item, greats[i].StackNumber, tip: true).OrNull()?.PutInto(cell);
            place.FindChild("Name")!.GetComponent<Text>()!.Content = LabelTool.Quality(UtilsProp.GetName(item), item.iColorLevel);
        }

        PackDataViewBaseItem[] rest = [.. award, .. drops.Except(greats)];
        AwardCells.Show(others, rest.Take(CellsInRow));
        role.Get<Gains>().AreListed = others.ActiveInTree && rest.Length <= CellsInRow;
    }

    public static void Recycle(Node great, Node others)
    {
        if (ObjectManager.mRole is { } role)
            role.Get<Gains>().AreListed = false;
        for (int i = 0; i < MaxGreatDrops; i++)
            AwardCells.Recycle(great.FindChild($"Great{i}")!.FindChild("Cell")!);
        AwardCells.Recycle(others);
    }
}
