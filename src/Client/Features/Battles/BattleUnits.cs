using System.Numerics;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Tools.Maths;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// Where the people of a battle are, as far as the role knows: its team, what a look around has shown, and the best. All
/// of it shows on the maps.
/// </summary>
public sealed class BattleUnits : RoleFeature
{
    private const string TeamPoint = "teampoint";
    private const string EnemyPoint = "unit_red";
    private const string RankPoint = "rankUnit";

    /// <summary>So long one sees the enemies that a look around has shown.</summary>
    private const double SecondsOfScan = 20;

    /// <summary>Stands for somebody who is nowhere.</summary>
    private const float Nowhere = 1000;

    private readonly List<Vector3> _enemies = [];

    /// <summary>The seconds until one can look around again.</summary>
    public Listeners<int> ScanRests { get; } = new();

    public override void OnEnter()
    {
        Hear(CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE_LOGIC, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_LOCATION_TEAM,
            read => SetTeamUnits(read.List(() => Unpack(read.Int()))));
        Hear(CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE_LOGIC,
            S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_LOCATION_OPPOSE, OnMsgSyncEnemyUnits);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE_LOGIC, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_SCAN_CD,
            read => ScanRests.Raise(read.Int() / 1000));
        Follow(ObjPropDefine.PropTeamID, () =>
        {
            if (Role.teamID < 1)
                Role.Get<MapMarks>().Clear(TeamPoint);
        });
    }

    /// <summary>Asks where the enemies are.</summary>
    public static void OnLogicScan() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE_LOGIC, C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_MAP_SCAN);

    /// <summary>A place as messages of battles write it: x and z in tenths of a metre.</summary>
    public static Vector3 Unpack(int place)
    {
        MathUtils.SplitShort((uint)place, out short x, out short z);
        return new(x / 10f, 0, z / 10f);
    }

    public void SetTeamUnits(List<Vector3> posList) => Show(TeamPoint, posList, TeamPoint);

    public void OnEnemyUnitsCallBack(List<Vector3> posList) => Show(EnemyPoint, posList, EnemyPoint, SecondsOfScan);

    /// <summary>The best of each side. The first has a sign of his own.</summary>
    public void SetRankUnits(List<Vector3> posList) => Role.Get<MapMarks>().Show(RankPoint, posList.Index()
        .Where(static one => one.Item is not { X: Nowhere, Z: Nowhere })
        .Select(static one => new MapMark(one.Item, GameConfigManager.GetStrVal(one.Index == 0 ? "AsuraRankCamp1" : "AsuraRankCamp2"))));

    private void Show(string group, List<Vector3> places, string sprite, double seconds = 0) =>
        Role.Get<MapMarks>().Show(group, places.Select(place => new MapMark(place, sprite)), seconds);

    /// <summary>They come in parts; the last one shows them.</summary>
    private void OnMsgSyncEnemyUnits(MessageValues read)
    {
        var (parts, part) = (read.Int(), read.Int());
        if (part == 1)
            _enemies.Clear();
        _enemies.AddRange(read.List(() => Unpack(read.Int())));
        if (part == parts)
            OnEnemyUnitsCallBack(_enemies);
    }
}
