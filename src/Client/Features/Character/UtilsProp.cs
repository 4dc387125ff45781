using Orrin.Client.Ui;
using Orrin.Data.Tables;

namespace Orrin.Client.Features.Character;

/// <summary>Turns item ids and property packs into what windows show.</summary>
public static partial class UtilsProp
{
    private static readonly string[] s_equipSlots = ["Weapon", "Necklace", "Ring", "Glove", "Helmet", "Cloth", "Pants", "Shoes", "Wing"];

    /// <summary>The item of an id, equipment at the given quality; null for an unknown id.</summary>
    public static ItemInfo? GetItemInfo(string strItemId, int quality) => Unbuilt.Here<ItemInfo?>(null);

    /// <summary>The slot of a kind of equipment, from 1; 0 for an unknown kind.</summary>
    public static int GetEquipPosition(string Type) => Array.IndexOf(s_equipSlots, Type) + 1;

    /// <summary>The number, from a hundred thousand on in whole ten thousands.</summary>
    public static string GetBigNum(long num) =>
        num < 100_000 ? num.ToString() : string.Format(TextManager.GetString("NormalItem_Wang"), num / 10_000);
}
