using System.Numerics;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Tools.Maths;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>Marks fighters on the maps: the role's team, the enemies that a scan has found, and the best of each side.</summary>
public sealed class BattleUnits : RoleFeature
{
    private const string TeamPoint = "teampoint";
    private const string EnemyPoint = "unit_red";
    private const string RankPoint = "rankUnit";

    /// <summary>How long the maps show the enemies that a scan has found.</summary>
    private const double ScanSeconds = 20;

    /// <summary>The coordinate of a fighter who isn't there.</summary>
    private const float Nowhere = 1000;

    private readonly List<Vector3> _enemies = [];

    /// <summary>Raised with the seconds until the next scan is possible.</summary>
    public Listeners<int> ScanCooldown { get; } = new();

    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE_LOGIC, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_LOCATION_TEAM,
            message => SetTeamUnits(message.List(() => Unpack(message.Int()))));
        Handle(CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE_LOGIC,
            S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_LOCATION_OPPOSE, OnMsgSyncEnemyUnits);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE_LOGIC, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_SCAN_CD,
            message => ScanCooldown.Raise(message.Int() / 1000));
        Observe(ObjPropDefine.PropTeamID, () =>
        {
            if (Role.teamID < 1)
                Role.Get<MapMarks>().Clear(TeamPoint);
        });
    }

    /// <summary>Scans for enemies.</summary>
    public static void OnLogicScan() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE_LOGIC, C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_MAP_SCAN);

    /// <summary>A position in the format of the battles' messages: x and z in tenths of a metre.</summary>
    public static Vector3 Unpack(int packed)
    {
        MathUtils.SplitShort((uint)packed, out short x, out short z);
        return new(x / 10f, 0, z / 10f);
    }

    public void SetTeamUnits(List<Vector3> posList) => Show(TeamPoint, posList, TeamPoint);

    public void OnEnemyUnitsCallBack(List<Vector3> posList) => Show(EnemyPoint, posList, EnemyPoint, ScanSeconds);

    /// <summary>The best fighter of each side. Both have marks of their own.</summary>
    public void SetRankUnits(List<Vector3> posList) => Role.Get<MapMarks>().Show(RankPoint, posList.Index()
        .Where(static fighter => fighter.Item is not { X: Nowhere, Z: Nowhere })
        .Select(static fighter =>
            new MapMark(fighter.Item, GameConfigManager.GetStrVal(fighter.Index == 0 ? "AsuraRankCamp1" : "AsuraRankCamp2"))));

    private void Show(string group, List<Vector3> positions, string sprite, double seconds = 0) =>
        Role.Get<MapMarks>().Show(group, positions.Select(position => new MapMark(position, sprite)), seconds);

    /// <summary>A long list arrives in parts. The maps show it after the last one.</summary>
    private void OnMsgSyncEnemyUnits(MessageValues message)
    {
        var (parts, part) = (message.Int(), message.Int());
        if (part == 1)
            _enemies.Clear();
        _enemies.AddRange(message.List(() => Unpack(message.Int())));
        if (part == parts)
            OnEnemyUnitsCallBack(_enemies);
    }
}
