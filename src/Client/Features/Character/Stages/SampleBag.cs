using Orrin.Client.Records;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.Character.Stages;

/// <summary>A slayer with a bag full of things, for stages and tests of windows.</summary>
public static class SampleBag
{
    private const string Better = "Equip3120301";
    private const string Worse = "Equip3601101";

    private static readonly (string Id, int Quality, int Count)[] s_things =
    [
        (Better, 3, 1), (Worse, 1, 1), ("Equip0520401", 4, 1), ("Item1010001", 0, 23), ("Item1010002", 0, 5), ("Item2010001", 0, 640), ("Item2020001", 0, 35),
        ("Jewel20101", 0, 8), ("Jewel20203", 0, 2), ("Jewel20305", 0, 1), ("Item6010001", 0, 3), ("Item2030003", 0, 1), ("Soul1101", 0, 4), ("Item8040001", 0, 10),
        ("Item8010001", 0, 1), ("Item3220001", 0, 7), ("Equip0820501", 5, 1), ("Equip0320201", 2, 1),
    ];

    private static readonly (string Id, int Quality, int Strengthened)[] s_worn = [("Equip3101201", 2, 4), ("Equip3601201", 2, 2), ("Equip0501101", 1, 0), ("Equip0801001", 0, 0)];

    /// <summary>Lets the role enter, with its bag and what it wears.</summary>
    public static CRoleObject Enter()
    {
        CRoleObject role = SampleRole.Enter();
        PackageDataView bag = Instance.Get<PackageDataView>()!;
        bag.Clear();
        (bag.packageViewProp.mCapactity, bag.packageViewProp.mLockedGrid) = (100, 60);
        foreach ((int index, (string id, int quality, int count)) in s_things.Index())
            bag.mPackItems[index + 1] = Fill(new PackDataViewBaseItem(), id, quality, count, index + 1);

        var worn = Instance.Get<RoleEquipDataView>()!.m_EquipDatas;
        worn.Clear();
        foreach ((string id, int quality, int strengthened) in s_worn)
        {
            int slot = UtilsProp.GetEquipPosition(((EquipItemInfo)UtilsProp.GetItemInfo(id, quality)!).strEquipType);
            worn[slot] = Fill(new PackDataViewEquipmentItem { strLevel = strengthened }, id, quality, 1, slot);
        }
        return role;
    }

    private static T Fill<T>(T item, string id, int quality, int count, int index) where T : PackDataViewBaseItem
    {
        ItemInfo info = UtilsProp.GetItemInfo(id, quality)!;
        (item.itemInfo, item.stackNumber, item.index, item.uniqueId) = (info, count, index, $"sample{id}{index}");
        if (info is not EquipItemInfo equip)
            return item;
        equip.strID = EquipClientData.WithQuality(id, quality);
        equip.uniqueId = item.uniqueId;
        equip.AddPackageModify = equip.iLimitLevel < 20 ? "201:14,301:9" : "220:61,320:38,620:25,120:540";
        equip.SpecialPackage = quality >= (int)ItemQuality.Purple ? "2" : "";
        equip.StarLevel = quality == (int)ItemQuality.Red ? 3 : 0;
        item.battleAbility = UtilsProp.GetSelfEquipBattleAbility(equip);
        return item;
    }
}
