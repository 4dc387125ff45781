/*
 * Lets the holders of a nation's offices act for it, and answers clients that ask about the
 * offices. Register binds the client messages to handlers, which keep no state here: they read and
 * change the Nation object that the player belongs to. The moments stored there are in seconds on
 * the world's clock, and one that isn't in the future counts as over. Handlers that change
 * something first check the sender's office or rights, and a refused request mostly ends without
 * an answer. RateOf and SkillOf just look up what an open activity or an office brings a player.
 */
using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.CSNationOfficialModuleMsg;
using static Orrin.Data.Protocol.MessageDefine.EmOfficialActivityOpenResult;
using static Orrin.Data.Protocol.MessageDefine.SCNationOfficialMsg;

namespace Orrin.LocalServer.Features.Nations;

/// <summary>
/// What officials can do: the king appoints two of them, writes the notice, grants rights and calls for help. For gold, officials raise the
/// awards of escorts or spying for a while.
/// </summary>
public sealed class Officials : IFeature
{
    /// <summary>
    /// Posts run from 1 to Nation.King, and 0 stands for no office. Appoint accepts posts 1 and 2
    /// and ignores others.
    /// </summary>
    private const int LastAppointedPost = 2;
    /// <summary>
    /// In chars. WriteNotice cuts a longer text to this length and doesn't refuse it.
    /// </summary>
    private const int MaxNoticeLength = 200;

    /// <summary>The id of the cooldown after a king's call for help.</summary>
    private const int HelpCooldown = 219;
    /// <summary>
    /// In seconds, as they are added to UnixTime: a day is 86400.
    /// </summary>
    private const long Hour = 60 * 60, Day = 24 * Hour;

    private static readonly TimeSpan s_activityDuration = TimeSpan.FromMinutes(30);

    public void Register(FeatureTable features)
    {
        // The first function yields nobody unless the player is the king and has calls left. The
        // second takes one call off, from 3 to 2, and doesn't check for zero itself.
        Social.Calls.Add(features, CallTypeDefine.CALL_TYPE_NATION_OFFICE, HelpCooldown, "CallClearCampHelpCost",
            static player => IsKing(player) && player.Get(ObjPropDefine.NationCallLeftNum, 0) > 0
                ? Nation.Of(player).People(player.World)
                : [],
            static player => player.Set(ObjPropDefine.NationCallLeftNum, player.Get(ObjPropDefine.NationCallLeftNum, 0) - 1));
        // Flattened to id, end, id, end: activity 3 that ends at 5000 goes out as 3, 5000. An
        // entry whose end has passed is sent as well, so the end time has to be compared with the
        // clock.
        features.OnSceneLoaded(static player => Send(player, SC_NATION_OFFICIAL_MODULE_CURRENT_ACTIVITY,
            [.. Nation.Of(player).Activities.SelectMany(static activity => (object[])[activity.Key, activity.Value])]));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, C2S_Battle_Sub_Msg.MSG2_CS_GUILD_NATION_POSITION_LIST,
            static (player, _) => SendOfficials(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, C2S_Battle_Sub_Msg.MSG2_CS_GUILD_NATION_POSITION_APPOINT,
            static (player, request) => Appoint(player, request.Int(), request.Text()));
        // Two messages can set the notice, this one and the edit message below. Both go through
        // WriteNotice, so the same checks and the same wait hold for them.
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, C2S_Battle_Sub_Msg.MSG2_CS_GUILD_NATION_MOTTO_SET,
            static (player, request) => WriteNotice(player, request.Text()));
        On(CS_NATION_OFFICIAL_MODULE_edit_official_notice, static (player, request) => WriteNotice(player, request.Text()));
        On(CS_NATION_OFFICIAL_MODULE_lookup_official_notice, static (player, _) => SendNotice(player));
        // Pairs of post and rights, from post 1 up to and including the king's.
        On(CS_NATION_OFFICIAL_MODULE_GET_AUTHORITY, static (player, _) =>
            Send(player, SC_NATION_OFFICIAL_MODULE_GET_AUTHORITY,
                [.. Enumerable.Range(1, Nation.King).SelectMany(post => (object[])[post, Nation.Of(player).RightsOf(post)])]));
        On(CS_NATION_OFFICIAL_MODULE_SET_AUTHORITY, SetRights);
        On(CS_NATION_OFFICIAL_MODULE_QUERY_ACTIVITY, static (player, _) => SendActivities(player));
        On(CS_NATION_OFFICIAL_MODULE_OPEN_ACTIVITY, static (player, request) => OpenActivity(player, request.Int()));

        // These need no answer.
        On(CS_NATION_OFFICIAL_MODULE_QUERY_APPOINT_CD, static (_, _) => { });
        On(CS_NATION_OFFICIAL_MODULE_lookup_official_opt_log, static (_, _) => { });
        On(CS_NATION_OFFICIAL_MODULE_lookup_grant_state, static (_, _) => { });
        On(CS_NATION_OFFICIAL_MODULE_lookup_country_fate_state, static (_, _) => { });

        void On(CSNationOfficialModuleMsg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_NATION_OFFICIAL_MODULE, message, handler);
    }

    /// <summary>
    /// The factor on the awards of escorts or spying. It is higher while an official has opened the activity for the nation.
    /// </summary>
    public static float RateOf(Player player, Right activity) =>
        Nation.Of(player).Activities.GetValueOrDefault((int)activity) > player.World.UnixTime
            ? TemplateUtilTools.FloatParse(player.World.Tables.Get<GameConfigData>().Find("ActivityRadio")!.Value) : 1;

    /// <summary>The combat skill of the player's office, or an empty text.</summary>
    public static string SkillOf(Player player) =>
        Nation.PostOf(player) is > 0 and var post && player.World.Tables.Get<OfficiaSkillData>().Find(post) is { } row
            ? $"{row.Skills}"
            : "";

    /// <summary>
    /// The message id goes first and the values follow in one flat list. Callers with rows of
    /// values therefore flatten them before the call.
    /// </summary>
    public static void Send(Player player, SCNationOfficialMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_NATION_OFFICIAL_MODULE, [message, .. values]);

    private static void SendBattle(Player player, S2C_Battle_Sub_Msg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE, [message, .. values]);

    /// <summary>
    /// Both the post found for the player and the nation's own entry for the king's office have to
    /// match. One of the two alone gives no power.
    /// </summary>
    private static bool IsKing(Player player) =>
        Nation.PostOf(player) == Nation.King && Nation.Of(player).Officials.GetValueOrDefault(Nation.King) == player.Uid;

    /// <summary>
    /// Never negative: with an end of 1000, it is 60 at time 940 and 0 at 1100. A post without an
    /// entry in Vacant has the end 0, and so no wait.
    /// </summary>
    private static long SecondsLeft(Player player, long until) => Math.Max(0, until - player.World.UnixTime);

    /// <summary>
    /// Sends 0, the notice and the seconds until it can be changed, then four values for each post.
    /// </summary>
    private static void SendOfficials(Player player)
    {
        Nation nation = Nation.Of(player);
        SendBattle(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_NATION_POSITION_LIST,
            [0, new WideStr(nation.Notice), SecondsLeft(player, nation.NoticeUntil), .. Enumerable.Range(1, Nation.King).SelectMany(post =>
            {
                // A post without a holder still yields four values, with empty texts for name and
                // appearance, so that the groups stay aligned.
                Player? holder = nation.Holder(player.World, post);
                return (object[])[post, new WideStr(holder?.Name ?? ""), holder is null ? "" : AppearanceOf(holder),
                    SecondsLeft(player, nation.Vacant.GetValueOrDefault(post))];
            })]);
    }

    private static string AppearanceOf(Player role) =>
        $"sex={role.Sex},job={role.Career},weapon={role.Get(ObjPropDefine.PropWeapon, "")},cloth={role.Get(ObjPropDefine.PropCloth, "")},weaponEffect=,clothEffect=";

    /// <summary>Without a name, dismisses the holder. The office then stays vacant for a day.</summary>
    private static void Appoint(Player player, int post, string name)
    {
        Nation nation = Nation.Of(player);
        // The wait after a dismissal blocks the post for both appointing and dismissing. These
        // refusals are silent, unlike the one for an unsuitable name below.
        if (!IsKing(player) || post is < 1 or > LastAppointedPost || SecondsLeft(player, nation.Vacant.GetValueOrDefault(post)) > 0)
            return;
        if (name.Length == 0)
        {
            // With nobody in office there is nothing to dismiss, and no wait begins. The holder is
            // kept in a variable, as the letter is sent after the office has been cleared.
            if (nation.Holder(player.World, post) is not { } dismissed)
                return;
            nation.Appoint(player.World, post, null);
            // Dismissed at 1000, the post is blocked until 87400. An appointment doesn't set this.
            nation.Vacant[post] = player.World.UnixTime + Day;
            Social.Letters.Send(dismissed, "letter_dismissed", $"letter_dismissed_text,{player.Name}");
        }
        else if (player.World.Role(name) is { } role && role.Nation == nation.Id && Citizens.HasChosen(role) && Nation.PostOf(role) == 0)
        {
            // Reached just with a role of the king's own nation that holds no office yet, so
            // nobody gets a second post by this.
            nation.Appoint(player.World, post, role);
        }
        else
        {
            // Returns at once, since the message below tells the client that the change was made.
            Notices.Show(player, "nation_cant_appoint");
            return;
        }
        SendBattle(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_NATION_POSITION_APPOINT);
    }

    private static void WriteNotice(Player player, string notice)
    {
        Nation nation = Nation.Of(player);
        notice = notice.Trim();
        // The text is trimmed before this check, so one of mere blanks counts as empty and can't
        // wipe the notice. After a change, the next has to wait an hour.
        if (!IsKing(player) || notice.Length == 0 || SecondsLeft(player, nation.NoticeUntil) > 0)
            return;
        (nation.Notice, nation.NoticeUntil) = (notice[..Math.Min(notice.Length, MaxNoticeLength)], player.World.UnixTime + Hour);
        // Goes to the king alone. Others get the new text when they ask for the notice or the list
        // of officials.
        SendBattle(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_NATION_MOTTO_SET);
    }

    private static void SendNotice(Player player) => Send(player, SC_NATION_OFFICIAL_MODULE_official_notice,
        ENationOfficialOTPType.NATION_OFFICIAL_OTP_king, new WideStr(Nation.Of(player).Notice));

    /// <summary>Clients send the rights of all offices. Those of the king can't change.</summary>
    private static void SetRights(Player player, Request request)
    {
        if (!IsKing(player))
            return;
        // Values come in pairs of post and rights. A single value left at the end is ignored.
        while (request.RemainingCount > 1)
        {
            (int post, long rights) = (request.Int(), request.Long());
            // The pair has been read before this check, so a skipped post doesn't shift the pairs
            // after it.
            if (post is >= 1 and < Nation.King)
                Nation.Of(player).Rights[post] = rights;
        }
    }

    private static IEnumerable<NationOfficialActivityTpl> Activities(Player player) =>
        player.World.Tables.Get<NationOfficialActivityData>().GetAll();

    private static void SendActivities(Player player) =>
        Send(player, SC_NATION_OFFICIAL_MODULE_LIST_ACTIVITY,
            [.. Activities(player).SelectMany(row => (object[])[row.ID, StateOf(player, row)])]);

    /// <summary>
    /// The first obstacle found is the answer: no right, already running, already opened today,
    /// outside the hours. SUCCEED means that nothing but the price is left to check, which
    /// OpenActivity does.
    /// </summary>
    private static EmOfficialActivityOpenResult StateOf(Player player, NationOfficialActivityTpl row)
    {
        Nation nation = Nation.Of(player);
        // Expects two times joined by a hyphen, such as 10:00-22:00. A text that isn't a time
        // makes Parse throw.
        TimeOnly[] hours = [.. row.OpenRange.Split('-').Select(static hour => TimeOnly.Parse(hour, CultureInfo.InvariantCulture))];
        // IsBetween includes the start but not the end, and handles a range over midnight:
        // 22:00-02:00 contains 23:00.
        return !nation.HasRight(player, (Right)row.ID) ? EM_OFFICIAL_ACTIVITY_RESULT_GRANT
            : nation.Activities.GetValueOrDefault(row.ID) > player.World.UnixTime ? EM_OFFICIAL_ACTIVITY_RESULT_OPENED
            : nation.Opened.GetValueOrDefault(row.ID) == player.World.Today ? EM_OFFICIAL_ACTIVITY_RESULT_MAX_TIMES
            : !TimeOnly.FromDateTime(player.World.Now.DateTime).IsBetween(hours[0], hours[1]) ? EM_OFFICIAL_ACTIVITY_RESULT_NOT_TIME
            : EM_OFFICIAL_ACTIVITY_RESULT_SUCCEED;
    }

    private static void OpenActivity(Player player, int id)
    {
        // The payment comes last, because it takes the gold: an unknown id or any state but
        // SUCCEED must end the request before that. If the payment fails, nothing has been changed
        // yet.
        if (Activities(player).FirstOrDefault(row => row.ID == id) is not { } row
            || StateOf(player, row) != EM_OFFICIAL_ACTIVITY_RESULT_SUCCEED
            || !Purse.Change(player, Currency.Gold, -row.Gold))
            return;
        Nation nation = Nation.Of(player);
        // Opened at 1000, it ends at 2800. RateOf compares this end with the clock, so no step is
        // needed to close the activity.
        long end = player.World.UnixTime + (long)s_activityDuration.TotalSeconds;
        (nation.Activities[id], nation.Opened[id]) = (end, player.World.Today);
        foreach (Player citizen in nation.Players(player.World))
        {
            Send(citizen, SC_NATION_OFFICIAL_MODULE_New_ACTIVITY, id, end);
            Notices.Show(citizen, $"nation_activity_{id}", player.Name);
        }
        // The opener's list is sent again after the change, and now shows this activity as opened.
        SendActivities(player);
    }
}
