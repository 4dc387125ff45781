/*
 * Builds the role on which the stages of this feature open their windows. Enter makes a
 * SampleRole, then feeds money, worn equipment and bag items through SampleServer in the form of
 * server data, and at last sets the size of the bag. Describe turns an id, a quality and a count
 * into the properties of one item, for the bag, the worn equipment and the public Items alike.
 * Call Enter before reading slots of the bag.
 */
using Orrin.Client.Features.Equipment;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.Character.Stages;

/// <summary>A sample role with items in the bag, for stages.</summary>
public static class SampleBag
{
    /// <summary>
    /// The position decides the slot: the first entry goes to slot 1. Stages and the trial panel
    /// refer to slots 1, 2, 4 and 17 by number, so add new entries at the end.
    /// </summary>
    private static readonly (string Id, int Quality, int Count)[] s_items =
    [
        ("Equip3120301", 3, 1), ("Equip3601101", 1, 1), ("Equip0520401", 4, 1), ("Item1010001", 0, 23), ("Item1010002", 1, 5),
        ("Item2010001", 1, 640), ("Item2020001", 1, 35), ("Jewel20101", 1, 8), ("Jewel20203", 3, 2), ("Jewel20305", 5, 1),
        ("Item6010001", 3, 3), ("Item2030003", 3, 1), ("Soul1101", 2, 4), ("Item8040001", 1, 10), ("Item8010001", 4, 1),
        ("Item3220001", 2, 7), ("Equip0820501", 5, 1), ("Equip0320201", 2, 1),
    ];

    private static readonly (string Id, int Quality, int Strengthened, string Gem)[] s_worn =
        [("Equip3101201", 2, 4, "Jewel20102"), ("Equip3601201", 2, 2, "Jewel20301"),
            ("Equip0501101", 1, 1, ""), ("Equip0801001", 0, 0, "")];

    /// <summary>The items in the bag as server properties.</summary>
    public static IEnumerable<(string Name, object Value)[]> Items =>
        s_items.Select(item => Describe(item.Id, item.Quality, item.Count));

    /// <summary>Makes a role that has money, a bag and equipment.</summary>
    /// <param name="fullness">The minimum number of occupied slots.</param>
    public static CRoleObject Enter(int fullness = 0)
    {
        CRoleObject role = SampleRole.Enter();
        foreach (var (currency, amount) in (ReadOnlySpan<(int, long)>)[(0, 20_460), (1, 500), (7, 1_000), (11, 120)])
            SampleServer.AddRow(DataViewRecordNameDefine.MoneyDataRecordId, $"{currency}", currency, amount);
        foreach (var (id, quality, strengthened, gem) in s_worn)
        {
            // The slot comes from the equipment's type, for example 1 for "Weapon". The cast
            // requires each id in s_worn to be equipment. The strengthening row and the item use
            // the same slot, which ties them together.
            int slot = UtilsProp.GetEquipPosition(((EquipItemInfo)UtilsProp.GetItemInfo(id, quality)!).strEquipType);
            SampleServer.AddRow(DataViewRecordNameDefine.EquStrengthenRecordId, slot, strengthened, "", 0, gem, "", "", "");
            SampleServer.AddItem<RoleEquipDataView>(slot, Describe(id, quality, 1));
        }
        // At least the whole list is added. With a fullness of 100 the list starts over: slot 19
        // has i = 18, and 18 % 18 = 0 gives the first item again.
        for (int i = 0; i < Math.Max(s_items.Length, fullness); i++)
        {
            var (id, quality, count) = s_items[i % s_items.Length];
            SampleServer.AddItem<PackageDataView>(i + 1, Describe(id, quality, count));
        }
        // A requested fullness unlocks the whole bag, so that the filled slots aren't locked ones.
        var size = Instance.Get<PackageDataView>()!.packageViewProp;
        (size.mCapactity, size.mLockedGrid) = (100, fullness > 0 ? 0 : 60);
        return role;
    }

    /// <summary>
    /// Each call makes a new UniqueID, so repeated items stay distinct, and each enumeration of
    /// Items yields new ids too.
    /// </summary>
    private static (string Name, object Value)[] Describe(string id, int quality, int count)
    {
        // The digits 20 may stand anywhere in the id, so Jewel20203 matches as well as
        // Equip3120301. AddPackageModify nevertheless stays empty for ids that don't start with
        // "Equip".
        bool isFine = id.Contains("20", StringComparison.Ordinal) && quality >= (int)ItemQuality.Purple;
        return
        [
            ("Config", id), ("Amount", count), ("ColorLevel", quality), ("UniqueID", Guid.NewGuid().ToString("N")),
            ("AddPackageModify", quality == 0 || !id.StartsWith("Equip", StringComparison.Ordinal) ? ""
                : isFine ? "220:61,320:38,620:25,120:540"
                : "201:14,301:9"),
            ("SpecialPackage", isFine ? "2" : ""), ("EquipStarLevel", quality == (int)ItemQuality.Red ? 3 : 0),
        ];
    }
}
