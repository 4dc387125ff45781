using Orrin.Client.Features.Money;

namespace Orrin.Client.Features.Character;

/// <summary>Reads awards as tables and messages write them. Entries without a known item are skipped.</summary>
public static class AwardManager
{
    private static readonly Dictionary<string, string> s_itemsByCurrency =
        CurrencyInfo.All.Values
            .Where(currency => currency.Item.Length > 0)
            .ToDictionary(currency => $"{(int)currency.Type}", currency => currency.Item);

    private static readonly Dictionary<string, string> s_itemsByGuildCurrency = new()
    {
        ["1"] = "GuildCapital",
        ["3"] = "GuildProsperity",
        ["6"] = "GuildExp",
    };

    /// <summary>An award's items, followed by equipment and currencies.</summary>
    /// <param name="value">Includes the currencies.</param>
    /// <param name="ratio">Multiplies the amounts.</param>
    public static List<PackDataViewBaseItem> ConvertToList(Award vo, bool value, float ratio = 1)
    {
        var list = new List<PackDataViewBaseItem>();
        if (value)
        {
            (string, int)[] own =
            [
                ("CapitalCopper", vo.CapitalCopper), ("CapitalSilver", vo.CapitalSilver), ("Exp", vo.Exp),
                ("CapitalSmelt", vo.CapitalSmelt),
                ("CapitalExploit", vo.CapitalHonor),
            ];
            Add(list, WithoutZeros(own), ratio);
        }

        // The currencies in the column Capitals only count if the award also has currencies for the guild.
        if (value && vo.CapitalGuildGongxian != "")
            Add(list,
                [.. ByNumber(vo.CapitalGuildGongxian, s_itemsByGuildCurrency), .. WithoutZeros(ByNumber(vo.Capitals, s_itemsByCurrency))],
                ratio);
        AddAwardItem(vo.ItemList, list, ratio);
        return Sorted(list);
    }

    public static List<PackDataViewBaseItem> SetPercentToList(Award vo, float percent) => ConvertToList(vo, true, percent);

    /// <param name="_Capitals">Currencies as "id:amount,id:amount".</param>
    /// <param name="_Items">Items, as <see cref="AddAwardItem"/> reads them.</param>
    public static List<PackDataViewBaseItem> ConvertToList(string _Capitals, string _Items)
    {
        var list = new List<PackDataViewBaseItem>();
        Add(list, ParsePairs(_Capitals), 1);
        AddAwardItem(_Items, list, 1);
        return Sorted(list);
    }

    /// <summary>Items, as <see cref="AddAwardItem"/> reads them.</summary>
    /// <param name="customRatio">Ratios of the first entries, in place of <paramref name="ratio"/>.</param>
    public static List<PackDataViewBaseItem> ConvertToList(string _rewards, float ratio = 1, float[]? customRatio = null, bool bSort = true)
    {
        var list = new List<PackDataViewBaseItem>();
        foreach ((int index, string entry) in _rewards.Split(',').Index())
            AddAwardItem(entry, list, index < customRatio?.Length ? customRatio[index] : ratio);
        return bSort ? Sorted(list) : list;
    }

    /// <summary>Items as <see cref="AddAwardItem"/> reads them, also with semicolons between them.</summary>
    public static List<PackDataViewBaseItem> ActivityToAward(string awards)
    {
        var list = new List<PackDataViewBaseItem>();
        AddAwardItem(awards.Replace(';', ','), list, 1);
        return list;
    }

    /// <summary>
    /// Appends the items of a text such as "Item2010001:5,Equip10110001:3". The number is a count, but for equipment and bian stones it is
    /// the quality. Equipment for other careers than the player's is skipped.
    /// </summary>
    public static void AddAwardItem(string itemsStr, List<PackDataViewBaseItem> list, float ratio)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        foreach ((string id, int number) in ParsePairs(itemsStr))
        {
            ItemInfo? item = UtilsProp.GetItemInfo(id, number);
            if (item == null || item is EquipItemInfo equip && !UtilsProp.CheckSuitEquip(role.job, equip.iClasslimit))
                continue;
            list.Add(
                new PackDataViewBaseItem { itemInfo = item, stackNumber = item.IsEquip || item.IsBianStone ? 1 : number, ratio = ratio });
        }
    }

    /// <summary>
    /// The contents of a parcel: "id:amount,id:amount" for currencies, and after a semicolon
    /// "id|count&amp;id|quality|refined|special|stars" for items and equipment.
    /// </summary>
    /// <param name="haveCapital">The text has a part for currencies.</param>
    public static List<PackDataViewBaseItem> GetPackList(string items, bool haveCapital, bool containCapital, bool containItem)
    {
        var list = new List<PackDataViewBaseItem>();
        string[] parts = haveCapital ? items.Split(';') : ["", items];
        if (containCapital)
        {
            foreach (string[] fields in parts[0].Split(',').Select(entry => entry.Split(':')).Where(fields => fields.Length == 2))
                AddParcelEntry(list, fields);
        }
        if (containItem && parts.Length > 1)
        {
            foreach (string entry in parts[^1].Split('&'))
                AddParcelEntry(list, entry.Split('|'));
        }
        return list;
    }

    /// <summary>Reads a treasure's kind and count out of "item_type:3,item_count:2".</summary>
    public static bool GetMiBaoInfo(string infoMibao, out int type, out int num) =>
        GetMiBaoPlunderAllInfo(infoMibao, out type, out num, out _, out _);

    /// <summary>Reads a treasure's kind and count out of "3:2".</summary>
    public static bool GetMiBaoPlunderInfo(string infoMibao, out int type, out int num)
    {
        (type, num) = infoMibao.Split(':') is [var first, var second, ..]
            ? (TemplateUtilTools.IntParse(first), TemplateUtilTools.IntParse(second))
            : (0, 0);
        return infoMibao != "";
    }

    /// <summary>Reads the same as <see cref="GetMiBaoInfo"/>, with "item_sum" and "item_output".</summary>
    public static bool GetMiBaoPlunderAllInfo(string infoMibao, out int type, out int num, out int max, out int rate)
    {
        Dictionary<string, int> values = TemplateUtilTools.FormatKeyNumber(infoMibao, [','], [':']);
        type = values.GetValueOrDefault("item_type");
        num = values.GetValueOrDefault("item_count");
        max = values.GetValueOrDefault("item_sum");
        rate = values.GetValueOrDefault("item_output");
        return infoMibao != "";
    }

    private static IEnumerable<(string Id, int Number)> ByNumber(string text, Dictionary<string, string> ids)
        => ParsePairs(text).Where(pair => ids.ContainsKey(pair.Id)).Select(pair => (ids[pair.Id], pair.Number));

    private static IEnumerable<(string Id, int Number)> WithoutZeros(IEnumerable<(string Id, int Number)> amounts) =>
        amounts.Where(pair => pair.Number != 0);

    private static void Add(List<PackDataViewBaseItem> list, IEnumerable<(string Id, int Number)> amounts, float ratio)
    {
        foreach ((string id, int amount) in amounts)
        {
            if (UtilsProp.GetItemInfo(id, 0) is { } item)
                list.Add(new PackDataViewBaseItem { itemInfo = item, stackNumber = amount, ratio = ratio });
        }
    }

    private static void AddParcelEntry(List<PackDataViewBaseItem> list, string[] fields)
    {
        if (fields is not [var id, var text, ..] || !int.TryParse(text, out int number)
            || UtilsProp.GetItemInfo(id, number) is not { } item)
            return;
        if (item is not EquipItemInfo equip)
        {
            list.Add(new PackDataViewBaseItem { itemInfo = item, stackNumber = number });
        }
        else if (fields is [_, _, var refined, var special, var stars, ..])
        {
            (equip.iColorLevel, equip.AddPackageModify, equip.SpecialPackage) = (number, refined, special);
            equip.StarLevel = TemplateUtilTools.IntParse(stars);
            list.Add(new PackDataViewBaseItem { itemInfo = equip, stackNumber = 1 });
        }
    }

    private static IEnumerable<(string Id, int Number)> ParsePairs(string text)
    {
        foreach (string entry in text.Split(','))
        {
            if (entry.Split(':') is [var id, var number, ..])
                yield return (id, TemplateUtilTools.IntParse(number));
        }
    }

    private static List<PackDataViewBaseItem> Sorted(List<PackDataViewBaseItem> list) =>
        [.. list.OrderBy(item => (ItemInfoType)item.itemInfo!.itemType switch
        {
            ItemInfoType.Capital => 2,
            ItemInfoType.Equip => 1,
            _ => 0,
        })];
}
