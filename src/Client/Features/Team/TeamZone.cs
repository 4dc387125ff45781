using Orrin.Client.Features.Dungeons;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team;

/// <summary>The main window in a team zone, with the exit and each member's damage.</summary>
public sealed class TeamZone() : ModeBlock(MainMode.TeamZone)
{
    private const string RowPool = PoolManagerUtils.PoolKey.Prefab_TeamDps;

    private readonly List<Node> _teamDpsList = [];

    /// <summary>The role follows the leader only in this zone: it didn't before, and stops when it leaves.</summary>
    private bool _followsOnlyHere;

    protected internal override void OnInit() => PoolManagerUtils.CreatePrefabPool(RowPool, Need("teamDpsPrefab"));

    protected internal override void Enter(CRoleObject role, MainMode mode)
    {
        if (role.teamID != 0 && role.Get<Teams>().teamMemberRecordData.GetAllData().Count > 1)
        {
            Node.GetComponent<PlayerMainPanel>()!.leftTabFunc[(int)PlayerMainPanel.EnumLeftFunc.Team]();
            Need<Button>("GroupTab").Usable = false;
            Hide(Need("TaskTab"));
        }
        else
        {
            // Without team mates, the quests stay visible.
            Hide(Need("GroupTab"));
        }

        Hide(Need("HideRightTop"), Need("HideTop"));
        HideNotices();
        Show(Need("SecretDataBtn"), Need("SecretPanel"));
        BindButton(Need<Button>("SecretDataBtn"), () => TeamDpsPanelOpen(!Need("TeamSecretDPS").Active));
        Node.GetComponent<WayOut>()!.Begin(this, leave: AskToLeave);
        var (scenes, dungeon) = (role.Get<SecretScenes>(), Node.GetComponent<DungeonBlock>()!);
        dungeon.ShowWaves(scenes);
        scenes.ProgressChanged.Add(this, dungeon.ShowWaves);
        SecretScenes.OnLogicRequestMonsterCount();
        _followsOnlyHere = !CRoleObject.followState;
        role.Get<Following>().SetFollowState(true);

        // If the player stops following and starts again, that choice stays valid outside the zone.
        role.Get<Following>().Changed.Add(this, follows => _followsOnlyHere &= follows);
    }

    /// <summary>A role that has followed only in this zone stops here. Otherwise it would accept the next zone automatically.</summary>
    protected override void Exit()
    {
        TeamDpsPanelOpen(false);
        if (_followsOnlyHere && Role is { } role)
            role.Get<Following>().SetFollowState(false);
    }

    /// <summary>How long the zone stays open.</summary>
    public void ShowTime(int seconds) => Node.GetComponent<WayOut>()!.Begin(this, seconds);

    /// <summary>How much damage each member has done.</summary>
    public void RefreshTeamDps(ValueList args, int index)
    {
        RecycleTeamPrefab();
        var message = new MessageValues(args);
        while (index-- > 0)
            message.Int();
        foreach (var (name, career, damage) in message.List(() => (message.WideText(), message.Int(), message.Long())))
        {
            if (PoolManagerUtils.PopPrefab(RowPool).OrNull() is not { } row)
                continue;
            row.AttachTo(Need("teamDpsContainer"));
            row.Active = true;
            row.Find("name")!.GetComponent<Text>()!.Content = Text.Escape(name);
            row.Find("carrer")!.GetComponent<Text>()!.Content = TextManager.GetUIString($"CreateRole_Career_0{career}") ?? "";
            row.Find("dps")!.GetComponent<Text>()!.Content = $"{damage:N0}";
            _teamDpsList.Add(row);
        }
    }

    public void TeamDpsPanelOpen(bool open)
    {
        Need("TeamSecretDPS").Active = open;
        if (!open)
            RecycleTeamPrefab();
    }

    private static void AskToLeave() => WayOut.Ask(Role is { teamID: not 0 } ? "TeamZonePanel_ExitTeam" : "SecretPanel_Out", static () =>
    {
        if (Role is { teamID: not 0 })
            Following.Send(TeamPanel.SubMessageId.LeaveTeam);
        else
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_OUT);
    }, static () => WayOut.IsOpen);

    private void RecycleTeamPrefab()
    {
        foreach (var row in _teamDpsList)
            PoolManagerUtils.PushPrefab(RowPool, row);
        _teamDpsList.Clear();
    }
}
