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

/// <summary>Something on the map of the great fight.</summary>
/// <param name="dead">1 for what is destroyed, dead or taken.</param>
/// <param name="back">When what was taken is there again, in seconds of the real time.</param>
public sealed record GCFMapObject(string objectID, GCFObjTypes type, int camp, int dead, float x, float z, double back = 0);

/// <summary>
/// The great fight of guilds from within: towers, fighters and blessings on its map, how both sides stand, and the auras to choose from.
/// </summary>
public sealed class GuildFight : BattleFeature
{
    private const int Tenths = 10;
    private const string Building = "BUILDING-";

    /// <summary>All that the server has spoken of, by its key. What is destroyed stays.</summary>
    public OrderedDictionary<string, GCFMapObject> mapObjects { get; } = [];

    /// <summary>The auras that the role may choose from now.</summary>
    public Listeners<List<string>> gloryAuraChooseCallBack { get; } = new();
    public Listeners<(int Kills, int Deaths)> GCFPlayerInfoCallBack { get; } = new();

    /// <summary>Whom the role's own side has beaten, and the other one.</summary>
    public Listeners<(int Own, int Other)> GCFCampInfoCallBack { get; } = new();

    /// <summary>How many seconds the role lies there.</summary>
    public Listeners<int> ReviveTime { get; } = new();

    /// <summary>Who has beaten whom.</summary>
    public Listeners<CrossKillPrompt> Beaten { get; } = new();

    /// <summary>The points that the player has just won.</summary>
    public Listeners<int> Scored { get; } = new();

    /// <summary>What the fight has brought the player, as tables write it; it comes just before the end.</summary>
    public string Award { get; private set; } = "";

    public (int Kills, int Deaths) Deeds { get; private set; }
    public (int Own, int Other) Sides { get; private set; }

    public static bool BInCrossGuildScene() => GameSceneManager.sceneID == GameConfigManager.GetIntVal("CrossGuildSceneID");

    public override bool IsInside => BInCrossGuildScene();

    public override bool KeepsAllFunctions => true;

    protected override SceneMode Scene => SceneMode.Normal;

    protected override ActivityKind Activity => ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE;

    /// <summary>The enemy's towers and hall.</summary>
    protected override IEnumerable<Vector3> Goals => mapObjects.Values
        .Where(one => one.type is GCFObjTypes.GVG_OBJ_TYPE_TURRET or GCFObjTypes.GVG_OBJ_TYPE_BASELAND
            && one.dead != 1 && one.camp != Role.Camp)
        .Select(PlaceOf);

    public static void OnLogicChooseGloryAura(string id) => Ask(C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_AURA, id);

    public static void OnLogicQueryCrossFightAllInfo() => Ask(C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_REQ_GAME_DATA);

    /// <param name="key">That of the order's words.</param>
    public static void OnLogicSendBattleOrder(string key) => Ask(C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_BATTLE_ORDER, key);

    /// <summary>Points at something on the map, so that all of the role's side see it.</summary>
    public static void OnLogicQueryMapObjectPrompt(string objectID) => Ask(C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_MAP_CLICK, objectID);

    public static void OnLogicLeaveRoom() => Ask(C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_LEAVE_ROOM);

    /// <summary>The server brings those who have signed up.</summary>
    public override void Join() => OnLogicQueryCrossFightAllInfo();

    public override void Leave() => OnLogicLeaveRoom();

    public override void OnEnter()
    {
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_AURA, read => gloryAuraChooseCallBack.Raise([.. read.Rest(read.Text)]));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_BUILDING, read => Take(read.Rest(() => ReadBuilding(read.Int()))));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_PLAYER,
            read => Take(read.Rest(() => ReadPlayer(read.Text(), read.Int(), read.Int()))));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_BUFF, read => Take(read.Rest(() => ReadBuff(read.Skip().Int(), read.Int()))));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_CLICK, read => Point(read.Text()));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_BE_ATTACTED, read => Point($"{Building}{read.Int()}", isStruck: true));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_ORDER, static read =>
        {
            if (read.Text() is var key && TextManager.HasUIString(key))
                SystemText.ShowBattleSystemText(
                    (int)TIPSTYPE.TIPSTYPE_GREAT_EVENT_BROAD_MESSAGE, TextManager.GetUIString(key)!, bAddChat: true);
        });
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_KILL,
            read => Beaten.Raise(new((GVGKillPrompts)read.Int(), ReadFighter(read), ReadFighter(read))));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_ADDSCORE, read => Scored.Raise(read.Int()));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_DATA_PLAYER, read => GCFPlayerInfoCallBack.Raise(Deeds = (read.Int(), read.Int())));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_DATA_CAMP, read =>
        {
            var (camp, its, other) = (read.Int(), read.Int(), read.Skip().Int());
            GCFCampInfoCallBack.Raise(Sides = camp == Role.Camp ? (its, other) : (other, its));
        });
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_DATA_COUNTDOWN,
            read => TakeState(read.Int() == 1 ? BattleState.BATTLE_STATE_START : BattleState.BATTLE_STATE_PREPARE, read.Int()));
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_PERSONAL_AWD, read => Award = read.Text());
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_STAT_SHUTDOWN, read =>
        {
            if (!IsInside)
                return;
            TakeState(BattleState.BATTLE_STATE_END, 0);

            // Towers decide, not who has beaten more.
            int outcome = !read.HasMore ? Sides.Own.CompareTo(Sides.Other)
                : read.Int() is var winner && winner == 0 ? 0
                : winner == Role.Camp ? 1
                : -1;
            UIManager.CreatePanel<GuildFightOverPanel>(window => window.Show(Sides.Own, Sides.Other, outcome, Award));
        });
        On(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_PLAYER_REVIVE_TIME, read => ReviveTime.Raise(read.Int()));

        void On(S2C_GVGLogic_SubMsg what, Action<MessageValues> read) => Hear(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_GVG_LOGIC, what, read);
    }

    /// <summary>Its gates stand open.</summary>
    protected override void SetDoors(BattleState state) { }

    private static void Ask(C2S_GVGLogic_SubMsg what, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_GVG_LOGIC, [what, .. values]);

    /// <summary>Four bytes: the kind, the number, whether it is destroyed, and the side.</summary>
    internal static GCFMapObject? ReadBuilding(int packed)
    {
        var (type, id, dead, camp) =
            ((GCFObjTypes)(sbyte)(packed >> 24), (int)(sbyte)(packed >> 16), (int)(sbyte)(packed >> 8), (int)(sbyte)packed);
        if (TemplateManager.GetTemplateData<GVGBuildingData>()?.Find(id) is { } row)
            return new($"{Building}{id}", type, camp, dead, row.PosX, row.PosZ);
        LogSystem.LogError($"There is no row for the building {id} of the great fight");
        return null;
    }

    internal static GCFMapObject ReadPlayer(string key, int state, int place) =>
        new(key, GCFObjTypes.GVG_OBJ_TYPE_PLAYER, (short)state, (short)(state >> 16),
            (short)(place >> 16) / (float)Tenths, (short)place / (float)Tenths);

    private static GCFMapObject? ReadBuff(int packed, int seconds)
    {
        int id = packed >> 16;
        if (TemplateManager.GetTemplateData<GVGBuffData>()?.Find(id) is { } row && UtilTools.TryParseVector3(row.Pos, out var place))
            return new($"BUFF-{id}", GCFObjTypes.GVG_OBJ_TYPE_BUFF, 0, (short)packed, place.X, place.Z, Now + seconds);
        LogSystem.LogError($"There is no row for the blessing {id} of the great fight, which is back in {seconds} s");
        return null;
    }

    private void Take(IEnumerable<GCFMapObject?> objects)
    {
        foreach (var one in objects.ToArray())
            if (one != null)
                mapObjects[one.objectID] = one;

        // Whoever stands at a tower doesn't hide it.
        Role.Get<MapMarks>().Show("guilds", mapObjects.Values
            .Where(one => (one.dead != 1 || one.back > Now) && one.objectID != Role.mstrIdent)
            .OrderBy(static one => one.type != GCFObjTypes.GVG_OBJ_TYPE_PLAYER).Select(MarkOf));
    }

    private static MapMark MarkOf(GCFMapObject one) => new(PlaceOf(one), SpriteOf(one.type),
        Side: ColorOf(one), Back: one.dead == 1 ? one.back : 0,
        Pressed: one.type is >= GCFObjTypes.GVG_OBJ_TYPE_TURRET and <= GCFObjTypes.GVG_OBJ_TYPE_BOSS
            ? () => OnLogicQueryMapObjectPrompt(one.objectID) : null);

    private static Color? ColorOf(GCFMapObject one) =>
        one.type == GCFObjTypes.GVG_OBJ_TYPE_BUFF ? one.dead == 1 ? Palette.GoldDark : Palette.Gold
        : one.camp == 0 ? null
        : BattleBase.ColorOf(one.camp);

    private static Vector3 PlaceOf(GCFMapObject one) => new(one.x, 0, one.z);

    /// <summary>It shines on the maps for a while, and the player reads whether to attack it or to defend it.</summary>
    /// <param name="isStruck">Nobody has called, it is under attack: only those who hold it need to know.</param>
    private void Point(string objectID, bool isStruck = false)
    {
        if (!mapObjects.TryGetValue(objectID, out var one) || one.dead == 1 || (isStruck && one.camp != Role.Camp))
            return;
        string words = TextManager.GetUIString(one.camp == Role.Camp ? "CampBattle_CommandTip2" : "CampBattle_CommandTip1")!;
        BattleBase.ShowCommandPos(Role, PlaceOf(one), words);
        SystemText.ShowBattleSystemText((int)TIPSTYPE.TIPSTYPE_IMPORTANT_EVENT_BROAD_MESSAGE, words, PlaceOf(one));
    }

    private static CrossKillPromptObject ReadFighter(MessageValues read) => new((GCFObjTypes)read.Int(), read.Int(), read.WideText());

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
