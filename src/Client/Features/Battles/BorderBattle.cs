/*
 * Keeps the client's picture of the border battle from the server's messages and sends the
 * player's requests. OnEnter ties each message to a handler. Tower health and falls go through
 * SetFlag and then to the maps; the start message sets the phase, and the result message fills
 * battleRankDic before the result is shown. NextTower reads the stored towers for the window and
 * for Goals. Nations are numbered 1 and 2, so 3 minus one nation gives the other.
 */
using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Messages;
using Orrin.Client.Quests.Links;
using Orrin.Client.Scene;
using static Orrin.Client.Messages.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>The battle of the two nations at the border. Each has three towers, and loses when all of them have fallen.</summary>
public sealed class BorderBattle : BattleFeature
{
    /// <summary>The link in the list of activities.</summary>
    public static readonly LinkTarget Links = new("Activity28", static _ => OnLogicEnterBorder());

    private const int BorderBattleType = 3;

    public override (string Group, string Points) Titles => ("CampBattle_BorderNation", "CampBattle_PointName");

    /// <summary>Whether the role drives a ram (1), carries a keg (2), or neither.</summary>
    public int TransState => Role.IntOf(ObjPropDefine.PropFrontierTransState, 0);

    /// <summary>The role's remaining resources for rams and kegs.</summary>
    public int Resources => 100 - Role.IntOf(ObjPropDefine.UseVehicleSource, 0);

    public override byte KingsBuildings => 3;

    protected override SceneMode Scene => SceneMode.Border;

    protected override ActivityKind Activity => ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND;

    protected override bool ComesOnce => true;

    protected override int Doors => 3;

    /// <summary>
    /// NextTower falls back to a fallen tower when none stands, so the health check is what leaves
    /// this empty once the other nation has lost all its towers. It's also empty before any of them
    /// is known.
    /// </summary>
    protected override IEnumerable<Vector3> Goals =>
        NextTower(3 - Role.Nation) is { curHp: > 0 } tower
            ? [PositionOf(TemplateManager.GetTemplateData<BattleBuildingData>()!.Find(tower.buildingId)!)]
            : [];

    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_BORDER, ENetServerFrontierMsg.S2C_FRONTIER_CENTER_TOWER_HP, OnMsgSyncBorderInfo);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_BORDER, ENetServerFrontierMsg.S2C_FRONTIER_TOWER_ACTIVITY_STATE, OnMsgBorderBattleStart);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_BORDER, ENetServerFrontierMsg.S2C_FRONTIER_TOWER_DEAD, OnMsgBorderBossKillTip);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_BORDER, ENetServerFrontierMsg.S2C_FRONTIER_TOWER_RESULT, OnMsgBorderSelfResult);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_BORDER, ENetServerFrontierMsg.S2C_FRONTIER_TOWER_WIN_NATIOn, OnMsgBorderResultTip);
    }

    public override void Join() => OnLogicEnterBorder();

    public override void Leave() => Send(ENetClientFrontierMsg.C2S_FRONTIER_LEAVE_SCENE);

    public static void OnLogicEnterBorder() => Send(ENetClientFrontierMsg.C2S_FRONTIER_REQUEST_ENTRY_SCENE);

    /// <summary>Takes a ram (1) or a keg (0).</summary>
    public static void OnLogicBorderOnVehicle(int kind) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_BORDER, ENetClientFrontierMsg.C2S_FRONTIER_GET_ON_VEHICLE, kind);

    public static void OnLogicBorderOffVehicle() => Send(ENetClientFrontierMsg.C2S_FRONTIER_GET_DOWN_VEHICLE);

    /// <summary>A nation's first tower that still stands, by type. If none stands, the first of all.</summary>
    public CampBattleMapInfo? NextTower(int nation) =>
        battleFlagInfo.Values.Where(tower => tower.Nation == nation)
            .OrderBy(static tower => tower.curHp == 0)
            .ThenBy(static tower => tower.type).FirstOrDefault();

    private static void Send(ENetClientFrontierMsg message) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_BORDER, message);

    private static BattleBuilding? TowerOf(int type, int nation) =>
        TemplateManager.GetTemplateData<BattleBuildingData>()?.GetBuildingTpl(type, nation, BorderBattleType);

    private void OnMsgBorderBattleStart(MessageValues message)
    {
        // The phase comes first in the message and the number for SetState second, so the two
        // reads can't change places. An unknown phase keeps the current state but still passes the
        // number on.
        var state = (BorderType)message.Int() switch
        {
            BorderType.FRO_ACTIVATE_BEFORE => BattleState.BATTLE_STATE_PREPARE,
            BorderType.FRO_ACTIVATE_BEGIN => BattleState.BATTLE_STATE_START,
            BorderType.FRO_ACTIVATE_END => BattleState.BATTLE_STATE_END,
            _ => battleState,
        };
        SetState(state, message.Int());
    }

    private void OnMsgSyncBorderInfo(MessageValues message)
    {
        foreach (var (nation, type, health, maxHealth) in message.List(() =>
            (message.Int(), message.Int(), message.Long(), message.Long())))
        {
            // Hp is a percentage rounded down and curHp the health itself: 5 of 1000 gives Hp 0
            // but curHp 5, so NextTower still counts the tower as standing. A maximum of 0 gives
            // Hp 0 instead of a division by zero. Health arrives as a long and is capped, since a
            // larger value wouldn't fit the int.
            if (TowerOf(type, nation) is { } tower)
                SetFlag(new()
                {
                    FlagIndex = nation == Role.Nation ? 2 : 1,
                    Hp = maxHealth <= 0 ? 0 : (int)(health * 100 / maxHealth),
                    curHp = (int)Math.Min(health, int.MaxValue),
                    totalHp = (int)Math.Min(maxHealth, int.MaxValue),
                    Nation = nation,
                    type = type,
                    buildingId = tower.ID,
                });
        }
        ShowOnMaps();
    }

    private void OnMsgBorderBossKillTip(MessageValues message)
    {
        var (type, nation) = (message.Int(), message.Int());
        if (TowerOf(type, nation) is not { } tower)
            return;
        // The key ends in 0 for the role's own nation and in 1 for the other: the loss of its own
        // type 2 tower reads BorderTower_2Nation_0.
        SystemText.ShowNoneSystemText(
            TextManager.GetUIString($"BorderTower_{type}Nation_{(nation == Role.Nation ? 0 : 1)}"), isSystem: true);
        // The player is told of the fall even if no health has come for this tower yet; there is
        // then no entry to change.
        if (!battleFlagInfo.TryGetValue(tower.ID, out var known))
            return;
        // Both have to drop: NextTower goes by curHp, while the bars and the map marks go by Hp.
        known.curHp = known.Hp = 0;
        SetFlag(known);
        ShowOnMaps();
    }

    private void OnMsgBorderSelfResult(MessageValues message)
    {
        if (!IsInside)
            return;
        int winner = message.Int();
        // Read in the order of the message: the first text becomes result and the second score.
        // ShowResult takes them the other way round.
        var (result, score) = (AwardManager.ConvertToList(message.Text()), AwardManager.ConvertToList(message.Text()));
        var (rank, points) = (message.Int(), message.Int());
        battleRankDic.Clear();
        foreach (var (index, (name, nation, point)) in message.List(() => (message.WideText(), message.Int(), message.Int())).Index())
            battleRankDic[index + 1] = new() { rank = index + 1, name = name, orgName = Camps.GetNationNameByIndex(nation), point = point };
        // Written after the list so that the role's own row wins: rank 2 replaces the second row,
        // while rank 9 after a list of four adds a fifth entry.
        battleRankDic[rank] = new() { rank = rank, name = Role.Name, orgName = Camps.GetNationNameByIndex(Role.Nation), point = points };
        // Winner 0 names neither nation and has a result of its own. For a role of nation 1,
        // winner 2 is a defeat.
        ShowResult(new(
            winner == Role.Nation ? CampBattleResult.BATTLE_RESULT_SWEEP_VICTORY
                : winner == 0 ? CampBattleResult.BATTLE_RESULT_PING
                : CampBattleResult.BATTLE_RESULT_SWEEP_FAILUER,
            score, result));
    }

    private static void OnMsgBorderResultTip(MessageValues message)
    {
        int winner = message.Int();
        SystemText.ShowNoneSystemText(
            winner == 0
                ? TextManager.GetUIString("BorderBattlePanel_ResultTip2")
                : UtilTools.FormatWith(TextManager.GetUIString("BorderBattlePanel_ResultTip"), Camps.GetCampName(winner)),
            isSystem: true);
    }

    /// <summary>
    /// The handlers above take buildingId from a row of the same table, so Find is expected to
    /// succeed here. The mark takes its health as a fraction: Hp 62 becomes 0.62.
    /// </summary>
    private void ShowOnMaps() => Role.Get<MapMarks>().Show("towers", battleFlagInfo.Values
        .Select(static tower => (Tower: tower, Row: TemplateManager.GetTemplateData<BattleBuildingData>()!.Find(tower.buildingId)!))
        .Select(static entry => new MapMark(
            PositionOf(entry.Row), entry.Row.SpriteName, TextManager.GetNameString(entry.Row.Name) ?? "",
            BattleBase.ColorOf(entry.Tower.Nation), entry.Tower.Hp / 100f)));
}
