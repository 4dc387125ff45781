/*
 * Draws one node for each award of the month and passes presses on to SignIns, which decides
 * between signing, buying and a tip. OnRole subscribes, draws the state at hand and then requests
 * fresh numbers; each answer raises Changed, and Show redraws the whole page. The server's red dot
 * for sign-ins triggers the same request while the page is open.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Reddot;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>The sign-in awards of this month, one for each day. Missed days can be bought.</summary>
[Page(typeof(WonderfulActivityPanel), MessageDefine.DynamicActType.Sign, "Welfare_Sign", Order = 1)]
public sealed class SignInPage : Page
{
    private NodeCopies _days = null!;

    protected override void OnInit()
    {
        _days = new(Need("SignUpItem"));
        BindButton(Need<Button>("cumulateBtn"), SignIns.TakePartner, coolTime: 1);
    }

    protected override void OnRole(CRoleObject role)
    {
        var signs = role.Get<SignIns>();
        signs.Changed.Add(this, Show);
        role.Get<ServerRedPointManager>().RedPointChangeCallBack.Add(this, OnServerDot);
        Show(signs);
        signs.Request();
    }

    protected override void OnClose()
    {
        // Cells were shown below each day and below the partner's container, so both places have
        // to be recycled.
        foreach (var day in _days.All)
            AwardCells.Recycle(day.Find("Place")!);
        AwardCells.Recycle(Need("starAwardContainer"));
    }

    /// <summary>After midnight, the new day can be signed.</summary>
    private void OnServerDot(ServerRedPoint dot)
    {
        // The request alone is enough, as its answers raise Changed and so redraw the page.
        if (IsOpened && dot is { Type: ServerRedPointType.NEW_NOTIFY_MONTHSIGN, IsRed: true })
            ObjectManager.mRole!.Get<SignIns>().Request();
    }

    private void Show(SignIns signs)
    {
        BindTextFormat(Need<Text>("SignTime"), "SignPanel_Time", signs.Days);
        BindTextFormat(Need<Text>("SupplementTime"), "SignPanel_SupplementTime", $"{signs.Bought}/{signs.MaxBought}");
        // The same setting fills the text and unlocks the partner's button, so both agree on the
        // number of days.
        int needed = GameConfigManager.GetIntVal("SignGetPetDays");
        BindTextFormat(Need<Text>("Name"), "SignPanel_Company", needed);
        Need<Button>("cumulateBtn").Usable = signs.Days >= needed;
        // The month's configured entry is joined with ":1" to form an award string that
        // ConvertToList can read.
        AwardCells.Show(Need("starAwardContainer"),
            AwardManager.ConvertToList($"{GameConfigManager.GetSignGetPet(UtilTools.GetLocalDataTime().Month)}:1"));
        _days.Show(signs.Month, (node, day) =>
        {
            var state = signs.StateOf(day);
            // A day shows only its first award, though the panel after signing lists all of them.
            AwardCells.Show(node.Find("Place")!, [.. AwardManager.ConvertToList(day.itemList).Take(1)]);
            node.Find("Day")!.GetComponent<Text>()!.Content = $"{signs.NumberOf(day)}";
            node.Find("GetBg")!.Active = state == SignState.Signed;
            node.Find("CurSelect")!.Active = state == SignState.Today;
            node.Find("Supplement")!.Active = state == SignState.Missed;
            node.Find("VIP")!.Active = day.VipMultiLevel != 0;
            BindTextFormat(node.Find("VIP/vipText")!.GetComponent<Text>(), "SignPanel_Double", day.VipMultiLevel);
            var button = node.Find("Press")!.GetComponent<Button>()!;
            // Signed and later days have no button. A missed day keeps its button while today is
            // unsigned, and Sign then answers with a tip.
            button.Node.Active = state is SignState.Today or SignState.Missed;
            BindButton(button, () => signs.Sign(day), coolTime: 1);
        });

        // After many sign-ins, the next day is below the visible part of the list.
        if (signs.Month.Count > 0)
            Need<ScrollView>("Scroll View").Reveal(_days.All[Math.Min(signs.Days, signs.Month.Count - 1)]);
    }
}
