using System.Numerics;
using Orrin.Client.Features.Battles;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Messages;
using Orrin.Client.Scene;
using Orrin.Engine.Windows.Styles;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.GuildWar;

public enum GCFObjTypes
{
    GVG_OBJ_TYPE_PLAYER = 1,
    GVG_OBJ_TYPE_TURRET = 2,
    GVG_OBJ_TYPE_BASELAND = 3,
    GVG_OBJ_TYPE_REVIVE = 4,
    GVG_OBJ_TYPE_BOSS = 5,
    GVG_OBJ_TYPE_BUFF = 6,
    GVG_OBJ_TYPE_BATMAN = 7,
}

/// <summary>An object on the map of the great fight.</summary>
/// <param name="dead">1 if it is destroyed, dead or taken.</param>
/// <param name="back">The real time in seconds at which a taken object returns.</param>
public sealed record GCFMapObject(string objectID, GCFObjTypes type, int camp, int dead, float x, float z, double back = 0);

/// <summary>The great fight of guilds while it runs: the objects on its map, the scores, and the auras that the role can choose.</summary>
public sealed class GuildFight : BattleFeature
{
    private const int UnitsPerMetre = 10;
    private const string BuildingPrefix = "BUILDING-";

    /// <summary>All objects that the server has sent, by id. Destroyed ones stay in the list.</summary>
    public OrderedDictionary<string, GCFMapObject> mapObjects { get; } = [];

    /// <summary>The ids of the auras that the role can choose now.</summary>
    public Listeners<List<string>> gloryAuraChooseCallBack { get; } = new();
    public Listeners<(int Kills, int Deaths)> GCFPlayerInfoCallBack { get; } = new();

    /// <summary>The kills of the role's own side and of the other one.</summary>
    public Listeners<(int Own, int Other)> GCFCampInfoCallBack { get; } = new();

    /// <summary>The seconds until the role revives.</summary>
    public Listeners<int> ReviveTime { get; } = new();

    /// <summary>A fighter or a building was defeated.</summary>
    public Listeners<CrossKillPrompt> Beaten { get; } = new();

    /// <summary>The points that the player has just won.</summary>
    public Listeners<int> Scored { get; } = new();

    /// <summary>The player's award in the format of the tables. It arrives just before the end.</summary>
    public string Award { get; private set; } = "";

    public (int Kills, int Deaths) PlayerScore { get; private set; }
    public (int Own, int Other) SideScores { get; private set; }

    public static bool BInCrossGuildScene() => GameSceneManager.sceneID == GameConfigManager.GetIntVal("CrossGuildSceneID");

    public override bool IsInside => BInCrossGuildScene();

    public override bool KeepsAllFunctions => true;

    protected override SceneMode Scene => SceneMode.Normal;

    protected override ActivityKind Activity => ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE;

    /// <summary>The enemy's towers and hall that still stand.</summary>
    protected override IEnumerable<Vector3> Goals => mapObjects.Values
        .Where(mapObject => mapObject.type is GCFObjTypes.GVG_OBJ_TYPE_TURRET or GCFObjTypes.GVG_OBJ_TYPE_BASELAND
            && mapObject.dead != 1 && mapObject.camp != Role.Camp)
        .Select(PositionOf);

    public static void OnLogicChooseGloryAura(string id) => Send(C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_AURA, id);

    public static void OnLogicQueryCrossFightAllInfo() => Send(C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_REQ_GAME_DATA);

    /// <param name="key">The text key of the order.</param>
    public static void OnLogicSendBattleOrder(string key) => Send(C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_BATTLE_ORDER, key);

    /// <summary>Marks a building on the map for all players of the role's side.</summary>
    public static void OnLogicQueryMapObjectPrompt(string objectID) => Send(C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_MAP_CLICK, objectID);

    public static void OnLogicLeaveRoom() => Send(C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_LEAVE_ROOM);

    /// <summary>The server itself brings the members of the groups to the battle.</summary>
    public override void Join() => OnLogicQueryCrossFightAllInfo();

    public override void Leave() => OnLogicLeaveRoom();

    public override void OnEnter()
    {
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_AURA, message => gloryAuraChooseCallBack.Raise([.. message.Rest(message.Text)]));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_BUILDING, message => UpdateObjects(message.Rest(() => ReadBuilding(message.Int()))));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_PLAYER,
            message => UpdateObjects(message.Rest(() => ReadPlayer(message.Text(), message.Int(), message.Int()))));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_BUFF,
            message => UpdateObjects(message.Rest(() => ReadBuff(message.Skip().Int(), message.Int()))));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_CLICK, message => MarkObject(message.Text()));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_BE_ATTACTED,
            message => MarkObject($"{BuildingPrefix}{message.Int()}", isUnderAttack: true));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_ORDER, static message =>
        {
            if (message.Text() is var key && TextManager.HasUIString(key))
                SystemText.ShowBattleSystemText(
                    (int)TIPSTYPE.TIPSTYPE_GREAT_EVENT_BROAD_MESSAGE, TextManager.GetUIString(key)!, bAddChat: true);
        });
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_KILL,
            message => Beaten.Raise(new((GVGKillPrompts)message.Int(), ReadFighter(message), ReadFighter(message))));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_ADDSCORE, message => Scored.Raise(message.Int()));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_DATA_PLAYER,
            message => GCFPlayerInfoCallBack.Raise(PlayerScore = (message.Int(), message.Int())));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_DATA_CAMP, message =>
        {
            var (camp, kills, otherKills) = (message.Int(), message.Int(), message.Skip().Int());
            GCFCampInfoCallBack.Raise(SideScores = camp == Role.Camp ? (kills, otherKills) : (otherKills, kills));
        });
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_DATA_COUNTDOWN,
            message => SetState(message.Int() == 1 ? BattleState.BATTLE_STATE_START : BattleState.BATTLE_STATE_PREPARE, message.Int()));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_PERSONAL_AWD, message => Award = message.Text());
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_STAT_SHUTDOWN, message =>
        {
            if (!IsInside)
                return;
            SetState(BattleState.BATTLE_STATE_END, 0);

            // Kills only decide if the server names no winner.
            int outcome = !message.HasMore ? SideScores.Own.CompareTo(SideScores.Other)
                : message.Int() is var winner && winner == 0 ? 0
                : winner == Role.Camp ? 1
                : -1;
            UIManager.CreatePanel<GuildFightOverPanel>(window => window.Show(SideScores.Own, SideScores.Other, outcome, Award));
        });
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_PLAYER_REVIVE_TIME, message => ReviveTime.Raise(message.Int()));

        void On(S2C_GVGLogic_SubMsg message, Action<MessageValues> read) =>
            Handle(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_GVG_LOGIC, message, read);
    }

    /// <summary>This battle has no gates.</summary>
    protected override void SetDoors(BattleState state) { }

    private static void Send(C2S_GVGLogic_SubMsg message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_GVG_LOGIC, [message, .. values]);

    /// <summary>The four bytes are the type, the id, whether it is destroyed, and the side.</summary>
    internal static GCFMapObject? ReadBuilding(int packed)
    {
        var (type, id, dead, camp) =
            ((GCFObjTypes)(sbyte)(packed >> 24), (int)(sbyte)(packed >> 16), (int)(sbyte)(packed >> 8), (int)(sbyte)packed);
        if (TemplateManager.GetTemplateData<GVGBuildingData>()?.Find(id) is { } row)
            return new($"{BuildingPrefix}{id}", type, camp, dead, row.PosX, row.PosZ);
        LogSystem.LogError($"There is no row for the building {id} of the great fight");
        return null;
    }

    internal static GCFMapObject ReadPlayer(string key, int state, int position) =>
        new(key, GCFObjTypes.GVG_OBJ_TYPE_PLAYER, (short)state, (short)(state >> 16),
            (short)(position >> 16) / (float)UnitsPerMetre, (short)position / (float)UnitsPerMetre);

    private static GCFMapObject? ReadBuff(int packed, int seconds)
    {
        int id = packed >> 16;
        if (TemplateManager.GetTemplateData<GVGBuffData>()?.Find(id) is { } row && UtilTools.TryParseVector3(row.Pos, out var position))
            return new($"BUFF-{id}", GCFObjTypes.GVG_OBJ_TYPE_BUFF, 0, (short)packed, position.X, position.Z, Now + seconds);
        LogSystem.LogError($"There is no row for the blessing {id} of the great fight, which is back in {seconds} s");
        return null;
    }

    private void UpdateObjects(IEnumerable<GCFMapObject?> objects)
    {
        foreach (var mapObject in objects.ToArray())
            if (mapObject != null)
                mapObjects[mapObject.objectID] = mapObject;

        // Fighters come first, so that they don't hide a tower.
        Role.Get<MapMarks>().Show("guilds", mapObjects.Values
            .Where(mapObject => (mapObject.dead != 1 || mapObject.back > Now) && mapObject.objectID != Role.mstrIdent)
            .OrderBy(static mapObject => mapObject.type != GCFObjTypes.GVG_OBJ_TYPE_PLAYER).Select(MarkOf));
    }

    private static MapMark MarkOf(GCFMapObject mapObject) => new(PositionOf(mapObject), SpriteOf(mapObject.type),
        Color: ColorOf(mapObject), ReturnTime: mapObject.dead == 1 ? mapObject.back : 0,
        Clicked: mapObject.type is >= GCFObjTypes.GVG_OBJ_TYPE_TURRET and <= GCFObjTypes.GVG_OBJ_TYPE_BOSS
            ? () => OnLogicQueryMapObjectPrompt(mapObject.objectID) : null);

    private static Color? ColorOf(GCFMapObject mapObject) =>
        mapObject.type == GCFObjTypes.GVG_OBJ_TYPE_BUFF ? mapObject.dead == 1 ? Palette.GoldDark : Palette.Gold
        : mapObject.camp == 0 ? null
        : BattleBase.ColorOf(mapObject.camp);

    private static Vector3 PositionOf(GCFMapObject mapObject) => new(mapObject.x, 0, mapObject.z);

    /// <summary>Marks an object on the maps for a while, and tells the player to attack or to defend it.</summary>
    /// <param name="isUnderAttack">The mark comes from an attack, not from a player. Only the object's own side gets it.</param>
    private void MarkObject(string objectID, bool isUnderAttack = false)
    {
        if (!mapObjects.TryGetValue(objectID, out var mapObject) || mapObject.dead == 1 || (isUnderAttack && mapObject.camp != Role.Camp))
            return;
        string text = TextManager.GetUIString(mapObject.camp == Role.Camp ? "CampBattle_CommandTip2" : "CampBattle_CommandTip1")!;
        BattleBase.ShowCommandPos(Role, PositionOf(mapObject), text);
        SystemText.ShowBattleSystemText((int)TIPSTYPE.TIPSTYPE_IMPORTANT_EVENT_BROAD_MESSAGE, text, PositionOf(mapObject));
    }

    private static CrossKillPromptObject ReadFighter(MessageValues message) =>
        new((GCFObjTypes)message.Int(), message.Int(), message.WideText());

    private static double Now => World.Current.Clock.RealTime;

    private static string SpriteOf(GCFObjTypes type) => type switch
    {
        GCFObjTypes.GVG_OBJ_TYPE_TURRET => "pagoda",
        GCFObjTypes.GVG_OBJ_TYPE_BASELAND => "home",
        GCFObjTypes.GVG_OBJ_TYPE_BOSS => "map_beast",
        GCFObjTypes.GVG_OBJ_TYPE_BUFF => "star",
        _ => "",
    };
}
