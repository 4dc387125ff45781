using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Prison;

/// <summary>
/// The jail: a yard with a wall, a warden and some dice. Time runs on while somebody is away, and nothing leads out but its end. Winning at
/// dice takes a minute off.
/// </summary>
[SavedAs("Yard")]
public sealed class JailTerms : IFeature
{
    private const int GuiltPerMinute = 10;
    private const int MostMinutes = 10;
    private const int Minute = 60;
    private const int MinutesOfBounty = 3;
    private const int Thousand = 1000;
    private const int SecondsColumn = 2;

    /// <summary>What prisoners are told who want to do something else.</summary>
    internal const string NotInJail = "jail_not_here";

    /// <summary>What everybody bears for a while who has sat here. Soap washes it off.</summary>
    private const string Stain = "Buff_Prisoner_01";

    /// <summary>For how long the warden waits for an answer.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(10);

    /// <summary>Why, and for how long.</summary>
    private sealed class Term
    {
        /// <summary>Seconds to which he has been sentenced, before he gets there.</summary>
        public int Due { get; set; }
        public JailReason Reason { get; set; }

        /// <summary>0 for a free man.</summary>
        public long Until { get; set; }

        /// <summary>What he has paid for when he gets out.</summary>
        public int Guilt { get; set; }

        /// <summary>The scene from which he came.</summary>
        public int From { get; set; }
        public bool IsTold { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnEntering(static player =>
        {
            Term term = player.Notes<Term>();
            term.Until = player.World.ClampTime(term.Until, Reasons(player).Rows.Sum(static row => (int)row[SecondsColumn]));
            if (term.Until > 0 && Left(player) == 0)
                Free(player);
            else
                ShowTime(player);
        });
        features.OnChanged(ObjPropDefine.PropDead, static player =>
        {
            // He gets up first, wherever that is.
            if (!player.IsDead)
                player.World.After(TimeSpan.Zero, () => Lock(player));
        });
        features.OnSceneLoaded(static player =>
        {
            Lock(player);
            Term term = player.Notes<Term>();
            if (!IsJailed(player) || term.IsTold)
                return;
            term.IsTold = true;
            Tell(player, JailS2CMsg.JAIL_S2C_START_BE_JAIL, term.Reason);
        });
        features.OnStart(static world => world.Every(TimeSpan.FromSeconds(1), () =>
        {
            foreach (Player player in world.Players)
                Watch(player);
            return true;
        }));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_JAIL, JailC2SMsg.JAIL_C2S_BEGIN_GAMBLE, static (player, request) =>
        {
            request.Int();
            Gamble(player, request.Int());
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_JAIL, JailC2SMsg.JAIL_C2S_CONFIRM_LEAVE_JAIL, static (player, _) =>
        {
            if (IsJailed(player) && Left(player) == 0)
                Free(player);
        });
        features.OnCommand("jail", "jail 5            locks him up for so many minutes; jail 0 lets him out", static (player, words) =>
        {
            int minutes = int.Parse(words[0], null);
            if (minutes == 0 && IsJailed(player))
                Free(player);
            if (minutes == 0)
                return "He is free.";
            Sentence(player, minutes * Minute, JailReason.JR_FORCE_JAIL, JailPunishType.JPT_CRIME_STATE, "");
            Lock(player);
            return "Off he goes.";
        });
    }

    public static bool IsJailed(Player player) => EndTimeOf(player) > 0;

    /// <summary>Whether he can't do something because he sits in jail, which he is told.</summary>
    public static bool Refuses(Player player)
    {
        if (!IsJailed(player))
            return false;
        Notices.Show(player, NotInJail);
        return true;
    }

    /// <summary>For what he has done: a minute for each murder.</summary>
    public static void SentenceCriminal(Player player, int guilt)
    {
        int minutes = Math.Min(guilt / GuiltPerMinute, MostMinutes);
        player.Notes<Term>().Guilt = minutes * GuiltPerMinute;
        Sentence(player, minutes * Minute, JailReason.JR_DEAD_JAIL, JailPunishType.JPT_CRIME_STATE, "");
    }

    /// <summary>For having fallen to a hunter.</summary>
    public static void SentenceHunted(Player player, Player hunter)
    {
        if (player.Traveller is null)
            Sentence(player, MinutesOfBounty * Minute, JailReason.JR_OFFER_REWARD_JAIL, JailPunishType.JPT_OFFER_REWARD, hunter.Name);
    }

    /// <summary>Somebody has pleaded for him, whether he is there or not.</summary>
    public static void Shorten(Player player, int seconds)
    {
        if (!IsJailed(player))
            return;
        player.Notes<Term>().Until -= seconds;
        ShowTime(player);
    }

    /// <summary>He has bought off so much guilt here: he needn't sit for it any more, nor is it taken off again when he gets out.</summary>
    public static void ReduceGuilt(Player player, int guilt)
    {
        Term term = player.Notes<Term>();
        term.Guilt = Math.Max(0, term.Guilt - guilt);
        Shorten(player, guilt * Minute / GuiltPerMinute);
    }

    public static long EndTimeOf(Player player) => player.SavedNotes.Read<Term>().Until;

    private static void Tell(Player player, JailS2CMsg subMessage, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_JAIL, [subMessage, .. values]);

    private static int Left(Player player) => (int)Math.Clamp(EndTimeOf(player) - player.World.UnixTime, 0, int.MaxValue / Thousand);

    private static void ShowTime(Player player) => player.Set(ObjPropDefine.InJailTime, Left(player) * Thousand);

    private static Record Reasons(Player player) => player.Record(DataViewRecordNameDefine.JailPunishRec);

    private static void Sentence(Player player, int seconds, JailReason reason, JailPunishType type, string name)
    {
        Term term = player.Notes<Term>();
        Reasons(player).Add((int)type, name, seconds, (player.World.UnixTime * Thousand) + Reasons(player).Count);
        if (IsJailed(player))
        {
            Shorten(player, -seconds);
            return;
        }
        term.Due += seconds;
        term.Reason = reason;
    }

    /// <summary>Leads him there: as soon as he is sentenced, and again if he got out in any way but the one.</summary>
    private static void Lock(Player player)
    {
        Term term = player.Notes<Term>();
        if (player is not { IsDead: false, Scene.Run: null } || player.World.Scene(player.World.Constant("JailScene")) is not { } yard
            || (term.Due == 0 && (!IsJailed(player) || player.Scene == yard)))
            return;
        if (term.Due > 0)
            (term.Until, term.Due, term.From, term.IsTold) = (player.World.UnixTime + term.Due, 0, player.Scene!.Number, false);
        ShowTime(player);
        player.GoTo(yard);
    }

    /// <summary>The warden opens as soon as the time is over, and doesn't wait for ever.</summary>
    private static void Watch(Player player)
    {
        if (!IsJailed(player) || !player.HasLoadedScene || Left(player) > 0)
            return;
        Door door = player.State<Door>();
        if (door.Closes == default)
        {
            door.Closes = player.World.Now + s_patience + TimeSpan.FromSeconds(2);
            ShowTime(player);
            Tell(player, JailS2CMsg.JAIL_S2C_LEAVE_JAIL, (int)s_patience.TotalMilliseconds);
        }
        else if (player.World.Now >= door.Closes)
        {
            Free(player);
        }
    }

    private static void Free(Player player)
    {
        Term term = player.Notes<Term>();
        Crimes.SetGuilt(player, Crimes.GuiltOf(player) - term.Guilt);
        (term.Until, term.Guilt) = (0, 0);
        player.State<Door>().Closes = default;
        Reasons(player).Clear();
        ShowTime(player);
        Scene home = player.World.Scene(term.From) ?? player.World.FirstScene;
        if (player.Scene is null)
        {
            player.SetEntryPoint(home, home.Start);
            return;
        }
        Buffs.Give(player, Stain, player);
        player.GoTo(home);
    }

    private static void Gamble(Player player, int bet)
    {
        if (!IsJailed(player) || Left(player) == 0 || bet is not (0 or 1) || !Crimes.IsNearNpcWith(player, "JailNpc"))
            return;
        if (!Purse.Change(player, Currency.TradeSilver, -player.World.Constant("GambleCost")))
        {
            Notices.Show(player, "jail_no_silver");
            return;
        }
        int outcome = Random.Shared.Next(2);
        Tell(player, JailS2CMsg.JAIL_S2C_GAMBLE_RESULT, bet, outcome, outcome == bet ? Minute * Thousand : 0);
        if (outcome == bet)
            Shorten(player, Minute);
    }

    /// <summary>Until when the warden holds it open.</summary>
    private sealed class Door
    {
        public DateTimeOffset Closes { get; set; }
    }
}
