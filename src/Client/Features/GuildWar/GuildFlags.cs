using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The flags of all guilds in the night cities, and the award boxes that those of the player's guild bring.</summary>
public sealed class GuildFlags : RoleFeature
{
    private const string LinkColour = "#0036FF";

    /// <summary>The two flags of the player's guild, by type.</summary>
    public SortedDictionary<int, GuildFlagInfo> guildFlagDic { get; } = [];

    /// <summary>All flags in the night cities, by the id of their position.</summary>
    public Dictionary<int, SceneFlagInfo> sceneFlagDic { get; } = [];

    /// <summary>The number of boxes that the player can open.</summary>
    public int curNCBoxNum { get; private set; }

    /// <summary>Raised after changes of <see cref="guildFlagDic"/> and <see cref="curNCBoxNum"/>.</summary>
    public Listeners<GuildFlags> ncGuildFlagCallBack { get; } = new();

    public Listeners<GuildFlags> SceneFlagCallBack { get; } = new();

    /// <summary>Raised when a flag of the player's guild was taken back, with its type.</summary>
    public Listeners<int> RetreatFlagCallBack { get; } = new();

    /// <summary>1 if the role can attack the flags of other guilds.</summary>
    public int IsAttackGuildFlag => Role.IntOf(ObjPropDefine.IsAttackGuildFlag, 0);

    public static void DropFlagPos(int posID, int flagType) => Send(GuildFlagC2SMsg.GF_C2S_MSG_OCCUPY_FLAG, posID, flagType);

    public static void QuerySceneFlag() => Send(GuildFlagC2SMsg.GF_C2S_MSG_QUERY_SCENE_FLAG);

    public static void QueryGuildFlag() => Send(GuildFlagC2SMsg.GF_C2S_MSG_QUERY_GUILD_FLAG);

    public static void RecycleFlag(int flagType) => Send(GuildFlagC2SMsg.GF_C2S_MSG_DESTORY_GUILD_FLAG, flagType);

    /// <summary>Sets whether the role can attack the flags of other guilds.</summary>
    public static void SetAttackMode(int flag) => Send(GuildFlagC2SMsg.GF_C2S_MSG_IS_ATTACK_FLAG, flag);

    public static void OnLogicAcceptNCFlagAward() => Send(GuildFlagC2SMsg.GF_C2S_MSG_TAKE_BOX_REWARD);

    /// <summary>Asks the master to plant a flag.</summary>
    public static void OnLogicAskGuildFlag() => Send(GuildFlagC2SMsg.GF_C2S_MSG_TIP_PUT_FLAG);

    public override void OnEnter()
    {
        On(GuildFlagS2CMsg.GF_S2C_MSG_REV_SCENE_FLAG, GetSceneFlagCallBack);
        On(GuildFlagS2CMsg.GF_S2C_MSG_REV_GUILD_FLAG, GetGuildFlagCallBack);
        On(GuildFlagS2CMsg.GF_S2C_MSG_GUILD_FLAG_BE_DAMAGE, OnDamage);
        On(GuildFlagS2CMsg.GF_S2C_MSG_GUILD_FLAG_DEAD, static message => SendAndRefresh(message.Int(), "NightCityFlag_Dead"));
        On(GuildFlagS2CMsg.GF_S2C_MSG_GUILD_FLAG_TAKE_BACK, message => RetreatFlagCallBack.Raise(message.Int()));
        On(GuildFlagS2CMsg.GF_S2C_MSG_PUT_GUILD_FLAG_SUC, static message =>
        {
            string name = Text.Escape(message.WideText());
            SendAndRefresh(message.Int(), "NightCityFlag_Put", name);
        });
        On(GuildFlagS2CMsg.GF_S2C_MSG_ADD_FLAG_BOX_REWARD, GetNightCityFlagNum);
        On(GuildFlagS2CMsg.GF_S2C_MSG_TAKE_BOX_REWARD, GetNightCitySuccess);
        RetreatFlagCallBack.Add(this, static _ => QueryGuildFlag());
        Role.Changes(ObjPropDefine.PropGuildName).Add(this, _ => QueryGuildFlag());

        static void On(GuildFlagS2CMsg message, Action<MessageValues> read) =>
            Handle(CallbackDefine.SERVER_CUSTOMMSG_GUILD_FLAG, message, read);
    }

    private static void Send(GuildFlagC2SMsg message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD_FLAG, [message, .. values]);

    private static float HealthShare(long hp, long max) =>
        max == 0 ? 1 : (float)Math.Round((double)hp / max, 2, MidpointRounding.AwayFromZero);

    /// <summary>
    /// Shows an event in the guild's channel, only to this player, with a link to the flag. False if its position is unknown.
    /// </summary>
    private static bool SendToGuildChat(int id, string key, params object?[] values)
    {
        if (TemplateManager.GetTemplateData<NightCityPointData>()?.Find(id) is not { } point)
            return false;
        string text = key.Length == 0 ? "" : UtilTools.FormatWith(
            TextManager.GetUIString(key),
            [.. values, MapConfigManager.GetSceneNameInText(point.SceneID), point.flagPos.X, point.flagPos.Z]);
        ChatModule.AddUrl(
            UrlAddWay.AddToChatPanel, UrlType.FindRoad, text + " {0}",
            UtilTools.StringBuilder((int)UrlType.FindRoad, ",", point.SceneID, ",", point.flagPos.X, ",", point.flagPos.Z),
            TextManager.GetUIString("WorldBoss_ClickGoto"), LinkColour, ChatType.Guild);
        return true;
    }

    private static void SendAndRefresh(int id, string key, params object?[] values)
    {
        if (SendToGuildChat(id, key, values))
            QueryGuildFlag();
    }

    private void GetSceneFlagCallBack(MessageValues message)
    {
        sceneFlagDic.Clear();
        foreach (var flag in message.List(() => new SceneFlagInfo { id = message.Int(), guildName = message.WideText(),
            flagType = message.Int() }))
            sceneFlagDic[flag.id] = flag;
        SceneFlagCallBack.Raise(this);
    }

    private void GetGuildFlagCallBack(MessageValues message)
    {
        guildFlagDic.Clear();
        curNCBoxNum = message.Int();
        foreach (var flag in message.List(() =>
        {
            (int id, int type, int cooldown, long max, long hp) = (message.Int(), message.Int(), message.Int(), message.Long(),
                message.Long());

            // Without the time until the next box, this assumes the full interval.
            int box = message.Int() is > 0 and var seconds ? seconds : GameConfigManager.GetIntVal("NightCityBoxFlag");
            return new GuildFlagInfo { id = id, flagType = type, coolDowm = cooldown, hp = HealthShare(hp, max), time = box };
        }))
            guildFlagDic[flag.flagType] = flag;
        ncGuildFlagCallBack.Raise(this);
    }

    private void OnDamage(MessageValues message)
    {
        (int id, int type, long hp, long max) = (message.Int(), message.Int(), message.Long(), message.Long());
        float health = HealthShare(hp, max);
        if (!SendToGuildChat(id,
                health >= 0.2f ? "NighCity_Behurt" : health >= 0.1f ? "NighCity_Behurt_20" : health > 0 ? "NighCity_Behurt_10" : "")
            || !guildFlagDic.TryGetValue(type, out var flag))
            return;
        flag.hp = health;
        ncGuildFlagCallBack.Raise(this);
    }

    /// <summary>The player has got another box. The time until the next one has to be requested.</summary>
    private void GetNightCityFlagNum(MessageValues message)
    {
        curNCBoxNum = message.Int();
        QueryGuildFlag();
        ncGuildFlagCallBack.Raise(this);
    }

    private void GetNightCitySuccess(MessageValues message)
    {
        TaskAwardPanel.Show(AwardManager.ConvertToList(message.Text(), ratio: message.Int()), TaskAwardPanel.AwardType.getAward);
        curNCBoxNum = 0;
        ncGuildFlagCallBack.Raise(this);
    }
}
