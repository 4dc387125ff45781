using Orrin.Client.Features.Character;

namespace Orrin.Client.Features;

/// <summary>Which amounts a row of <see cref="MarkAttr"/> shows.</summary>
public enum MARK_LELVE_TYPE
{
    /// <summary>Only the next amount.</summary>
    MARK_LELVE_ZERO = 0,

    /// <summary>The current and the next amount.</summary>
    MARK_LELVE_MID = 1,

    /// <summary>Only the current amount.</summary>
    MARK_LELVE_TOP = 2,
}

/// <summary>A row with an attribute, its current and its next amount.</summary>
[Layout("MarkerPanel/attrPrefab")]
public sealed class MarkAttr : SubPanelLogic
{
    public void RefreshProp(BasePackInfo attribute) => RefreshPropAndNext(attribute, null, (int)MARK_LELVE_TYPE.MARK_LELVE_TOP);

    /// <param name="next">Null if the type doesn't need it. The same applies to <paramref name="now"/>.</param>
    /// <param name="type">See <see cref="MARK_LELVE_TYPE"/>; others change nothing.</param>
    public void RefreshPropAndNext(BasePackInfo? now, BasePackInfo? next, int type)
    {
        (BasePackInfo? shown, string current, string upcoming) = (MARK_LELVE_TYPE)type switch
        {
            MARK_LELVE_TYPE.MARK_LELVE_ZERO => (next, "", AmountOf(next, next)),
            MARK_LELVE_TYPE.MARK_LELVE_MID => (now, AmountOf(now, now), AmountOf(next, now)),
            MARK_LELVE_TYPE.MARK_LELVE_TOP => (now, AmountOf(now, now), ""),
            _ => (null, "", ""),
        };
        if (shown is not null)
            Show(TextManager.GetUIString(shown.ValueName), current, upcoming);
    }

    public void Show(string name, string now, string next = "")
    {
        Need<Text>("attrName").Content = name;
        Need<Text>("attrValue").Content = now;
        Need<Text>("attrAdd").Content = next;
        Need("attrAdd").Active = next.Length > 0;
    }

    /// <summary>"+120", or "+5%" for rates.</summary>
    private static string AmountOf(BasePackInfo? attribute, BasePackInfo? kind) =>
        attribute is null ? "" : $"+{attribute.ValueNum}{(kind?.ValueName.Contains("Rate", StringComparison.Ordinal) == true ? "%" : "")}";
}
