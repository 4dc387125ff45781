/*
 * Offers two nations or a choice left to fate, and waits for the server to change the role's
 * nation. OnRole subscribes to the shares and to the nation before it queries the shares. The
 * buttons just send a request. OnNationChanged reacts to the result by showing the nation's
 * picture and starting the timer that closes the window.
 */
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Nations;

/// <summary>The choice of a nation. It closes after the server has assigned one to the role.</summary>
public sealed class CampChoosePanel : PanelLogic
{
    private const string CloseTimer = "CampChoosePanelClose";
    /// <summary>
    /// The number sent for FateBtn. It is not a nation with controls here, so it goes out without a
    /// confirmation.
    /// </summary>
    private const int AnyNation = 3;
    private const double CloseDelaySeconds = 5;

    protected override void OnInit()
    {
        BindButton("Camp1/ChooseBtn", static () => OnChooseCamp(1));
        BindButton("Camp2/ChooseBtn", static () => OnChooseCamp(2));
        BindButton("FateBtn", static () => OnChooseCamp(AnyNation));
        BindButton("CloseBtn", HideSelf);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        // An earlier choice may have hidden the body and shown a picture, so opening sets both
        // back.
        Need("Body").Active = true;
        Need("Art1").Active = Need("Art2").Active = false;
    }

    protected override void OnRole(CRoleObject role)
    {
        // Another window has covered this one after the choice, and the player returns here.
        if (role.Get<Citizenship>().HasChosen)
        {
            HideSelf();
            return;
        }
        role.Get<Citizenship>().CampChoices.Add(this, RefreshCampInfo);
        role.Changes(ObjPropDefine.PropNation).Add(this, _ => OnNationChanged(role));
        Citizenship.OnLogicQueryCampChoose();
    }

    /// <summary>
    /// Otherwise the timer from OnNationChanged could still fire after the window was closed by
    /// hand, and hide it if it had been opened again.
    /// </summary>
    protected override void OnClose(bool forceClose) => TimerManager.Destroy(CloseTimer);

    public void RefreshCampInfo(Dictionary<int, MessageDefine.CampChoose> camps)
    {
        // Both nations are needed for the comparison, so an incomplete answer changes nothing.
        if (!camps.ContainsKey(1) || !camps.ContainsKey(2))
            return;
        // Before anyone has chosen, the ratios are all 0. Each nation then shows 50 in place of 0.
        bool isEmpty = camps.Values.All(static camp => camp.ratio == 0);
        foreach (var (nation, camp) in camps.Where(static camp => camp.Key is 1 or 2))
        {
            Need<Text>($"Camp{nation}/Share").Content = UtilTools.FormatWith(
                TextManager.GetUIString("CampChoosePanel_Share"), isEmpty ? 50 : camp.ratio);
            Need($"Camp{nation}/Closed").Active = !camp.bChoose;
            Need<Button>($"Camp{nation}/ChooseBtn").Usable = camp.bChoose;
        }
    }

    private static void OnChooseCamp(int camp)
    {
        // A named nation is confirmed first, with its name in the question.
        if (camp is 1 or 2)
            SystemPrompt.ShowMsgBox(
                strContent: UtilTools.FormatWith(TextManager.GetUIString("CampChoosePanel_SelectNation"), Citizenship.NameOf(camp)),
                style: PromptType.Style.CANCEL_OK, funOk: _ => Send(camp));
        else
            Send(camp);
    }

    private static void Send(int camp) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SELECT_CAMP, camp);

    private void OnNationChanged(CRoleObject role)
    {
        Need("Art1").Active = role.Nation == 1;
        Need("Art2").Active = role.Nation == 2;
        // Nation 0 means that none is assigned yet: both pictures stay hidden and the window
        // remains open.
        if (role.Nation == 0)
            return;
        role.Get<Citizenship>().OnChosen();
        Need("Body").Active = false;
        TimerManager.AddDelayTimer(CloseTimer, CloseDelaySeconds, _ => HideSelf());
    }
}
