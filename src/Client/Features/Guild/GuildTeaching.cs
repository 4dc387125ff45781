using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.EmTeachResult;
using static Orrin.Data.Protocol.MessageDefine.SCGuildMsg;

namespace Orrin.Client.Features.Guild;

/// <summary>Lessons that members of a guild give one another.</summary>
public sealed class GuildTeaching : RoleFeature
{
    private static readonly Dictionary<EmTeachResult, string> s_results = new()
    {
        [EM_TEACH_RESULT_SUCCEED] = "GT24",
        [EM_TEACH_RESULT_OFFLINE] = "GT25",
        [EM_TEACH_RESULT_NO_GUILD] = "GT26",
        [EM_TEACH_RESULT_PROTECT] = "GT27",
        [EM_TEACH_RESULT_PROTECT_SELF] = "GT27",
        [EM_TEACH_RESULT_NO_PLAYER] = "GT28",
        [EM_TEACH_RESULT_NUM_LIMIT] = "GT29",
        [EM_TEACH_RESULT_NUM_LIMIT_SELF] = "GT30",
        [EM_TEACH_RESULT_IN_ACTIVITY] = "GT31",
        [EM_TEACH_RESULT_IN_ACTIVITY_SELF] = "GT32",
        [EM_TEACH_RESULT_LEVEL_LOWER] = "GT33",
        [EM_TEACH_RESULT_REQ_TIMEOUT] = "GT34",
        [EM_TEACH_RESULT_ENT_FAILED] = "GT35",
        [EM_TEACH_RESULT_PLAYER_DATA_ERROR] = "GT45",
        [EM_TEACH_RESULT_PLAYER_REFUSE] = "GT47",
    };

    /// <summary>Who could teach the player, and who could learn from him.</summary>
    public readonly Listeners<(List<GuildTeachUnit> First, List<GuildTeachUnit> Second)> guildTeachListCallback = new();

    public override void OnEnter()
    {
        void On(MessageDefine.SCGuildMsg about, Action<MessageValues> read) => Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD, about, read);

        On(SC_GUILD_TEACH_LIST, read => guildTeachListCallback.Raise((ReadOthers(read), ReadOthers(read))));
        On(SC_GUILD_TEACH_TARGET_REQ, static read => OnInvited(read.Int() == 1 ? GuildBeTeachType.BeSend : GuildBeTeachType.BeGet, read.WideText()));
        On(SC_GUILD_TEACH_RSP_REQUEST, TellResult);
        On(SC_GUILD_TEACH_RSP_PASSIVE, TellResult);
        On(SC_GUILD_TEACH_PREPARE_PUSH, read =>
        {
            var other = new GuildTeachUnit { name = read.WideText(), sex = read.Int(), job = read.Int(), level = read.Int() };
            var self = new GuildTeachUnit { name = Role.Name, sex = Role.sex, job = Role.job, level = Role.mLevel };
            if (read.Int() == 1)
                OnPrepare(teacher: other, learner: self);
            else
                OnPrepare(teacher: self, learner: other);
        });
        On(SC_GUILD_TEACH_PLAY_CG, static read => PlayGuildTeachCG(read.Int(), read.WideText(), read.WideText()));
        On(SC_GUILD_TEACH_COUNT, static read => OnGuildTeachCountChange(read.Int(), read.Int()));
    }

    private static void TellResult(MessageValues read)
    {
        var result = (EmTeachResult)read.Int();
        string name = Text.Escape(read.Skip().WideText());
        if (s_results.TryGetValue(result, out string? text))
            GuildLife.Tell(text, result == EM_TEACH_RESULT_PROTECT_SELF ? TextManager.GetUIString("GT28") : name);
    }

    private static void OnInvited(GuildBeTeachType kind, string name) => Unbuilt.Here();

    private static void OnPrepare(GuildTeachUnit teacher, GuildTeachUnit learner) => Unbuilt.Here();

    private static void PlayGuildTeachCG(int film, string senderName, string getterName) => Unbuilt.Here();

    private static void OnGuildTeachCountChange(int sendTime, int getTime) => Unbuilt.Here();

    private List<GuildTeachUnit> ReadOthers(MessageValues read) => [.. read.List(() => GuildTeachUnit.Read(read)).Where(one => one.name != Role.Name)];
}
