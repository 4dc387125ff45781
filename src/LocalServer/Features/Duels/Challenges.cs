/*
 * Lets one role challenge another to a ring fight and keeps the victories on a stone. Challenge
 * stores an open Call in the challenger's own state; Answer finds it by searching all roles, takes
 * the price from the challenger and lets StartFight open a RevengeFight in a copy of the arena
 * scene. When the fight is decided, OnDecided adds a Deed to the Stone in the world's notes, which
 * SendDeeds lists and Praise raises. The revengePlayer record holds the enemies beaten since the
 * last new day; it blocks repeats and limits awards. Travellers issue and answer challenges
 * through the same requests as clients.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Duels;

/// <summary>
/// A player challenges another role, near or far. If that role accepts, both fight in the ring. The victories of players appear on a
/// stone, where players can praise them.
/// </summary>
internal sealed class Challenges : IFeature
{
    private const int PraiseCooldownId = 215;
    /// <summary>
    /// When one more victory is added, the oldest leaves the stone, and its praises no longer count
    /// for the ranking.
    /// </summary>
    private const int MaxDeeds = 30;

    /// <summary>An answer that is given at the last moment may take this long to arrive.</summary>
    private const int GraceSeconds = 5;

    // Columns of the record of enemies.
    private const int EnemyNameColumn = 1;
    private const int EnemyTimeColumn = 11;

    private static readonly TimeSpan s_praiseCooldown = TimeSpan.FromMinutes(5);

    /// <summary>The player's open challenge, and when it expires.</summary>
    private sealed class Call
    {
        /// <summary>
        /// Cleared by an answer but not by the passing of time, so readers must compare Ends as
        /// well.
        /// </summary>
        public Player? Called { get; set; }

        /// <summary>
        /// Lies GraceSeconds after the time that the client is told.
        /// </summary>
        public DateTimeOffset Ends { get; set; }
    }

    /// <summary>
    /// A copy of how a fighter looked at the time of the fight. Later changes of level or clothing
    /// don't reach it; only the name is kept current, by ReplaceName.
    /// </summary>
    private sealed class Side
    {
        public string Name { get; set; } = "";
        public int Level { get; set; }
        public int Job { get; set; }
        public int Sex { get; set; }
        public string Model { get; set; } = "";
        public string Cloth { get; set; } = "";
        public string Weapon { get; set; } = "";

        public static Side Of(Player role) => new()
        {
            Name = role.Name, Level = role.Level, Job = role.Career, Sex = role.Sex, Model = role.Get(ObjPropDefine.PropResource, ""),
            Cloth = role.Get(ObjPropDefine.PropCloth, ""), Weapon = role.Get(ObjPropDefine.PropWeapon, ""),
        };
    }

    private sealed class Deed
    {
        public string Id { get; set; } = "";
        public Side Winner { get; set; } = new();
        public Side Loser { get; set; } = new();
        public int Praises { get; set; }
    }

    /// <summary>The stone in Herongate, with the latest victory last.</summary>
    private sealed class Stone
    {
        /// <summary>
        /// Counts all deeds ever carved. It supplies their ids, and a value above 0 tells
        /// AddFirstDeeds that the stone is already in use.
        /// </summary>
        public int Carved { get; set; }
        public List<Deed> Deeds { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        void On(RevengeArenaC2SMsg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING, message, handler);

        features.OnStart(static world => AddFirstDeeds(world));
        // A role's score is the sum of praises on its victories that are still on the stone: two
        // with 3 and 4 praises give 7. Deeds are matched by name, so a renamed role would lose its
        // score without ReplaceName.
        features.Rankings.Add(RankDefine.REVENGE_ARENA_RANK, static role =>
            role.World.Notes<Stone>().Deeds.Where(deed => deed.Winner.Name == role.Name).Sum(static deed => deed.Praises));
        // After this, enemies beaten the day before can be challenged again, and the count of
        // awarded victories starts anew.
        features.OnNewDay(static player => player.Record(revengePlayer).Clear());
        On(RevengeArenaC2SMsg.RRM_REQUEST_CHALLENGE, static (player, request) => Challenge(player, request.Text()));
        On(RevengeArenaC2SMsg.RRM_REQUEST_ARENA_INFO, static (player, _) => SendDeeds(player));
        On(RevengeArenaC2SMsg.RRM_ARENA_SAY_GOOD, static (player, request) => Praise(player, request.Text()));
        // Only 1 accepts; any other number is a refusal.
        On(RevengeArenaC2SMsg.RRM_ARENA_ANSWER_CHALLENGE, static (player, request) => Answer(player, request.Int() == 1));
        On(RevengeArenaC2SMsg.RRM_ARENA_EXIT_CHALLENGE, static (player, _) =>
        {
            // The run is checked so that this message can't take a player out of any other kind of
            // run.
            if (player.Scene?.Run is RevengeFight)
                player.ReturnFromRun();
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PRISONER, PrisonerC2SMsg.PRISONER_SWITCH_POS, static (player, _) => GoToStone(player));

        // The traveller sends the same request as a client would, so all checks in Challenge apply
        // to it.
        features.Travellers.Add("challenge", static (traveller, player) => traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING,
            RevengeArenaC2SMsg.RRM_REQUEST_CHALLENGE, player.Name), Opponents.AreEquallyStrongInRing);
        features.Travellers.On(CallbackDefine.SERVER_CUSTOMMSG_REVENGE_ARENA, RevengeArenaS2CMsg.RAS_REQUEST_CHALLENGE,
            static (traveller, request) =>
            {
                // Skips the answer time, which Challenge sends ahead of the name. Without this
                // read, the next one would not get the name.
                request.Int();
                int answer = traveller.World.Role(request.Text()) is { } player && Opponents.AcceptsRingFight(traveller, player) ? 1 : 0;
                // The answer comes after a pause of 1.5 seconds, through the normal request, so
                // Answer checks everything again at that moment.
                traveller.World.After(TimeSpan.FromSeconds(1.5),
                    () => traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING, RevengeArenaC2SMsg.RRM_ARENA_ANSWER_CHALLENGE,
                        answer));
            });
    }

    /// <summary>Carves the new name of a role into the stone.</summary>
    public static void ReplaceName(Player role, string formerName)
    {
        // Winners and losers are both searched, as the role may appear on either side of several
        // deeds.
        foreach (Side side in role.World.Notes<Stone>().Deeds.SelectMany(static deed => (Side[])[deed.Winner, deed.Loser])
            .Where(side => side.Name == formerName))
            side.Name = role.Name;
    }

    private static RevengeArenaConfig ArenaRow(GameWorld world) => world.Tables.Get<RevengeArenaConfigData>().Find(1)!;

    private static void Challenge(Player player, string name)
    {
        if (player.World.Role(name) is not { } other || other == player || Prison.JailTerms.Refuses(player)
            || !CanChallenge(player) || !IsOpen(player))
            return;
        Call call = player.State<Call>();
        // Refuses a second challenge to an enemy already beaten today, and any new one while the
        // player's last is still open.
        if (player.Record(revengePlayer).Find(0, other.Name) >= 0 || (call.Called is not null && player.World.Now < call.Ends))
            return;

        // Travellers may be in a scene that isn't loaded.
        if (other.Traveller is { } row)
            player.World.Scene(row.Scene);
        // One waiting challenge is enough to make a role busy, because an answer carries no name
        // and could not be matched to one of two challengers.
        if (!Opponents.IsFree(other) || !IsOpen(other) || ChallengerOf(other) is not null)
        {
            Notices.Show(player, "challenge_busy", other.Name);
            return;
        }
        if (Friends.HasBlocked(other, player))
        {
            Notices.Show(player, "challenge_refused", other.Name);
            return;
        }
        // The items are only counted here. They are taken once the other role accepts, so a
        // refused or expired challenge costs nothing.
        if (!HasToken(player))
            return;
        // With a table value of 30, the client counts down 30000 milliseconds while the call stays
        // valid for 35 seconds.
        int seconds = ArenaRow(player.World).ChallengeAnswerTime;
        (call.Called, call.Ends) = (other, player.World.Now.AddSeconds(seconds + GraceSeconds));
        // Either side may have the other among its enemies, so the later of the two times is sent,
        // or 0 if neither has.
        long quarrelTime = Math.Max(LastQuarrelTime(player, other), LastQuarrelTime(other, player));
        Send(player, RevengeArenaS2CMsg.RAS_REQUEST_REVENGE_SUC);
        Send(other, RevengeArenaS2CMsg.RAS_REQUEST_CHALLENGE, seconds * 1000, new WideStr(player.Name), quarrelTime);
    }

    /// <summary>When the player last had a quarrel with an enemy, in Unix seconds; 0 if the other role isn't one.</summary>
    private static long LastQuarrelTime(Player player, Player other)
    {
        Record enemies = player.Record(EnemyRecordID);
        return enemies.Find(EnemyNameColumn, other.Name) is >= 0 and var row ? enemies.Get<long>(row, EnemyTimeColumn) : 0;
    }

    /// <summary>Dead players can challenge, too, before they revive.</summary>
    private static bool CanChallenge(Player player) =>
        player.IsDead ? player is { Scene.Run: null, Duel: null } && !Prison.JailTerms.IsJailed(player) : Opponents.IsFree(player);

    /// <summary>
    /// Travellers can always take part; players need the function unlocked.
    /// </summary>
    private static bool IsOpen(Player player) => player.Traveller is not null || Functions.IsUnlocked(player, "EnemyChallenge");

    /// <summary>The player's challenger. There is only one at a time, since the answer doesn't name the challenger.</summary>
    private static Player? ChallengerOf(Player player) =>
        player.World.Roles.FirstOrDefault(role => role.State<Call>().Called == player && player.World.Now <= role.State<Call>().Ends);

    private static void Answer(Player player, bool isAccepted)
    {
        // No challenger means that the call has expired or was already answered. Only a late
        // acceptance gets a message; a late refusal changes nothing.
        if (ChallengerOf(player) is not { } challenger)
        {
            if (isAccepted)
                Refusals.Note(player, Refusals.TooLate);
            return;
        }
        // Cleared before the checks below, so the challenge is used up even if the fight can't
        // start, and the challenger can call again.
        challenger.State<Call>().Called = null;
        if (!isAccepted)
            Notices.Show(challenger, "challenge_refused", player.Name);
        else if (!Opponents.IsFree(player))
        {
            Notices.Show(player, Refusals.Busy);
            Notices.Show(challenger, "challenge_busy", player.Name);
        }
        else if (!CanChallenge(challenger) || !TakeToken(challenger))
            Notices.Show(player, "challenge_busy", challenger.Name);
        else
            StartFight(challenger, player);
    }

    private static void StartFight(Player avenger, Player enemy)
    {
        // CanChallenge lets dead players through, so the challenger may have to be revived before
        // entering the ring.
        if (avenger.IsDead)
            avenger.Revive();
        new RevengeFight(avenger.World, avenger.World.OpenCopy(avenger.World.Constant("ChallengeSceneId"))!, avenger, enemy).Open();
    }

    /// <summary>Whether the player has the items that a challenge costs. Travellers don't need them.</summary>
    private static bool HasToken(Player player) =>
        player.Traveller is not null || Bag.CountOf(player, Token(player.World)) >= player.World.Constant("EnemyChallengItemNum");

    /// <summary>
    /// Called as the last condition before the fight, so the price is taken only if both sides are
    /// able to fight.
    /// </summary>
    private static bool TakeToken(Player player)
    {
        if (player.Traveller is not null)
            return true;
        int count = player.World.Constant("EnemyChallengItemNum");
        if (!Bag.TakeItems(player, Token(player.World), count))
            return false;
        // The paid price stays noted until OnDecided clears it.
        EntryCosts.Remember(player, $"{Token(player.World)}:{count}");
        return true;
    }

    private static string Token(GameWorld world) => world.Tables.Get<GameConfigData>().Find("EnemyChallengItemId")!.Value;

    private static void GoToStone(Player player)
    {
        // The first part before a comma must be the scene's number, as int.Parse throws on
        // anything else. The place within the scene comes from the named position instead.
        string[] destination = ArenaRow(player.World).PathFindURL.Split(',');
        if (player.World.Scene(int.Parse(destination[0], null)) is { } scene && Transfers.MayTravel(player, scene))
            player.GoTo(scene, player.World.PositionOf("revenge_stone"));
    }

    /// <summary>The first entries on a new stone are victories of travellers.</summary>
    private static void AddFirstDeeds(GameWorld world)
    {
        // Keeps a later start of the server from adding these deeds again.
        if (world.Notes<Stone>().Carved > 0)
            return;
        foreach ((string winner, string loser, int praises) in ((string, string, int)[])[("Ivy Sorrel", "Hale", 7),
            ("Rook", "Corin Fell", 3), ("Petra Lowe", "Marek Thorn", 5)])
        {
            // A pair is skipped if either role doesn't exist in this world.
            if (world.Role(winner) is { } first && world.Role(loser) is { } second)
                AddDeed(first, second).Praises = praises;
        }
    }

    private static Deed AddDeed(Player winner, Player loser)
    {
        Stone stone = winner.World.Notes<Stone>();
        var deed = new Deed { Id = $"{++stone.Carved}", Winner = Side.Of(winner), Loser = Side.Of(loser) };
        stone.Deeds.Add(deed);
        // New deeds go to the end, so index 0 is the oldest. The 31st deed pushes out the first,
        // and its id isn't used again.
        if (stone.Deeds.Count > MaxDeeds)
            stone.Deeds.RemoveAt(0);
        return deed;
    }

    private static void SendDeeds(Player player)
    {
        List<Deed> deeds = player.World.Notes<Stone>().Deeds;
        // Sends the number of deeds and then thirteen values for each, in the order that the
        // client expects.
        Send(player, RevengeArenaS2CMsg.RAS_REV_ARENA_LIST, [deeds.Count, .. deeds.SelectMany(static deed => (object[])
        [
            deed.Id, deed.Winner.Name, deed.Winner.Level, deed.Winner.Job, deed.Winner.Sex,
            deed.Loser.Name, deed.Loser.Level, deed.Loser.Job, deed.Loser.Sex,
            deed.Loser.Model, deed.Loser.Cloth, deed.Loser.Weapon, deed.Praises,
        ])]);
    }

    private static void Praise(Player player, string id)
    {
        const string award = "Item1010001:1";

        // The award is given last, so a running cooldown or an unknown deed gives nothing. If the
        // award can't be given, neither the praise nor the cooldown counts.
        if (Cooldowns.Refuses(player, PraiseCooldownId)
            || player.World.Notes<Stone>().Deeds.Find(deed => deed.Id == id) is not { } deed || !Awards.TryGive(player, award))
            return;
        deed.Praises++;
        Cooldowns.Start(player, PraiseCooldownId, s_praiseCooldown);
        Send(player, RevengeArenaS2CMsg.RAS_REV_SAY_GOOD, award);
    }

    private static void Send(Player player, RevengeArenaS2CMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_REVENGE_ARENA, [message, .. values]);

    /// <summary>The avenger is on the first side. Travellers are represented by their doubles.</summary>
    private sealed class RevengeFight(GameWorld world, Scene scene, Player avenger, Player enemy)
        : RingFight(world, scene, TimeSpan.FromSeconds(8), TimeSpan.FromMinutes(3))
    {
        /// <summary>
        /// Empty until OnDecided finds a winner; SendEnd passes it to the client.
        /// </summary>
        private string _winner = "";

        public void Open()
        {
            // False sorts before true, so players join before the doubles of travellers. If a
            // traveller challenges a player, side 2 is therefore set up first; the side numbers
            // themselves don't change.
            foreach ((Player fighter, int side) in new[] { (avenger, 1), (enemy, 2) }
                .OrderBy(static entry => entry.Item1.Traveller is not null))
            {
                if (fighter.Traveller is null)
                    Join(fighter, side);
                else
                    EnlistDouble(Opponents.ScaleForRing(fighter, fighter == enemy ? avenger : enemy), side);
            }
        }

        protected override void OnDecided()
        {
            EntryCosts.Clear(avenger);
            // Stays empty if the ranking has nobody on the winning side.
            _winner = Ranking.FirstOrDefault(score => score.Side == Winner)?.Player.Name ?? "";
            bool isAvenged = _winner == avenger.Name;
            (Player winner, Player loser) = isAvenged ? (avenger, enemy) : (enemy, avenger);
            // With no winner, isAvenged is false and the enemy is taken as the winner, but the
            // names then differ and the method ends. Victories of travellers aren't carved either.
            if (_winner != winner.Name || winner.Traveller is not null)
                return;

            AddDeed(winner, loser);
            if (!isAvenged)
                return;
            // Recorded before the count below, so this victory is included. With a limit of 3, the
            // third victory of the day still brings the award and the fourth doesn't.
            avenger.Record(revengePlayer).Put(enemy.Name);
            DailyProgress.CountActivity(avenger, ActivityKind.DAILY_ACTIVITY_TYPE_REVENGE_ARENA);
            if (avenger.Record(revengePlayer).Count <= World.Constant("RevengeAwardTimes"))
                Awards.Give(avenger, ArenaRow(World).RevengeWinReward, "letter_award");
        }

        /// <summary>
        /// The avenger's five values always come before the enemy's, whichever of the two receives
        /// the message.
        /// </summary>
        protected override void SendCountdown(Player player, int seconds) =>
            Send(player, RevengeArenaS2CMsg.RAS_FIGHT_READY, [seconds * 1000, .. Appearance(avenger), .. Appearance(enemy)]);

        protected override void SendFightStart(Player player, int seconds) =>
            Send(player, RevengeArenaS2CMsg.RAS_FIGHT_START, seconds * 1000);

        protected override void SendEnd(Player player) =>
            Send(player, RevengeArenaS2CMsg.RAS_FIGHT_END, new WideStr(_winner), 0, new WideStr(avenger.Name));

        private static object[] Appearance(Player role)
            => [new WideStr(role.Name), role.Sex,
                role.Get(ObjPropDefine.PropResource, ""), role.Get(ObjPropDefine.PropCloth, ""), role.Get(ObjPropDefine.PropWeapon, "")];
    }
}
