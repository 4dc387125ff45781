/*
 * Works out the attributes of a piece of equipment from its tables: base with stars,
 * strengthening, extra and special ones. Base and special attributes are first gathered in a
 * PropPackNew and then listed by FilterPropPackNew, while strengthening and extra attributes
 * become entries directly. Items that aren't equipment, and rows that can't be found, give an
 * empty result rather than an error. Nothing is cached, so each call reads the tables again.
 */
using Orrin.Client.Features.Equipment;

namespace Orrin.Client.Features.Character;

// The attributes of equipment.
public static partial class UtilsProp
{
    /// <summary>
    /// CombineRefinePropPkg stops at the first of these, so an ordinary attribute that follows one
    /// in a pack is dropped as well.
    /// </summary>
    private static readonly string[] s_specialAttributes =
        ["SuckBlood", "VersoInjure", "IncreaseInjure", "ReduceInjure", "IncreaseBlood", "ReduceCold", "IncreaseSkillLevel", "CritBaseHarm"];

    /// <summary>The piece's base attributes with its stars.</summary>
    /// <param name="offsetStar">How many stars more than the piece has.</param>
    public static PropPackNew GetEquipBasePropPack(ItemInfo? equip, int offsetStar)
    {
        // Callers get an empty pack instead of null, so they can use the result without a check.
        if (equip is not EquipItemInfo piece || BasePack(piece, piece.iColorLevel) is not { } pack)
            return new PropPackNew();
        // The row depends on the level that the piece requires as well as on its stars. Without
        // one, such as for a star past the last, the base is returned without a bonus.
        EquipStarUpgradeTpl? star = TemplateManager.GetTemplateData<EquipStarUpgradeData>()?
            .GetStarUpgradeInfo(piece.iLimitLevel, piece.StarLevel + offsetStar);
        if (star == null)
            return pack;

        // The cast cuts off the fraction of each bonus by itself: 105 at a rate of 0.1 gives a
        // bonus of 10, not 10.5.
        int Scale(int amount) => (int)(amount * star.UpgradeRate);
        // Stars raise the attributes set here. Others, such as rates, get no bonus.
        return pack.CombinePack(new PropPackNew
        {
            Sta = Scale(pack.Sta),
            Str = Scale(pack.Str),
            Dex = Scale(pack.Dex),
            HPAdd = Scale(pack.HPAdd),
            MinAttackAdd = Scale(pack.MinAttackAdd),
            MaxAttackAdd = Scale(pack.MaxAttackAdd),
            DefendAdd = Scale(pack.DefendAdd),
            HitAdd = Scale(pack.HitAdd),
            MissAdd = Scale(pack.MissAdd),
            CritAdd = Scale(pack.CritAdd),
            TougAdd = Scale(pack.TougAdd),
        })!;
    }

    /// <summary>
    /// Quality takes the place of the piece's own, so a window can show the same piece at another
    /// quality.
    /// </summary>
    public static List<BasePackInfo> GetEquipBaseProperty(string itemId, int Quality, bool translate)
    {
        var list = new List<BasePackInfo>();
        if (TemplateManager.GetTemplateData<EquipClientData>()?.GetEquipItemInfo(itemId) is { } piece)
            FilterPropPackNew(BasePack(piece, Quality), list, translate);
        return list;
    }

    public static List<BasePackInfo> GetEquipStarProperty(ItemInfo? equip, int offsetStar, bool translate)
    {
        var list = new List<BasePackInfo>();
        FilterPropPackNew(GetEquipBasePropPack(equip, offsetStar), list, translate);
        return list;
    }

    /// <summary>The attributes that strengthening to a level adds to the piece.</summary>
    public static List<BasePackInfo> GetEquipStrengthenIncrementByLv(PackDataViewBaseItem info, int strengthenLv)
    {
        // The row holds the amounts for a single level, which are multiplied by the level below.
        if (TemplateManager.GetTemplateData<EquipStrengthenPackData>()?.StepOf(info.itemInfo?.strID ?? "") is not { } step)
            return [];
        OrderedDictionary<string, float> amounts = step.GetPropsList();
        // Strengthening shows the attack as one number, taken from the lowest attack, because
        // s_strengthenOrder asks for it under this name.
        amounts[Attack] = step.MinAttackAdd;
        // The amount for one level is tested, not the product: 12 at level 5 gives "60", and at
        // level 0 the attribute is still listed, with "0".
        return
        [
            .. s_strengthenOrder.Where(name => amounts.GetValueOrDefault(name) > 0)
                .Select(name => new BasePackInfo(name, $"{strengthenLv * amounts[name]}")),
        ];
    }

    /// <summary>
    /// The attributes of a pack that aren't zero: the first raised by the first amount, and so on. The result ends before the first special
    /// attribute, or when there are no more amounts.
    /// </summary>
    public static PropPackNew CombineRefinePropPkg(PropPackNew propPack, int[] refineData)
    {
        var raised = new PropPackNew();
        var refinable = propPack.GetPropsList().TakeWhile(attribute => !s_specialAttributes.Contains(attribute.Key));
        // Amounts are paired by position, not by name: 100 and 20 with raises of 5 and 3 give 105
        // and 23. A change in the order of GetPropsList would therefore give the raises to other
        // attributes.
        foreach (((string name, float amount), int raise) in refinable.Zip(refineData))
            raised.SetAmount(name, amount + raise);
        return raised;
    }

    /// <summary>The piece's extra attributes, which refining and recasting change.</summary>
    public static List<BasePackInfo> GetEquipExtraProp(ItemInfo? item)
        => [.. GetEquipExtraPropClient(item).Select(refined => new BasePackInfo(refined.refineClient.PropName, $"{refined.curNum}"))];

    /// <inheritdoc cref="GetEquipExtraProp"/>
    public static List<RefineData> GetEquipExtraPropClient(ItemInfo? item) =>
        GetEquipExtraPropClient((item as EquipItemInfo)?.AddPackageModify ?? "");

    /// <summary>The extra attributes in a text such as "id:value,id:value".</summary>
    public static List<RefineData> GetEquipExtraPropClient(string packStr)
    {
        var list = new List<RefineData>();
        foreach (string entry in packStr.Split(','))
        {
            // An entry needs exactly one colon and a known id, or it is skipped: "12:30,7" gives
            // at most the first. An empty text has no such entry and gives an empty list. An id
            // that occurs twice is kept twice.
            if (entry.Split(':') is [var id, var amount] && TemplateManager.GetTemplateData<EquipAddPackData>()?.Find(id) is { } row)
                list.Add(new RefineData { refineClient = row, curNum = TemplateUtilTools.IntParse(amount) });
        }
        return list;
    }

    public static List<BasePackInfo> GetEquipSpecialProp(ItemInfo? item)
    {
        var sum = new PropPackNew();
        // Special packages are added up, so an attribute in several of them is listed once. If
        // CombinePack returns null, the sum so far is kept.
        foreach (string id in ((item as EquipItemInfo)?.SpecialPackage ?? "").Split(','))
            sum = sum.CombinePack(TemplateManager.GetTemplateData<EquipSpecialPackData>()?.Find(TemplateUtilTools.IntParse(id))) ?? sum;
        var list = new List<BasePackInfo>();
        FilterPropPackNew(sum, list, translate: false);
        return list;
    }

    /// <summary>
    /// Null if the table isn't there or has no pack for this quality. FilterPropPackNew accepts
    /// that, and GetEquipBasePropPack replaces it.
    /// </summary>
    private static PropPackNew? BasePack(EquipItemInfo piece, int quality) =>
        TemplateManager.GetTemplateData<EquipBasePackData>()?.PackOf(piece, quality);
}
