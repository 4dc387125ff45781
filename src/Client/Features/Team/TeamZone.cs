using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team;

/// <summary>What a team sees in a zone of its own: the time that is left, the way out, and who does how much damage.</summary>
public sealed class TeamZone : MainBlock
{
    private const string TimeZoneCountDown = nameof(TimeZoneCountDown);
    private const string Rows = PoolManagerUtils.PoolKey.Prefab_TeamDps;

    private readonly List<Node> teamDpsList = [];

    protected internal override void OnInit() => PoolManagerUtils.CreatePrefabPool(Rows, Need("teamDpsPrefab"));

    protected internal override void OnReady(CRoleObject role) => TeamDpsPanelOpen(false);

    protected internal override void OnLeave()
    {
        TimerManager.Destroy(TimeZoneCountDown);
        TeamDpsPanelOpen(false);
    }

    /// <summary>Changes the window for the zone; the next scene brings it back.</summary>
    public void EnterTeamZone()
    {
        if (Role is not { } role || Node.GetComponent<PlayerMainPanel>() is not { } window)
            return;
        if (role.teamID != 0 && role.Get<Teams>().teamMemberRecordData.GetAllData().Count > 1)
        {
            window.leftTabFunc[(int)PlayerMainPanel.EnumLeftFunc.Team]();
            Need<Button>("GroupTab").Usable = false;
            Need("TaskTab").Active = false;
        }
        else
        {
            Need("LeftCenterPanelTweenNode").Active = false;
        }

        Need("FightTime").Active = Need("QuitActivity").Active = Need("SecretDataBtn").Active = true;
        BindButton(Need<Button>("QuitActivity"), AskToLeave);
        BindButton(Need<Button>("SecretDataBtn"), () => TeamDpsPanelOpen(!Need("TeamSecretDPS").Active));
        window.ShowFuncActivityPreBtn(false);
        window.SetQinggongBtnState(PlayerMainPanel.QinggongBtnState.NoCanUse);
        role.Get<Following>().SetFollowState(true);
    }

    /// <summary>How long a team's zone stays open.</summary>
    public void CheckTeamZoneTime(int sec) => TimerManager.AddTimerCount(TimeZoneCountDown, sec, (left, _) =>
        Need<Text>("FightTime/CountDown").Content = UtilTools.ConvertSecsToMinute(left));

    /// <summary>How much damage each member has done.</summary>
    public void RefreshTeamDps(ValueList args, int index)
    {
        RecycleTeamPrefab();
        var read = new MessageValues(args);
        while (index-- > 0)
            read.Int();
        foreach (var (name, career, damage) in read.List(() => (read.WideText(), read.Int(), read.Long())))
        {
            if (PoolManagerUtils.PopPrefab(Rows).OrNull() is not { } row)
                continue;
            row.AttachTo(Need("teamDpsContainer"));
            row.Active = true;
            row.Find("name")!.GetComponent<Text>()!.Content = Text.Escape(name);
            row.Find("carrer")!.GetComponent<Text>()!.Content = TextManager.GetUIString($"CreateRole_Career_0{career}") ?? "";
            row.Find("dps")!.GetComponent<Text>()!.Content = $"{damage:N0}";
            teamDpsList.Add(row);
        }
    }

    public void TeamDpsPanelOpen(bool open)
    {
        Need("TeamSecretDPS").Active = open;
        if (!open)
            RecycleTeamPrefab();
    }

    private static void AskToLeave() => SystemPrompt.ShowMsgBox(
        strContent: TextManager.GetUIString(Role is { teamID: not 0 } ? "TeamZonePanel_ExitTeam" : "SecretPanel_Out"), style: PromptType.Style.CANCEL_OK, funOk: static _ =>
        {
            if (Role is { teamID: not 0 })
                Following.Send(TeamPanel.SubMessageId.LeaveTeam);
            else
                GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_OUT);
        });

    private void RecycleTeamPrefab()
    {
        foreach (var row in teamDpsList)
            PoolManagerUtils.PushPrefab(Rows, row);
        teamDpsList.Clear();
    }
}
