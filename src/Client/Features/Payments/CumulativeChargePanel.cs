/*
 * Lists the awards of the total payment activity, each with its state, and shows the sum paid so
 * far. OnRole first shows what the role already knows and then requests the states. Later changes
 * arrive through listeners: new awards replace _awards, a changed state repaints the rows, and a
 * changed sum repaints only the charge texts.
 */
using System.Globalization;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

/// <summary>Gifts for the sum of the player's payments.</summary>
public sealed class CumulativeChargePanel : PanelLogic
{
    private const int TotalPayActivity = (int)DynamicActType.DYNAMIC_ACT_TYPE_PAY_TOTAL;
    private const int NotReached = 1;
    private const int Taken = 2;
    private const int Available = 3;

    private NodeCopies _rows = null!;
    private List<WelfareAward> _awards = [];

    private static Welfare Welfare => ObjectManager.mRole!.Get<Welfare>();

    protected override void OnInit()
    {
        _rows = new(Need("prefab"));
        BindButton(Need<Button>("bgCloseBtn"), HideSelf, ButtonAniType.none);
        BindButton(Need<Button>("CloseBtn"), HideSelf);
        BindButton(Need<Button>("chargeBtn"), () =>
        {
            HideSelf();
            Purse.GotoPayShopPanel();
        });
    }

    protected override void OnRole(CRoleObject role)
    {
        var welfare = role.Get<Welfare>();
        welfare.ShowActivityAwardCallBack.Add(this, OnAwards);
        welfare.dynamicActivityRecordData.StateChangedCallBack.Add(this, OnState);
        role.Changes(ObjPropDefine.PropTotalPay).Add(this, _ => ShowChargeInfo());
        // Without known awards the list stays empty until the callback brings them.
        if (welfare.Find(TotalPayActivity) is { } info)
            OnAwards(info);
        Welfare.OnLogicRequestWelfareState(TotalPayActivity);
    }

    protected override void OnClose(bool forceClose)
    {
        // The award cells inside the rows are recycled one row at a time, since each row has its
        // own.
        foreach (Node row in _rows.All)
            AwardCells.Recycle(row.Find("Awards")!);
    }

    private static int StateOf(WelfareAward award) => Welfare.dynamicActivityRecordData.GetAwardState(TotalPayActivity, award.ID);

    private void OnAwards(WelfareInfo info)
    {
        // The callback also gets a WelfareInfo, whose ID may belong to another activity.
        if (info.ID != TotalPayActivity)
            return;
        _awards = info.awardList;
        ShowSelectWelfare();
    }

    private void OnState(string award)
    {
        // The key starts with the activity's id. The underscore matters: for an id of 12, "12_"
        // doesn't match "123_1".
        if (award.StartsWith($"{TotalPayActivity}_", StringComparison.Ordinal))
            ShowSelectWelfare();
    }

    private void ShowSelectWelfare()
    {
        _rows.Show(_awards, (row, award) =>
        {
            row.Find("desc")!.GetComponent<Text>()!.Content = UtilTools.FormatWith(TextManager.GetUIString("CummuteCharge"), award.name);
            // At most one of the three nodes is active; a state other than these hides them all.
            int state = StateOf(award);
            (row.Find("GetBtn")!.Active, row.Find("HasGetBtn")!.Active, row.Find("NotReached")!.Active) =
                (state == Available, state == Taken, state == NotReached);
            BindButton(row.Find("GetBtn")!.GetComponent<Button>(),
                () => Welfare.OnLogicRequestGetWelfareAward(TotalPayActivity, award.ID), coolTime: 1);
            AwardCells.Show(row.Find("Awards")!, AwardManager.ConvertToList(award.awardItems));
        });
        ShowChargeInfo();
    }

    /// <summary>Shows the sum of the payments, and how much is missing for the next gift.</summary>
    private void ShowChargeInfo()
    {
        // The name of an award is its sum as text, and a name that isn't a number counts as 0.
        // With 300 paid and sums of 100, 500 and 1000, 500 and 1000 remain, and 500 - 300 = 200 is
        // missing.
        int paid = ObjectManager.mRole!.Get<Payments>().TotalPay;
        int[] higherSums = [.. _awards
            .Select(static award => int.TryParse(award.name, CultureInfo.InvariantCulture, out int sum) ? sum : 0)
            .Where(sum => sum > paid)];
        BindTextFormat(Need<Text>("HasRechargeNum"), "HaveChargeMoney", $"{paid:N0}");
        // The hint disappears at the MaxPay limit, or when no higher sum is left. The length is
        // checked again below, because Min fails on an empty array.
        Need("nextCharge").Active = paid < GameConfigManager.GetIntVal("MaxPay") && higherSums.Length > 0;
        if (higherSums.Length > 0)
            BindTextFormat(Need<Text>("nextCharge"), "NextChargeMoney", $"{higherSums.Min() - paid:N0}");
    }
}
