using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team;

/// <summary>Shows a request to join or an invitation. Without an answer, it is refused.</summary>
public sealed class TeamRequestPanel : PanelLogic
{
    private const double TimeoutSeconds = 10;

    private int _type;
    private string _otherName = "";
    private double _deadline;
    private Interruptions.Request? _request;

    /// <param name="request">Ends with the answer.</param>
    public static void Show(int requestType, string name, Interruptions.Request request) =>
        UIManager.CreatePanel<TeamRequestPanel>(window => window.Ask(requestType, name, request));

    [OpenWith]
    public void Ask(int requestType, string name, Interruptions.Request? request = null)
    {
        (_type, _otherName, _request, _deadline) = (requestType, name, request, World.Clock.RealTime + TimeoutSeconds);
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

    internal override bool AllowsPlaying => true;

    protected override Button FindYesButton() => Need<Button>("confirmBtn");

    protected override Button FindEscapeButton() => Need<Button>("cancleBtn");

    /// <summary>A request that was interrupted, by a scene change or a death for example, can be shown again.</summary>
    protected override void OnClose(bool forceClose) => _request?.Suspend();

    protected override void OnFrame()
    {
        double secondsLeft = Math.Min(_deadline, _request?.Until ?? _deadline) - World.Clock.RealTime;
        Need<Slider>("resetTime").Value = (float)(secondsLeft / TimeoutSeconds);
        if (secondsLeft < 0)
            Finish(0);
    }

    /// <summary>Ignores clicks in the first moment, which the player can't have meant for this window.</summary>
    private void Reply(int answer)
    {
        if (World.Clock.RealTime >= _deadline - TimeoutSeconds + ReactionSeconds)
            Finish(answer);
    }

    private void Finish(int answer)
    {
        _request?.End();
        Answer(_type, _otherName, answer);
        HideSelf();
    }
}
