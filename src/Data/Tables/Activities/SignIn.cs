using System.Linq;
using Orrin.Framework;

namespace Orrin.Data.Tables;

public class TplSignUp : ITemplate<string>
{
    public string ID { get; set; } = "";
    public int Copper { get; set; }
    public int Silver { get; set; }
    [Source] public string Item { get; set; } = "";
    public int VipMultiLevel { get; set; }
    [Derived] public string ItemId { get; set; } = "";
    [Derived] public int itemCnt { get; set; }
    [Derived] public string itemList { get; set; } = "";

    public string GetKey() => ID;

    public void Init()
    {
        string[] awards = [.. Awards()];
        itemList = string.Join(',', awards);
        if (awards.Length > 0)
            (ItemId, itemCnt) = TemplateUtilTools.ParseKeyNumber(awards[0]);
    }

    private IEnumerable<string> Awards()
    {
        if (Copper > 0)
            yield return $"CapitalCopper:{Copper}";
        if (Silver > 0)
            yield return $"CapitalTradeSilver:{Silver}";
        foreach (string item in Item.Split(',', StringSplitOptions.RemoveEmptyEntries))
            yield return item;
    }
}

/// <summary>
/// The awards for the first sign-in of a month, the second and so on; the key is "year/month/number". Those of year and month 0 serve all
/// months without their own.
/// </summary>
[Asset("SignIn")]
public class SignInData : TemplateDict<string, TplSignUp>
{
    /// <summary>The awards by year and month.</summary>
    [NotStored] public Dictionary<(int Year, int Month), List<TplSignUp>> signDic { get; } = [];

    public override void Init()
    {
        signDic.Clear();
        base.Init();
    }

    /// <summary>The awards of a month in their order; null if there are none.</summary>
    public List<TplSignUp>? GetCurMonthSignData(int year, int month)
        => signDic.GetValueOrDefault((year, month))
            ?? (signDic.GetValueOrDefault((0, 0)) is { } any ? [.. any.Take(DateTime.DaysInMonth(year, month))] : null);

    protected override void OnRowFinished(TplSignUp row)
    {
        if (row.ID.Split('/') is not [var year, var month, ..])
            return;
        var key = (TemplateUtilTools.IntParse(year), TemplateUtilTools.IntParse(month));
        if (!signDic.TryGetValue(key, out var days))
            signDic.Add(key, days = []);
        days.Add(row);
    }
}
