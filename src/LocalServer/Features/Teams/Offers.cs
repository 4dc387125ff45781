using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>Errands against the clock: bandits wait for whoever comes to the place, and must be beaten in time.</summary>
internal sealed class Offers : IFeature
{
    private const int Seconds = 180;
    private const int Succeeded = 1;
    private const float Distance = 14;

    /// <summary>The quest that leads to the place.</summary>
    private const int WayThere = 501;

    private static readonly TimeSpan s_breath = TimeSpan.FromSeconds(10);

    // The one row of the errand that goes on while nobody plays the role.
    private const int LevelColumn = 0;
    private const int RateColumn = 2;
    private const int ModeColumn = 3;
    private const int LeftColumn = 4;
    private const long ExperienceAnHour = 120;
    private const double MostHours = 12;

    /// <summary>What the role looks for meanwhile.</summary>
    private enum Mode
    {
        Experience = 0,
        Equipment = 1,
        Stones = 2,
    }

    private sealed class Errand
    {
        /// <summary>The one for which the player is on his way; 0 for none.</summary>
        public int Next { get; set; }

        public Round? Round { get; set; }
    }

    /// <summary>An errand that goes on, and all who have a part in it; the first one has set out for it.</summary>
    private sealed record Round(IntimacyOfferTpl Row, DateTimeOffset Start, List<Player> Company)
    {
        public List<Body> Foes { get; } = [];
    }

    /// <summary>The errands that have paid, and the day of the last one.</summary>
    private sealed class Earnings
    {
        public HashSet<int> Errands { get; set; } = [];
        public int Day { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(player =>
        {
            player.Set(ObjPropDefine.IntimacyOfferLevel, 0);
            player.Set(ObjPropDefine.IntimacyOfferContinue, 0);
            player.Set(ObjPropDefine.TeamOfferID, 0);
        });
        features.OnArriving(static player =>
        {
            player.Set(ObjPropDefine.TeamOfferID, 0);
            player.State<Errand>().Next = 0;
            Quests.Quests.Withdraw(player, WayThere);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_LAUNCH,
            static (player, request) => SetOut(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_ENTRY_GROUP,
            static (player, _) => Begin(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_ENTRY_LEAVE,
            static (player, _) => End(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_CONTINUE,
            static (player, request) => player.Set(ObjPropDefine.IntimacyOfferContinue, request.Int() == 1));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_OFFLINETYPE, Choose);
        features.OnReady(ComeBack);
        features.OnLeaving(static player =>
        {
            End(player);
            // Who left again before he was all there has been away since the first time.
            if (Away(player) is { Count: > 0 } away && away.Get<double>(0, LeftColumn) == 0)
                away.Set(0, LeftColumn, Now(player));
        });
        features.OnKill(Count);
    }

    private static double Now(Player player) => player.World.Seconds;

    private static Record Away(Player player) => player.Record(DataViewRecordNameDefine.IntimacyOfferOffLineRecordName);

    private static void Choose(Player player, Request request)
    {
        int mode = request.Int();
        if (Away(player) is { Count: > 0 } away && Enum.IsDefined((Mode)mode))
            away.Set(0, ModeColumn, mode);
    }

    /// <summary>Brings what the role has found while its player was away.</summary>
    private static void ComeBack(Player player)
    {
        if (Away(player) is not { Count: > 0 } away || away.Get<double>(0, LeftColumn) is not (> 0 and var left))
            return;
        away.Set(0, LeftColumn, 0d);
        double hours = Math.Clamp((Now(player) - left) / 3600, 0, MostHours);
        var mode = (Mode)away.Get<int>(0, ModeColumn);
        if (mode == Mode.Experience)
            Fights.Experience.Gain(player, (long)(away.Get<long>(0, RateColumn) * hours));
        else if (hours >= 1)
            Bag.Give(player, mode == Mode.Stones ? "Item2010001" : $"Equip{player.Job}105001", mode == Mode.Stones ? (int)hours : 1);
    }

    /// <summary>The highest errand goes on while nobody plays the role.</summary>
    private static void Keep(Player player, int level)
    {
        Record away = Away(player);
        if (away.Count == 0)
            away.Add(level, 0, ExperienceAnHour * level, (int)Mode.Experience, 0d);
        else if (away.Get<int>(0, LevelColumn) < level)
        {
            away.Set(0, LevelColumn, level);
            away.Set(0, RateColumn, ExperienceAnHour * level);
        }
    }

    private static void SetOut(Player player, int level)
    {
        Errand errand = player.State<Errand>();
        if (player.IsDead || errand.Round is not null || level > player.Get(ObjPropDefine.IntimacyOfferLevel, 0) + 1
            || player.World.Tables.Get<IntimacyOfferData>().Find(level) is null)
            return;
        errand.Next = level;
        Quests.Quests.Entrust(player, WayThere);
    }

    /// <summary>Whoever of his team is near has a part in it.</summary>
    private static void Begin(Player player)
    {
        Errand errand = player.State<Errand>();
        if (player.IsDead || errand.Round is not null || player.World.Tables.Get<IntimacyOfferData>().Find(errand.Next) is not { } row
            || !Quests.Quests.IsAt(player, player.World.Tables.Get<TaskData>().Find(WayThere)!.NpcList))
            return;
        errand.Next = 0;
        Place place = player.Place;
        var round = new Round(row, player.World.Now,
            [player, .. Teams.Beside(player, place).Where(static one => one.State<Errand>().Round is null)]);
        for (int i = 0; i <= row.Level; i++)
        {
            var bandit = (Monster)player.World.Summon("bandit", player.Scene!, place with
            {
                X = place.X + MathF.Sin(place.Facing + (i - row.Level / 2f) * 0.4f) * Distance,
                Z = place.Z + MathF.Cos(place.Facing + (i - row.Level / 2f) * 0.4f) * Distance,
            });
            bandit.Grow(row.MonsterLevel);
            round.Foes.Add(bandit);
        }
        foreach (Player one in round.Company)
        {
            one.State<Errand>().Round = round;
            one.Set(ObjPropDefine.TeamOfferID, row.ID);
            one.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAMOFFER,
                S2CIntimacyOfferSubMsg.S2C_INTIMACYOFFER_SUB_MSG_COUNTDOWN, Seconds * 1000, row.ID);
        }
        player.World.After(TimeSpan.FromSeconds(Seconds), () =>
        {
            foreach (Player one in round.Company.ToArray())
            {
                one.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAMOFFER, S2CIntimacyOfferSubMsg.S2C_INTIMACYOFFER_SUB_MSG_RESULT, 0);
                End(one);
            }
        });
    }

    /// <summary>Whoever has struck the last blow, a beaten bandit is beaten.</summary>
    private static void Count(Player killer, Monster monster)
    {
        if (killer.World.Players
            .Select(static one => one.State<Errand>().Round)
            .FirstOrDefault(round => round?.Foes.Remove(monster) == true) is not { Foes.Count: 0 } round)
            return;
        Player first = round.Company[0];
        Affection.AddSharedPoints(Teams.Of(first)?.Players ?? [], Affection.ErrandPoints);
        Plans.CountTogether(Teams.Of(first)?.Players ?? [], static plan => plan.Errands++);
        foreach (Player one in round.Company.ToArray())
            Succeed(one, round);
        first.World.After(s_breath, () =>
        {
            // The player may choose until then, also another errand, or a dungeon: there he would stand still, and look for the way.
            if (first.Scene is { Run: null } && first.State<Errand>() is { Next: 0, Round: null }
                && first.Get(ObjPropDefine.IntimacyOfferContinue, 0) == 1)
                SetOut(first, round.Row.ID + 1);
        });
    }

    private static void Succeed(Player player, Round round)
    {
        IntimacyOfferTpl row = round.Row;

        // A new one pays, and one each day; all others only teach.
        Earnings earnings = player.Notes<Earnings>();
        string awards = earnings.Errands.Add(row.ID) || earnings.Day != player.World.Today ? row.Award : "";
        earnings.Day = player.World.Today;
        Awards.Give(player, awards, "letter_award");
        Fights.Experience.Gain(player, row.Experience);
        player.Set(ObjPropDefine.IntimacyOfferLevel, Math.Max(row.ID, player.Get(ObjPropDefine.IntimacyOfferLevel, 0)));
        Keep(player, row.ID);
        Days.Done(player, ActivityKind.DAILY_ACTIVITY_TYPE_TEAM_OFFER);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAMOFFER,
            S2CIntimacyOfferSubMsg.S2C_INTIMACYOFFER_SUB_MSG_RESULT, Succeeded,
            (int)(player.World.Now - round.Start).TotalSeconds, (long)row.Experience, awards);
        End(player);
    }

    /// <summary>Clients say that they leave whenever they come into a scene; most of the time there is nothing to leave.</summary>
    private static void End(Player player)
    {
        Errand errand = player.State<Errand>();
        if (errand.Round is not { } round)
            return;
        errand.Round = null;
        round.Company.Remove(player);
        Quests.Quests.Withdraw(player, WayThere);
        if (round.Company.Count == 0)
            foreach (Body foe in round.Foes)
                foe.Scene?.Remove(foe);
        player.Set(ObjPropDefine.TeamOfferID, 0);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAMOFFER, S2CIntimacyOfferSubMsg.S2C_INTIMACYOFFER_SUB_MSG_END);
    }
}
