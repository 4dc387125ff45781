using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.GuildWar;

/// <summary>
/// The flags of guilds in the night cities: where they stand, how those of the player's guild fare, and the boxes that they bring him.
/// </summary>
public sealed class GuildFlags : RoleFeature
{
    private const string LinkColour = "#0036FF";

    /// <summary>The two flags of the player's guild, by their kinds.</summary>
    public SortedDictionary<int, GuildFlagInfo> guildFlagDic { get; } = [];

    /// <summary>All flags that stand, by their places.</summary>
    public Dictionary<int, SceneFlagInfo> sceneFlagDic { get; } = [];

    /// <summary>How many boxes wait for the player.</summary>
    public int curNCBoxNum { get; private set; }

    /// <summary>The flags of the player's guild, or his boxes, are others now.</summary>
    public Listeners<GuildFlags> ncGuildFlagCallBack { get; } = new();

    public Listeners<GuildFlags> SceneFlagCallBack { get; } = new();

    /// <summary>A flag was taken back, by its kind.</summary>
    public Listeners<int> RetreatFlagCallBack { get; } = new();

    /// <summary>1 while the role attacks the flags of other guilds.</summary>
    public int IsAttackGuildFlag => Role.IntOf(ObjPropDefine.IsAttackGuildFlag, 0);

    public static void DropFlagPos(int posID, int flagType) => Ask(GuildFlagC2SMsg.GF_C2S_MSG_OCCUPY_FLAG, posID, flagType);

    public static void QuerySceneFlag() => Ask(GuildFlagC2SMsg.GF_C2S_MSG_QUERY_SCENE_FLAG);

    public static void QueryGuildFlag() => Ask(GuildFlagC2SMsg.GF_C2S_MSG_QUERY_GUILD_FLAG);

    public static void RecycleFlag(int flagType) => Ask(GuildFlagC2SMsg.GF_C2S_MSG_DESTORY_GUILD_FLAG, flagType);

    /// <summary>Says whether the role attacks the flags of other guilds.</summary>
    public static void SetAttackMode(int flag) => Ask(GuildFlagC2SMsg.GF_C2S_MSG_IS_ATTACK_FLAG, flag);

    public static void OnLogicAcceptNCFlagAward() => Ask(GuildFlagC2SMsg.GF_C2S_MSG_TAKE_BOX_REWARD);

    /// <summary>Asks the master to plant the flags.</summary>
    public static void OnLogicAskGuildFlag() => Ask(GuildFlagC2SMsg.GF_C2S_MSG_TIP_PUT_FLAG);

    public override void OnEnter()
    {
        On(GuildFlagS2CMsg.GF_S2C_MSG_REV_SCENE_FLAG, GetSceneFlagCallBack);
        On(GuildFlagS2CMsg.GF_S2C_MSG_REV_GUILD_FLAG, GetGuildFlagCallBack);
        On(GuildFlagS2CMsg.GF_S2C_MSG_GUILD_FLAG_BE_DAMAGE, OnStruck);
        On(GuildFlagS2CMsg.GF_S2C_MSG_GUILD_FLAG_DEAD, static read => TellAndAsk(read.Int(), "NightCityFlag_Dead"));
        On(GuildFlagS2CMsg.GF_S2C_MSG_GUILD_FLAG_TAKE_BACK, read => RetreatFlagCallBack.Raise(read.Int()));
        On(GuildFlagS2CMsg.GF_S2C_MSG_PUT_GUILD_FLAG_SUC, static read =>
        {
            string name = Text.Escape(read.WideText());
            TellAndAsk(read.Int(), "NightCityFlag_Put", name);
        });
        On(GuildFlagS2CMsg.GF_S2C_MSG_ADD_FLAG_BOX_REWARD, GetNightCityFlagNum);
        On(GuildFlagS2CMsg.GF_S2C_MSG_TAKE_BOX_REWARD, GetNightCitySuccess);
        RetreatFlagCallBack.Add(this, static _ => QueryGuildFlag());
        Role.Changes(ObjPropDefine.PropGuildName).Add(this, _ => QueryGuildFlag());

        static void On(GuildFlagS2CMsg what, Action<MessageValues> read) => Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD_FLAG, what, read);
    }

    private static void Ask(GuildFlagC2SMsg what, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD_FLAG, [what, .. values]);

    private static float ShareOf(long hp, long most) =>
        most == 0 ? 1 : (float)Math.Round((double)hp / most, 2, MidpointRounding.AwayFromZero);

    /// <summary>
    /// Writes into the guild's channel what has happened, with a link to the place. A place that nobody knows changes nothing.
    /// </summary>
    private static bool TellGuild(int id, string key, params object?[] before)
    {
        if (TemplateManager.GetTemplateData<NightCityPointData>()?.Find(id) is not { } point)
            return false;
        string text = key.Length == 0 ? "" : UtilTools.FormatWith(
            TextManager.GetUIString(key),
            [.. before, MapConfigManager.GetSceneNameInText(point.SceneID), point.flagPos.X, point.flagPos.Z]);
        ChatModule.AddUrl(
            UrlAddWay.AddToChatPanel, UrlType.FindRoad, text + " {0}",
            UtilTools.StringBuilder((int)UrlType.FindRoad, ",", point.SceneID, ",", point.flagPos.X, ",", point.flagPos.Z),
            TextManager.GetUIString("WorldBoss_ClickGoto"), LinkColour, ChatType.Guild);
        return true;
    }

    private static void TellAndAsk(int id, string key, params object?[] before)
    {
        if (TellGuild(id, key, before))
            QueryGuildFlag();
    }

    private void GetSceneFlagCallBack(MessageValues read)
    {
        sceneFlagDic.Clear();
        foreach (var flag in read.List(() => new SceneFlagInfo { id = read.Int(), guildName = read.WideText(), flagType = read.Int() }))
            sceneFlagDic[flag.id] = flag;
        SceneFlagCallBack.Raise(this);
    }

    private void GetGuildFlagCallBack(MessageValues read)
    {
        guildFlagDic.Clear();
        curNCBoxNum = read.Int();
        foreach (var flag in read.List(() =>
        {
            (int id, int type, int rests, long most, long hp) = (read.Int(), read.Int(), read.Int(), read.Long(), read.Long());

            // Not every server says when the next box comes.
            int box = read.Int() is > 0 and var told ? told : GameConfigManager.GetIntVal("NightCityBoxFlag");
            return new GuildFlagInfo { id = id, flagType = type, coolDowm = rests, hp = ShareOf(hp, most), time = box };
        }))
            guildFlagDic[flag.flagType] = flag;
        ncGuildFlagCallBack.Raise(this);
    }

    private void OnStruck(MessageValues read)
    {
        (int id, int type, long hp, long most) = (read.Int(), read.Int(), read.Long(), read.Long());
        float share = ShareOf(hp, most);
        if (!TellGuild(id, share >= 0.2f ? "NighCity_Behurt" : share >= 0.1f ? "NighCity_Behurt_20" : share > 0 ? "NighCity_Behurt_10" : "")
            || !guildFlagDic.TryGetValue(type, out var flag))
            return;
        flag.hp = share;
        ncGuildFlagCallBack.Raise(this);
    }

    /// <summary>Another box: each flag that stands begins anew.</summary>
    private void GetNightCityFlagNum(MessageValues read)
    {
        curNCBoxNum = read.Int();
        QueryGuildFlag();
        ncGuildFlagCallBack.Raise(this);
    }

    private void GetNightCitySuccess(MessageValues read)
    {
        TaskAwardPanel.Show(AwardManager.ConvertToList(read.Text(), ratio: read.Int()), TaskAwardPanel.AwardType.getAward);
        curNCBoxNum = 0;
        ncGuildFlagCallBack.Raise(this);
    }
}
