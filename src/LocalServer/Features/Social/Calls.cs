using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Teams;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Social;

/// <summary>Calls for help. Called players can join the caller within a minute. Travellers do so, and call for help themselves.</summary>
public sealed class Calls : IFeature
{
    private const int MasterCooldownId = 221;
    private const int FriendCooldownId = 223;
    private const int StationCooldownId = 225;

    /// <summary>The id of the guild's hall in calls to an activity.</summary>
    private const int GuildStation = 0;

    /// <summary>The <see cref="NpcClientTpl.NpcType"/> of monsters that are neither elites nor bosses.</summary>
    private const int OrdinaryMonster = 1;
    private const int MaxTravellersPerCall = 2;

    private static readonly TimeSpan s_cooldown = TimeSpan.FromMinutes(5);
    private static readonly TimeSpan s_timeout = TimeSpan.FromSeconds(60);
    private static readonly TimeSpan s_helpDuration = TimeSpan.FromSeconds(90);

    /// <summary>The players who can answer the caller, and until when.</summary>
    private sealed class Call
    {
        public HashSet<Player> Called { get; } = [];

        public DateTimeOffset Ends { get; set; }
    }

    /// <summary>The daily number of calls of a king to the nation.</summary>
    internal const int OfficialCallsPerDay = 3;

    public void Register(FeatureTable features)
    {
        features.OnNewDay(static player =>
        {
            player.Set(ObjPropDefine.NationCallLeftNum, OfficialCallsPerDay);
            player.Set(ObjPropDefine.GuildCallNum, 0);
        });
        Add(features, CallTypeDefine.CALL_TYPE_FRIEND, FriendCooldownId, "CallClearFriendHelpCost", Friends.Of);
        Add(features, CallTypeDefine.CALL_TYPE_MASTERAPRTC, MasterCooldownId, "CallClearFriendHelpCost",
            static player => Masters.MasterOf(player) is { } master ? [master] : Masters.ApprenticesOf(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RESPONSE_CALLHELP,
            static (player, request) => JoinCaller(player, player.World.Role(request.Long())));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ACTIVITY_CALL, static (player, _) => CallGuildToStation(player));
        features.Travellers.On(CallbackDefine.SERVER_CUSTOMMSG_CALLHELP, static (traveller, request) =>
        {
            if (traveller.World.Role(request.Text()) is { } caller)
                traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_RESPONSE_CALLHELP, caller.Uid);
        });
        features.Travellers.Add("call", CallAgainstMonsters);
    }

    /// <summary>Adds a kind of call. Players can pay to skip its cooldown.</summary>
    /// <param name="cooldown">The id of the cooldown.</param>
    /// <param name="price">The constant with the price of skipping the cooldown.</param>
    /// <param name="count">Counts a call, if their daily number is limited.</param>
    public static void Add(FeatureTable features, CallTypeDefine type, int cooldown, string price,
        Func<Player, IEnumerable<Player>> targets, Action<Player>? count = null)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CALLHELP, type, (player, _) =>
        {
            if (Cooldowns.Refuses(player, cooldown) || Prison.JailTerms.Refuses(player))
                return;
            if (!Send(player, type, targets(player)))
            {
                Notices.Show(player, "call_nobody");
                return;
            }
            Cooldowns.Start(player, cooldown, s_cooldown);
            count?.Invoke(player);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_CLEAR_CALL_HELP_CD, type, (player, _) =>
        {
            if (Cooldowns.Remaining(player, cooldown) > TimeSpan.Zero && Purse.PayGold(player, player.World.Constant(price)))
                Cooldowns.Clear(player, cooldown);
        });
    }

    /// <summary>Calls online players among the targets, and a few travellers who can come. False if nobody was called.</summary>
    public static bool Send(Player caller, CallTypeDefine type, IEnumerable<Player> targets) => caller.Scene is { } scene
        && Send(caller, targets, target => target.Send(CallbackDefine.SERVER_CUSTOMMSG_CALLHELP,
            caller.Name, caller.Sex, caller.Career, caller.Level, scene.Number, type, caller.Uid));

    /// <summary>The same with another message to the targets. Targets of an earlier call that hasn't expired can still come.</summary>
    internal static bool Send(Player caller, IEnumerable<Player> targets, Action<Player> send)
    {
        if (Prison.JailTerms.Refuses(caller))
            return false;
        ILookup<bool, Player> online = targets
            .Where(target => target != caller && target.CanAnswer && !Friends.HasBlocked(target, caller))
            .ToLookup(static target => target.IsOnline);
        Player[] called = [.. online[true], .. online[false].Where(static target =>
            target.Controller is not CombatController && target.EnsureInScene())
            .Take(MaxTravellersPerCall)];
        Call call = caller.State<Call>();
        if (caller.World.Now > call.Ends)
            call.Called.Clear();
        call.Called.UnionWith(called);
        call.Ends = caller.World.Now + s_timeout;
        Array.ForEach(called, send);
        return called.Length > 0;
    }

    /// <summary>Brings a called player to the caller, once. Travellers stay for a while and fight beside the caller.</summary>
    internal static void JoinCaller(Player player, Player? caller)
    {
        if (player.IsDead || caller?.Scene is null || player.World.Now > caller.State<Call>().Ends || Prison.JailTerms.Refuses(player)
            || !caller.State<Call>().Called.Contains(player))
            return;

        // A player who can't leave now gets a notice, and can still come later.
        if (player.IsOnline && caller.Scene != player.Scene
            && !(Transfers.MayLeave(player) && (caller.Scene.Run is not null || Transfers.MayTravel(player, caller.Scene))))
            return;
        caller.State<Call>().Called.Remove(player);
        player.GoToPlayer(caller);
        if (player.Scene != caller.Scene)
            return;
        Affection.AddSharedPoints([player, caller], Affection.HelpPoints);
        if (player.Traveller is null)
            return;
        TeammateController.TakeOver(player, () => caller);
        LeaveAfterHelp(player);
    }

    private static void CallGuildToStation(Player player)
    {
        if (player.Guild.Length == 0)
            Refusals.Note(player, Guilds.GuildBook.NoGuild);
        if (player.Guild.Length == 0 || Cooldowns.Refuses(player, StationCooldownId))
            return;
        ILookup<bool, Player> members = player.World.Roles.Where(other => other != player && other.Guild == player.Guild)
            .ToLookup(static other => other.IsOnline);

        // Travellers answer as they do to any other call.
        bool isSent = Send(player, CallTypeDefine.CALL_TYPE_GUILD_OFFICE, members[false]);
        if (!isSent && !members[true].Any())
        {
            Notices.Show(player, "call_nobody");
            return;
        }
        Cooldowns.Start(player, StationCooldownId, s_cooldown);
        foreach (Player other in members[true])
            other.Send(CallbackDefine.SERVER_CUSTOMMSG_ACTIVITY_CALL, GuildStation);
    }

    /// <summary>
    /// Puts two monsters of about the player's level beside the traveller, who calls the player. Clients of beginners ignore calls.
    /// </summary>
    private static void CallAgainstMonsters(Player traveller, Player player)
    {
        if (traveller.Scene is not { } scene || player.Level < Limits.HelperMinLevel)
            return;
        TableSource tables = player.World.Tables;
        string kind = player.World.Rules.Get<Monsters>().GetAll()
            .Select(row => tables.Get<NpcClientData>().Find(row.Id))
            .Where(static monster => monster?.NpcType == OrdinaryMonster)
            .MinBy(monster => Math.Abs(monster!.Level - player.Level))!.ID;
        Position position = traveller.Position;
        Entity[] monsters = [.. from side in (int[])[-2, 2]
            select player.World.Spawn(kind, scene, position with { X = position.X + side })];
        Send(traveller, CallTypeDefine.CALL_TYPE_FRIEND, [player]);
        SoldierController.TakeOver(traveller, () => position);
        LeaveAfterHelp(traveller, () => Array.ForEach(monsters, static monster => monster.Scene?.Remove(monster)));
    }

    /// <summary>Sends a traveller back to the usual route after a while, unless another object steers the traveller by then.</summary>
    private static void LeaveAfterHelp(Player traveller, Action? onEnd = null)
    {
        object? controller = traveller.Controller;
        traveller.World.After(s_helpDuration, () =>
        {
            onEnd?.Invoke();
            if (traveller.Controller != controller)
                return;
            traveller.Revive();
            traveller.ReturnToRoute();
        });
    }
}
