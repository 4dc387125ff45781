using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Teams;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Social;

/// <summary>Calls for help. Those who are called can come within a minute; travellers do, and call for help themselves.</summary>
public sealed class Calls : IFeature
{
    private const int MasterRest = 221;
    private const int FriendRest = 223;
    private const int StationRest = 225;
    private const int GuildStation = 0;

    /// <summary>More travellers than these have something else to do.</summary>
    private const int Helpers = 2;

    private static readonly TimeSpan s_rest = TimeSpan.FromMinutes(5);
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(60);
    private static readonly TimeSpan s_help = TimeSpan.FromSeconds(90);

    /// <summary>Who has been called, and until when he can come.</summary>
    private sealed class Call
    {
        public HashSet<Player> Called { get; } = [];

        public DateTimeOffset Ends { get; set; }
    }

    /// <summary>So often in a day a king calls his nation, and a guild's master his guild.</summary>
    internal const int OfficesADay = 3;

    public void Register(FeatureTable features)
    {
        features.OnNewDay(static player =>
        {
            player.Set(ObjPropDefine.NationCallLeftNum, OfficesADay);
            player.Set(ObjPropDefine.GuildCallNum, 0);
        });
        Add(features, CallTypeDefine.CALL_TYPE_FRIEND, FriendRest, "CallClearFriendHelpCost", Friends.Of);
        Add(features, CallTypeDefine.CALL_TYPE_MASTERAPRTC, MasterRest, "CallClearFriendHelpCost",
            static player => Masters.TeacherOf(player) is { } master ? [master] : Masters.ApprenticesOf(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RESPONSE_CALLHELP,
            static (player, request) => Come(player, player.World.Role(request.Long())));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ACTIVITY_CALL, static (player, _) => CallToStation(player));
        features.Habits.On(CallbackDefine.SERVER_CUSTOMMSG_CALLHELP, static (traveller, request) =>
        {
            if (traveller.World.Role(request.Text()) is { } caller)
                traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_RESPONSE_CALLHELP, caller.Uid);
        });
        features.Habits.Add("call", CallAgainstBeasts);
    }

    /// <summary>Lets players call somebody. Then that rests, unless they pay for another call.</summary>
    /// <param name="rest">The number of the cool-down.</param>
    /// <param name="price">The constant with what it costs to end that.</param>
    /// <param name="count">Takes one of the day's calls, where there are only so many.</param>
    public static void Add(FeatureTable features, CallTypeDefine type, int rest, string price,
        Func<Player, IEnumerable<Player>> whom, Action<Player>? count = null)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CALLHELP, type, (player, _) =>
        {
            if (CoolDowns.Refuses(player, rest) || Prison.Yard.Refuses(player))
                return;
            if (!Send(player, type, whom(player)))
            {
                Notices.Tell(player, "call_nobody");
                return;
            }
            CoolDowns.Start(player, rest, s_rest);
            count?.Invoke(player);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_CLEAR_CALL_HELP_CD, type, (player, _) =>
        {
            if (CoolDowns.Left(player, rest) > TimeSpan.Zero && Purse.PayGold(player, player.World.Constant(price)))
                CoolDowns.Clear(player, rest);
        });
    }

    /// <summary>Somebody calls others, of whom those hear it who are here. False when that is nobody.</summary>
    public static bool Send(Player caller, CallTypeDefine type, IEnumerable<Player> whom) => caller.Scene is { } scene
        && Send(caller, whom, one => one.Send(CallbackDefine.SERVER_CUSTOMMSG_CALLHELP,
            caller.Name, caller.Sex, caller.Job, caller.Level, scene.Number, type, caller.Uid));

    /// <summary>The same for a call with a message of its own. Those who have been called within the last minute can still come.</summary>
    internal static bool Send(Player caller, IEnumerable<Player> whom, Action<Player> tell)
    {
        if (Prison.Yard.Refuses(caller))
            return false;
        ILookup<bool, Player> here = whom
            .Where(one => one != caller && one.IsHere && !Friends.HasBlocked(one, caller))
            .ToLookup(static one => one.IsPlayed);
        Player[] called = [.. here[true], .. here[false].Where(static one => one.Mind is not Warrior && one.Appears()).Take(Helpers)];
        Call call = caller.State<Call>();
        if (caller.World.Now > call.Ends)
            call.Called.Clear();
        call.Called.UnionWith(called);
        call.Ends = caller.World.Now + s_patience;
        Array.ForEach(called, tell);
        return called.Length > 0;
    }

    /// <summary>Who has been called comes, once. A traveller stays for a while and fights beside the caller.</summary>
    internal static void Come(Player player, Player? caller)
    {
        if (player.IsDead || caller?.Scene is null || player.World.Now > caller.State<Call>().Ends || Prison.Yard.Refuses(player)
            || !caller.State<Call>().Called.Contains(player))
            return;

        // Who is busy hears so, and can still come afterwards.
        if (player.IsPlayed && caller.Scene != player.Scene
            && !(Transfers.MayLeave(player) && (caller.Scene.Run is not null || Transfers.MayTravel(player, caller.Scene))))
            return;
        caller.State<Call>().Called.Remove(player);
        player.Follow(caller);
        if (player.Scene != caller.Scene)
            return;
        Affection.Share([player, caller], Affection.OfHelp);
        if (player.Traveller is null)
            return;
        Comrade.Begin(player, () => caller);
        StayFor(player);
    }

    private static void CallToStation(Player player)
    {
        if (player.Guild.Length == 0)
            Refusals.Note(player, Guilds.GuildBook.NoGuild);
        if (player.Guild.Length == 0 || CoolDowns.Refuses(player, StationRest))
            return;
        ILookup<bool, Player> guild = player.World.Roles.Where(other => other != player && other.Guild == player.Guild)
            .ToLookup(static other => other.IsPlayed);

        // Travellers come as to any other call.
        bool isHeard = Send(player, CallTypeDefine.CALL_TYPE_GUILD_OFFICE, guild[false]);
        if (!isHeard && !guild[true].Any())
        {
            Notices.Tell(player, "call_nobody");
            return;
        }
        CoolDowns.Start(player, StationRest, s_rest);
        foreach (Player other in guild[true])
            other.Send(CallbackDefine.SERVER_CUSTOMMSG_ACTIVITY_CALL, GuildStation);
    }

    /// <summary>Two monsters of the player's level are too much for the traveller. Clients of beginners don't hear him.</summary>
    private static void CallAgainstBeasts(Player traveller, Player player)
    {
        if (traveller.Scene is not { } scene || player.Level < Limits.HelperMinLevel)
            return;
        TableSource tables = player.World.Tables;
        string kind = player.World.Rules.Get<Monsters>().GetAll().MinBy(
            row => Math.Abs((tables.Get<NpcClientData>().Find(row.Id)?.Level ?? 0) - player.Level))!.Id;
        Place place = traveller.Place;
        Body[] beasts = [.. from side in (int[])[-2, 2] select player.World.Summon(kind, scene, place with { X = place.X + side })];
        Send(traveller, CallTypeDefine.CALL_TYPE_FRIEND, [player]);
        Soldier.Begin(traveller, () => place);
        StayFor(traveller, () => Array.ForEach(beasts, static beast => beast.Scene?.Remove(beast)));
    }

    /// <summary>A traveller who has just begun to fight goes his ways again after a while, if he has nothing else in mind.</summary>
    private static void StayFor(Player traveller, Action? end = null)
    {
        object? mind = traveller.Mind;
        traveller.World.After(s_help, () =>
        {
            end?.Invoke();
            if (traveller.Mind != mind)
                return;
            traveller.Rise();
            traveller.Wander();
        });
    }
}
