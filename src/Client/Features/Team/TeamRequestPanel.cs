using Orrin.Client.Messages;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team;

/// <summary>Somebody asks to join, or invites. Who doesn't answer refuses.</summary>
public sealed class TeamRequestPanel : PanelLogic
{
    private const double Patience = 10;

    private int _type;
    private string _otherName = "";
    private double _end;

    public static void Show(int requestType, string name) =>
        UIManager.CreatePanel<TeamRequestPanel>(window => window.Ask(requestType, name));

    /// <summary>Asks the player; another question that still waits comes again after this one. Who asks twice only waits longer.</summary>
    [OpenWith]
    public void Ask(int requestType, string name)
    {
        if (_otherName.Length > 0 && (_type, _otherName) != (requestType, name))
            Teams.AskFor(_type, _otherName, isAgain: true);
        (_type, _otherName, _end) = (requestType, name, World.Clock.RealTime + Patience);
        bool isJoining = (TeamPanel.RequestType)_type == TeamPanel.RequestType.JoinTeam;
        BindText("des", UtilTools.FormatWith(TextManager.GetUIString(isJoining ? "TeamAddTeam" : "TeamInviteTeam"), Text.Escape(name)));
    }

    protected override void OnInit()
    {
        BindButton("confirmBtn", () => Reply(1));
        BindButton("cancleBtn", () => Reply(0));
    }

    protected override Button FindYesButton() => Need<Button>("confirmBtn");

    protected override Button FindEscapeButton() => Need<Button>("cancleBtn");

    /// <summary>Whom a door or a death has interrupted is asked again.</summary>
    protected override void OnClose(bool forceClose)
    {
        if (_otherName.Length > 0 && !forceClose)
            Teams.AskFor(_type, _otherName, isAgain: true);
        else if (_otherName.Length > 0)
            Answer(0);
    }

    protected override void OnFrame()
    {
        double left = _end - World.Clock.RealTime;
        Need<Slider>("resetTime").Value = (float)(left / Patience);
        if (left < 0 && _otherName.Length > 0)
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
        Answer(answer);
        HideSelf();
    }

    private void Answer(int answer)
    {
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, _type, WideStr.Make(_otherName), answer);
        _otherName = "";
    }
}
