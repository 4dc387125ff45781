/*
 * Holds the three sub-pages of the first week and keeps the dots on their tabs up to date. OnInit
 * must create Pages before OnRole runs, because ShowDots uses it without a check. The listeners
 * then lead to the same ShowDots, which works out both dots anew from the role's records.
 */
using Orrin.Client.Reddot;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>The role's first week: login awards, goals and gifts.</summary>
[Page(typeof(WelfarePanel), WelfarePanel.ActivityTab.SevenDay, "Welfare_SevenDays", TabName = "Tab03", Order = 2)]
public sealed class SevenDayAwardPanel : Page
{
    public enum SubPanelType
    {
        CycleAward = 0,
        SevenDay = 1,
        SevenDayGift = 2,
        None = 3,
    }

    protected internal override bool IsAvailable(CRoleObject role) => role.Get<SevenDays>().IsOn;

    protected override void OnInit()
    {
        Pages = new(this, Need("Middle"), Need("Tab"));
        BindButton("HelpBtn", static () => UIManager.CreatePanel<HelpPromotePanel>(static help => help.ShowHelp("SevenDayPanel_HelpText")));
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<ServerRedPointManager>().RedPointChangeCallBack.Add(this, _ => ShowDots());
        role.Get<Welfare>().dynamicActivityRecordData.StateChangedCallBack.Add(this, _ => ShowDots());
        role.Get<SevenDays>().sevenDayRecordData.StateChangedCallBack.Add(this, _ => ShowDots());
        role.Changes(ObjPropDefine.SevenDayObjStarNum).Add(this, _ => ShowDots());
        role.Changes(ObjPropDefine.SevenDayObjStarAward).Add(this, _ => ShowDots());
        ShowDots();
    }

    private void ShowDots()
    {
        if (ObjectManager.mRole is not { } role)
            return;
        // Only the login awards and the goals get a dot here; the gift tab is left alone. The
        // login dot needs a button state of exactly 1.
        Pages!.SetDot((int)SubPanelType.CycleAward,
            role.Get<Welfare>().dynamicActivityRecordData.GetBtnState(CycleAwardPanel.Activity) == 1);
        Pages!.SetDot((int)SubPanelType.SevenDay, role.Get<SevenDays>().sevenDayRecordData.SevenDayRedPoint());
    }
}
