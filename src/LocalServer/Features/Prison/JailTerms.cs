using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Prison;

/// <summary>
/// The jail. Players stay there until their time is over. It also passes while they are offline. Winning at dice shortens it by a minute.
/// </summary>
[SavedAs("Yard")]
public sealed class JailTerms : IFeature
{
    private const int GuiltPerMinute = 10;
    private const int MaxCrimeSentenceMinutes = 10;
    private const int SecondsPerMinute = 60;
    private const int BountySentenceMinutes = 3;
    private const int MillisecondsPerSecond = 1000;
    private const int SecondsColumn = 2;

    /// <summary>The text for prisoners who try something that isn't possible in jail.</summary>
    internal const string NotInJail = "jail_not_here";

    /// <summary>A buff for players who are released while they play.</summary>
    private const string FormerPrisonerBuff = "Buff_Prisoner_01";

    /// <summary>How long the client waits for the player to confirm the release.</summary>
    private static readonly TimeSpan s_confirmationTime = TimeSpan.FromSeconds(10);

    /// <summary>The reason and the length of a stay in jail.</summary>
    private sealed class Term
    {
        /// <summary>The sentence in seconds; 0 once the player has been taken to jail.</summary>
        public int Due { get; set; }
        public JailReason Reason { get; set; }

        /// <summary>The end in seconds since 1970; 0 for a free player.</summary>
        public long Until { get; set; }

        /// <summary>The guilt that is removed with the release.</summary>
        public int Guilt { get; set; }

        /// <summary>The scene to which the player returns.</summary>
        public int From { get; set; }
        public bool IsTold { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnEntering(static player =>
        {
            Term term = player.Notes<Term>();
            term.Until = player.World.ClampTime(term.Until, Reasons(player).Rows.Sum(static row => (int)row[SecondsColumn]));
            if (term.Until > 0 && RemainingSeconds(player) == 0)
                Release(player);
            else
                ShowTime(player);
        });
        features.OnChanged(ObjPropDefine.PropDead, static player =>
        {
            // The player has to be revived completely first.
            if (!player.IsDead)
                player.World.After(TimeSpan.Zero, () => EnterJail(player));
        });
        features.OnSceneLoaded(static player =>
        {
            EnterJail(player);
            Term term = player.Notes<Term>();
            if (!IsJailed(player) || term.IsTold)
                return;
            term.IsTold = true;
            Send(player, JailS2CMsg.JAIL_S2C_START_BE_JAIL, term.Reason);
        });
        features.OnStart(static world => world.Every(TimeSpan.FromSeconds(1), () =>
        {
            foreach (Player player in world.Players)
                CheckRelease(player);
            return true;
        }));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_JAIL, JailC2SMsg.JAIL_C2S_BEGIN_GAMBLE, static (player, request) =>
        {
            request.Int();
            Gamble(player, request.Int());
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_JAIL, JailC2SMsg.JAIL_C2S_CONFIRM_LEAVE_JAIL, static (player, _) =>
        {
            if (IsJailed(player) && RemainingSeconds(player) == 0)
                Release(player);
        });
        features.OnCommand("jail", "jail 5            sends the player to jail for 5 minutes; jail 0 ends it", static (player, words) =>
        {
            int minutes = int.Parse(words[0], null);
            if (minutes == 0 && IsJailed(player))
                Release(player);
            if (minutes == 0)
                return $"{player.Name} is free.";
            Sentence(player, minutes * SecondsPerMinute, JailReason.JR_FORCE_JAIL, JailPunishType.JPT_CRIME_STATE, "");
            EnterJail(player);
            return $"{player.Name} goes to jail.";
        });
    }

    public static bool IsJailed(Player player) => EndTimeOf(player) > 0;

    /// <summary>Whether the player is in jail and therefore can't do something. The player is then told so.</summary>
    public static bool Refuses(Player player)
    {
        if (!IsJailed(player))
            return false;
        Notices.Show(player, NotInJail);
        return true;
    }

    /// <summary>Sentences a criminal to jail, for longer with more guilt, but for ten minutes at most.</summary>
    public static void SentenceCriminal(Player player, int guilt)
    {
        int minutes = Math.Min(guilt / GuiltPerMinute, MaxCrimeSentenceMinutes);
        player.Notes<Term>().Guilt = minutes * GuiltPerMinute;
        Sentence(player, minutes * SecondsPerMinute, JailReason.JR_DEAD_JAIL, JailPunishType.JPT_CRIME_STATE, "");
    }

    /// <summary>Sentences a player to jail after a defeat by a bounty hunter.</summary>
    public static void SentenceHunted(Player player, Player hunter)
    {
        if (player.Traveller is null)
            Sentence(player, BountySentenceMinutes * SecondsPerMinute, JailReason.JR_OFFER_REWARD_JAIL, JailPunishType.JPT_OFFER_REWARD,
                hunter.Name);
    }

    /// <summary>Shortens the time in jail, also for players who are offline.</summary>
    public static void Shorten(Player player, int seconds)
    {
        if (!IsJailed(player))
            return;
        player.Notes<Term>().Until -= seconds;
        ShowTime(player);
    }

    /// <summary>Shortens the time, since guilt was bought off. The release doesn't remove this guilt again.</summary>
    public static void ReduceGuilt(Player player, int guilt)
    {
        Term term = player.Notes<Term>();
        term.Guilt = Math.Max(0, term.Guilt - guilt);
        Shorten(player, guilt * SecondsPerMinute / GuiltPerMinute);
    }

    public static long EndTimeOf(Player player) => player.SavedNotes.Read<Term>().Until;

    private static void Send(Player player, JailS2CMsg subMessage, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_JAIL, [subMessage, .. values]);

    private static int RemainingSeconds(Player player) =>
        (int)Math.Clamp(EndTimeOf(player) - player.World.UnixTime, 0, int.MaxValue / MillisecondsPerSecond);

    private static void ShowTime(Player player) => player.Set(ObjPropDefine.InJailTime, RemainingSeconds(player) * MillisecondsPerSecond);

    private static Record Reasons(Player player) => player.Record(DataViewRecordNameDefine.JailPunishRec);

    private static void Sentence(Player player, int seconds, JailReason reason, JailPunishType type, string name)
    {
        Term term = player.Notes<Term>();
        Reasons(player).Add((int)type, name, seconds, (player.World.UnixTime * MillisecondsPerSecond) + Reasons(player).Count);
        if (IsJailed(player))
        {
            Shorten(player, -seconds);
            return;
        }
        term.Due += seconds;
        term.Reason = reason;
    }

    /// <summary>
    /// Takes a player to jail after a sentence, and back after leaving it without a release, unless the player is dead or in a run.
    /// </summary>
    private static void EnterJail(Player player)
    {
        Term term = player.Notes<Term>();
        if (player is not { IsDead: false, Scene.Run: null } || player.World.Scene(player.World.Constant("JailScene")) is not { } jail
            || (term.Due == 0 && (!IsJailed(player) || player.Scene == jail)))
            return;
        if (term.Due > 0)
            (term.Until, term.Due, term.From, term.IsTold) = (player.World.UnixTime + term.Due, 0, player.Scene!.Number, false);
        ShowTime(player);
        player.GoTo(jail);
    }

    /// <summary>When the time is over, lets the player confirm the release, or releases the player after a while.</summary>
    private static void CheckRelease(Player player)
    {
        if (!IsJailed(player) || !player.HasLoadedScene || RemainingSeconds(player) > 0)
            return;
        PendingRelease release = player.State<PendingRelease>();
        if (release.Deadline == default)
        {
            release.Deadline = player.World.Now + s_confirmationTime + TimeSpan.FromSeconds(2);
            ShowTime(player);
            Send(player, JailS2CMsg.JAIL_S2C_LEAVE_JAIL, (int)s_confirmationTime.TotalMilliseconds);
        }
        else if (player.World.Now >= release.Deadline)
        {
            Release(player);
        }
    }

    private static void Release(Player player)
    {
        Term term = player.Notes<Term>();
        Crimes.SetGuilt(player, Crimes.GuiltOf(player) - term.Guilt);
        (term.Until, term.Guilt) = (0, 0);
        player.State<PendingRelease>().Deadline = default;
        Reasons(player).Clear();
        ShowTime(player);
        Scene destination = player.World.Scene(term.From) ?? player.World.FirstScene;
        if (player.Scene is null)
        {
            player.SetEntryPoint(destination, destination.Start);
            return;
        }
        Buffs.Give(player, FormerPrisonerBuff, player);
        player.GoTo(destination);
    }

    private static void Gamble(Player player, int bet)
    {
        if (!IsJailed(player) || RemainingSeconds(player) == 0 || bet is not (0 or 1) || !Crimes.IsNearNpcWith(player, "JailNpc"))
            return;
        if (!Purse.Change(player, Currency.TradeSilver, -player.World.Constant("GambleCost")))
        {
            Notices.Show(player, "jail_no_silver");
            return;
        }
        int outcome = Random.Shared.Next(2);
        Send(player, JailS2CMsg.JAIL_S2C_GAMBLE_RESULT, bet, outcome, outcome == bet ? SecondsPerMinute * MillisecondsPerSecond : 0);
        if (outcome == bet)
            Shorten(player, SecondsPerMinute);
    }

    /// <summary>When the player is released without a confirmation.</summary>
    private sealed class PendingRelease
    {
        public DateTimeOffset Deadline { get; set; }
    }
}
