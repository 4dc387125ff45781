using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Social;

/// <summary>Players who call for help.</summary>
public sealed class HelpCalls : RoleFeature
{
    private const string HelperTip = "HelperTip";
    private const string HelperTimer = "DelHelperTip";
    private const double HelperSeconds = 60;
    private const int LevelForHelp = 30;

    /// <summary>The player wants to hear of them.</summary>
    public bool ShowHelpTip = true;

    public override void OnEnter()
    {
        Hear(CallbackDefine.SERVER_CUSTOMMSG_CALLHELP, CallHelp);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ACTIVITY_CALL, OnMessageActivityCall);
    }

    /// <summary>Notes who calls for help.</summary>
    public void AddHelper(HelperData caller) => Unbuilt.Here();

    /// <summary>Another player calls for help.</summary>
    private void CallHelp(MessageValues read)
    {
        if (Role.mLevel < LevelForHelp || !ShowHelpTip)
            return;
        var caller = new HelperData
        {
            name = read.Text(),
            sex = read.Int(),
            job = read.Int(),
            level = read.Int(),
            sceneId = read.Int(),
            type = read.Int(),
            uid = read.Long(),
            time = (float)World.Current.Clock.RealTime,
        };
        if (caller.name == Role.Name)
            return;
        AddHelper(caller);
        if (caller.type is < 1 or > 7 || UIManager.GetPanelScript<PlayerMainPanel>() is null)
            return;
        PlayerMainPanel.Get<NpcButtons>()?.SetFastBtnState(HelperTip, true);
        TimerManager.AddDelayTimer(HelperTimer, HelperSeconds, _ => PlayerMainPanel.Get<NpcButtons>()?.SetFastBtnState(HelperTip, false));
    }

    private void OnMessageActivityCall(MessageValues read) => Unbuilt.Here();
}
