using Orrin.Client.Records;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>The goals of the first seven days, by day and type.</summary>
public sealed class SevenDayRecordData()
    : RowRecordData<string, SevenDayRecordItem>(
        DataViewRecordNameDefine.SevenDayRecord, cols: 4, static row => $"{row.GetInt32(0)}_{row.GetInt32(1)}")
{
    private const int StateColumn = 3;

    /// <summary>Raised when a goal is new or its state has changed.</summary>
    public Listeners<SevenDayRecordData> StateChangedCallBack { get; } = new();

    private static SevenDayData? Goals => TemplateManager.GetTemplateData<SevenDayData>();

    public SevenDayRecordItem GetRecordItem(int day, int type) => GetValue($"{day}_{type}");

    /// <summary>Whether a goal of the day is reached and its award not taken.</summary>
    public bool IsHaveAawrd(int day) => Goals?.GetDayList(day).Exists(goal => GetRecordItem(day, goal.Type).state == 1) == true;

    public bool SevenDayRedPoint() => ObjectManager.mRole is { } role
        && (Goals?.GetTotalDayList().Exists(day => day <= role.OnCreateDay && IsHaveAawrd(day)) == true || HasStarAward(role));

    /// <summary>Whether the player lacks some of the stars, or has a chest to open.</summary>
    public bool ShowSevenDayIcon() => ObjectManager.mRole is { } role
        && (role.Get<SevenDays>().SevenDayObjStarNum < TemplateManager.GetTemplateData<SevenDayAwardData>()?.GetMaxStars()
            || HasStarAward(role));

    protected override void OnItemAdded(string key, SevenDayRecordItem item)
    {
        base.OnItemAdded(key, item);
        StateChangedCallBack.Raise(this);
    }

    protected override void OnItemChanged(string key, SevenDayRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        if (nCol == StateColumn)
            StateChangedCallBack.Raise(this);
    }

    // Each chest has a bit that is set once it is opened.
    private static bool HasStarAward(CRoleObject role) => TemplateManager.GetTemplateData<SevenDayAwardData>()?.GetAll()
        .Any(award => award.Stars <= role.Get<SevenDays>().SevenDayObjStarNum
            && (role.Get<SevenDays>().SevenDayObjStarAward & 1 << award.ID) == 0) == true;
}

public struct SevenDayRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int IndexDay => Values.Int(0);
    public readonly int type => Values.Int(1);
    public readonly int curValue => Values.Int(2);

    /// <summary>1 reached, 2 award taken.</summary>
    public readonly int state => Values.Int(3);
}
