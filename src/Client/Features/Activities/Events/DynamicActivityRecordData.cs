using Orrin.Client.Records;

namespace Orrin.Client.Features.Activities;

/// <summary>The player's awards of server events, by event and award.</summary>
public sealed class DynamicActivityRecordData()
    : RowRecordData<string, DynamicActivityRecordItem>(
        DataViewRecordNameDefine.DynamicActivityRecordName, cols: 4, static row => $"{row.GetInt32(0)}_{row.GetInt32(1)}")
{
    private const int StateColumn = 2;
    private const int NotEarned = 1;
    private const int Available = 3;
    private const int TotalPaymentEvent = 8;

    /// <summary>Raised with the key of an award whose state has changed.</summary>
    public Listeners<string> StateChangedCallBack { get; } = new();

    public int GetAwardState(int activityId, int awardId)
        => Welfare.GetWelfareInfoByID(activityId) == null ? 0 : GetValue($"{activityId}_{awardId}").state;

    public static WelfareAward? GetAwardByID(int activityId, int awardId)
        => Welfare.GetWelfareInfoByID(activityId)?.awardList.Find(award => award.ID == awardId);

    /// <summary>1 if an award of an event can be taken and isn't used up, otherwise 0.</summary>
    public int GetBtnState(int activityId) => OfActivity(activityId).Any(item => item.state == Available
        && GetAwardByID(activityId, item.awardID) is not { totalNum: >= 1, surplusNum: < 1 }) ? 1 : 0;

    /// <summary>1 if an event has awards that the player hasn't taken, otherwise 0.</summary>
    public int GetLeftState(int activityId) => OfActivity(activityId).Any(item => item.state is NotEarned or Available) ? 1 : 0;

    /// <summary>Whether the player can still earn or take awards for payments.</summary>
    public bool ShowCumulatePay()
        => ObjectManager.mRole?.Get<Payments>().TotalPay < GameConfigManager.GetIntVal("MaxPay") || GetBtnState(TotalPaymentEvent) == 1;

    protected override void OnItemChanged(string key, DynamicActivityRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        if (nCol == StateColumn)
            StateChangedCallBack.Raise(key);
    }

    private IEnumerable<DynamicActivityRecordItem> OfActivity(int activityId) => datas.Values.Where(item => item.ID == activityId);
}

public struct DynamicActivityRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int ID => Values.Int(0);
    public readonly int awardID => Values.Int(1);

    /// <summary>1 not earned, 2 taken, 3 can be taken.</summary>
    public readonly int state => Values.Int(2);

    public readonly long ticks => Values.Long(3);
}
