namespace Orrin.Client.Features.Character;

/// <summary>
/// The board of a victory: the award, and what the enemies have left. Great finds have places of their own, with their names.
/// </summary>
public static class VictoryAward
{
    private const int Greats = 2;

    /// <summary>So many cells lie beside one another.</summary>
    private const int Room = 6;

    /// <param name="great">The row of the great finds, Common/GreatFinds.xml.</param>
    /// <param name="others">Where the rest lies. Whoever closes takes both back.</param>
    public static void Show(Node great, Node others, IEnumerable<PackDataViewBaseItem> award)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        PackDataViewBaseItem[] finds = [.. role.Get<Gains>().Finds];
        PackDataViewBaseItem[] greats = [.. finds.Where(static find => find.itemInfo!.iColorLevel >= (int)ItemQuality.Purple).Take(Greats)];
        TakeBack(great, others);
        great.Active = greats.Length > 0;
        for (int i = 0; i < Greats; i++)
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

        PackDataViewBaseItem[] rest = [.. award, .. finds.Except(greats)];
        AwardCells.Show(others, rest.Take(Room));
        role.Get<Gains>().AreListed = others.ActiveInTree && rest.Length <= Room;
    }

    public static void TakeBack(Node great, Node others)
    {
        if (ObjectManager.mRole is { } role)
            role.Get<Gains>().AreListed = false;
        for (int i = 0; i < Greats; i++)
            AwardCells.TakeBack(great.FindChild($"Great{i}")!.FindChild("Cell")!);
        AwardCells.TakeBack(others);
    }
}
