using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team;

/// <summary>Somebody asks to join, or invites. Who doesn't answer refuses.</summary>
public sealed class TeamRequestPanel : PanelLogic
{
    private const double Patience = 10;

    private int _type;
    private string _otherName = "";
    private double _end;
    private Interruptions.Turn? _turn;

    /// <param name="turn">Ends with the answer.</param>
    public static void Show(int requestType, string name, Interruptions.Turn turn) =>
        UIManager.CreatePanel<TeamRequestPanel>(window => window.Ask(requestType, name, turn));

    [OpenWith]
    public void Ask(int requestType, string name, Interruptions.Turn? turn = null)
    {
        (_type, _otherName, _turn, _end) = (requestType, name, turn, World.Clock.RealTime + Patience);
        bool isJoining = (TeamPanel.RequestType)_type == TeamPanel.RequestType.JoinTeam;
        BindText("des", UtilTools.FormatWith(TextManager.GetUIString(isJoining ? "TeamAddTeam" : "TeamInviteTeam"), Text.Escape(name)));
    }

    internal static void Answer(int requestType, string name, int answer) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, requestType, WideStr.Make(name), answer);

    protected override void OnInit()
    {
        BindButton("confirmBtn", () => Reply(1));
        BindButton("cancleBtn", () => Reply(0));
    }

    protected override Button FindYesButton() => Need<Button>("confirmBtn");

    protected override Button FindEscapeButton() => Need<Button>("cancleBtn");

    /// <summary>Whom a door or a death has interrupted is asked again.</summary>
    protected override void OnClose(bool forceClose) => _turn?.GiveWay();

    protected override void OnFrame()
    {
        double left = Math.Min(_end, _turn?.Until ?? _end) - World.Clock.RealTime;
        Need<Slider>("resetTime").Value = (float)(left / Patience);
        if (left < 0)
            Finish(0);
    }

    /// <summary>The player answers.</summary>
    private void Reply(int answer)
    {
        if (World.Clock.RealTime >= _end - Patience + Glance)
            Finish(answer);
    }

    private void Finish(int answer)
    {
        _turn?.End();
        Answer(_type, _otherName, answer);
        HideSelf();
    }
}
