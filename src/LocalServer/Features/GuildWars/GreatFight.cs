/*
 * Runs one battle of two guilds through the hooks that it overrides from Battle, and answers the
 * requests of clients in it. OnStageStart fills _buildings and _lanterns, which the other methods
 * then read, so it has to run first. Sides are numbered 1 and 2: a guild's side is its index in
 * _sideGuilds plus one, and 3 - side is its enemy. OnSecond keeps lanterns and maps up to date,
 * while OnDeath and OnBuildingLost announce losses and offer auras. At the end OnRanked records
 * results, hands out awards and calls onOver, which gives control back to the owner of the battle.
 */
using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.GuildWars;

/// <summary>A battle of two guilds on three roads. Each guild has two towers on each road, and a single hall behind them.</summary>
/// <param name="guilds">The guilds that have signed up, and the members in their groups. A single guild fights travellers of another
/// server.</param>
/// <param name="onOver">Called at the end.</param>
internal sealed class GreatFight(GameWorld world, Scene scene, IReadOnlyDictionary<string, Player[]> guilds, Action onOver)
    : Battle(world, scene, TimeSpan.FromSeconds(30), TimeSpan.FromMinutes(11))
{
    /// <summary>
    /// Stands in for the guild of a side that has none. It is also looked up among the guilds that
    /// signed up, where a missing name just gives no travellers.
    /// </summary>
    private const string OtherServerGuild = "Iron Crane";
    private const int SoldiersPerSide = 10;
    private const int PointsPerBuilding = 20;
    private const int MaxAuras = 4;
    /// <summary>
    /// Multiplied by HighestLevel: at level 50, a tower has 50 * 1600 = 80,000 health and a hall 50
    /// * 4000 = 200,000.
    /// </summary>
    private const int TowerHealthPerLevel = 1600;
    private const int HallHealthPerLevel = 4000;
    /// <summary>
    /// Rows with this ID or a higher one are halls. They get more health, soldiers attack them
    /// last, and the loss of one ends the battle.
    /// </summary>
    private const int FirstHallId = 13;
    /// <summary>
    /// Positions are sent as whole tenths of a metre, so 12.5 becomes 125.
    /// </summary>
    private const int UnitsPerMetre = 10;
    private const float LanternRange = 2.5f;

    /// <summary>After this many victories in a row, a player's defeat is announced as the end of a streak.</summary>
    private const int LongStreak = 3;

    /// <summary>
    /// This class only reports the number to the fallen player and times nothing by it.
    /// </summary>
    private const int ReviveSeconds = 8;

    private static readonly TimeSpan s_orderDuration = TimeSpan.FromSeconds(60);
    private static readonly TimeSpan s_mapClickInterval = TimeSpan.FromSeconds(3);

    /// <summary>
    /// Fallen buildings stay in here and are told apart by IsDead, so clients still hear of them as
    /// down.
    /// </summary>
    private readonly Dictionary<Building, GVGBuildingTpl> _buildings = [];
    /// <summary>
    /// The latest order of each side. Expired ones aren't removed; DestinationOf compares the time
    /// when it reads them.
    /// </summary>
    private readonly Dictionary<int, (bool IsAttack, DateTimeOffset Until)> _orders = [];
    /// <summary>
    /// The auras that a player may choose from, kept until the player answers. Another death
    /// replaces an offer that is still open.
    /// </summary>
    private readonly Dictionary<Player, string[]> _offers = [];
    /// <summary>
    /// When a player's next click on the map will be passed on. A player without an entry gets the
    /// earliest possible time, so the first click passes.
    /// </summary>
    private readonly Dictionary<Player, DateTimeOffset> _nextMapClicks = [];

    /// <summary>The lanterns that give buffs, and when a used one respawns.</summary>
    private readonly Dictionary<GVGBuffTpl, (Entity? Lantern, DateTimeOffset RespawnsAt)> _lanterns = [];

    /// <summary>
    /// Guilds with players in their groups precede those with only travellers. Offline players count, too, since they may come later.
    /// </summary>
    private readonly List<string> _sideGuilds = [.. guilds
        .OrderByDescending(guild => (guild.Value.Count(static member => member.IsOnline),
            guild.Value.Count(static member => member.Traveller is null), world.Players.Count(player => player.Guild == guild.Key)))
        .Take(2).Select(static guild => guild.Key)];

    /// <summary>The fighters that clients show on their maps.</summary>
    private Player[] _onMap = [];

    /// <summary>
    /// Counts the calls of OnSecond, so that positions go out at every other one.
    /// </summary>
    private int _secondCount;
    private bool _isBeginAnnounced;

    /// <summary>
    /// OnDeath also sends the value for a kill to the killer's client.
    /// </summary>
    protected override (int Kill, int Help) PointValues => (5, 2);

    /// <summary>The bonuses of the auras that a player has chosen.</summary>
    public static IEnumerable<PropPackNew> AuraBonuses(Player player) =>
        player.Get(ObjPropDefine.PropGVGGloryAura, "").Split(',').Select(static id => id switch
        {
            "aura_attack_1" => new PropPackNew { AttackRate = 8 },
            "aura_attack_2" => new PropPackNew { AttackRate = 15 },
            "aura_defend_1" => new PropPackNew { DefendRate = 10 },
            "aura_defend_2" => new PropPackNew { DefendRate = 20 },
            "aura_life_1" => new PropPackNew { HPRate = 10 },
            "aura_life_2" => new PropPackNew { HPRate = 20 },
            "aura_luck_1" => new PropPackNew { CritRate = 5 },
            "aura_luck_2" => new PropPackNew { CritRate = 10 },
            _ => null,
        }).OfType<PropPackNew>();

    /// <summary>Only members of two guilds can join. While a side has no guild yet, it gets that of the next player.</summary>
    public override int SideFor(Player player)
    {
        // Without this check, the empty name could take a free side, and all players without a
        // guild would share it.
        if (player.Guild.Length == 0)
            return -1;
        // Asking for a side can therefore take one. Guilds are never removed from the list, so the
        // sides stay fixed once both are taken.
        if (!_sideGuilds.Contains(player.Guild) && _sideGuilds.Count < 2)
            _sideGuilds.Add(player.Guild);
        // Index 0 becomes side 1 and index 1 side 2. A third guild isn't in the list and gets -1.
        return _sideGuilds.IndexOf(player.Guild) is >= 0 and var index ? index + 1 : -1;
    }

    /// <summary>
    /// The kind of message is read first and its arguments after it, in the order in which the
    /// client wrote them. Requests whose condition fails match no case and are dropped without a
    /// reply.
    /// </summary>
    public void Answer(Player player, Request request)
    {
        // Only players with a score in this battle are heard, because orders and clicks go to the
        // side in that score.
        if (ScoreOf(player) is not { } score)
            return;
        switch ((C2S_GVGLogic_SubMsg)request.Int())
        {
            case C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_AURA:
                ChooseAura(player, request.Text());
                break;
            case C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_REQ_GAME_DATA:
                TellState(player);
                break;
            // Smaller positions rank higher. A player without a position counts as 10.
            case C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_BATTLE_ORDER
                when player.Get(ObjPropDefine.PropGuildPosition, 10) <= World.Constant("GCFLockAdjustPos"):
                bool isAttack = request.Text() == "GCF_Attack";
                // Replaces the side's former order and starts its minute anew. Any text but
                // GCF_Attack has been taken as an order to go back.
                _orders[score.Side] = (isAttack, World.Now + s_orderDuration);
                SendSide(score.Side, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_ORDER, isAttack ? "GCF_Attack" : "GCF_Back");
                break;
            // The text has to be the key of a building that still stands, so teammates don't
            // receive arbitrary text. The interval keeps one player from flooding them.
            case C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_MAP_CLICK
                when request.Text() is var buildingKey && _buildings.Any(pair => BuildingKey(pair.Value) == buildingKey && !pair.Key.IsDead)
                    && World.Now >= _nextMapClicks.GetValueOrDefault(player):
                _nextMapClicks[player] = World.Now + s_mapClickInterval;
                SendSide(score.Side, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_CLICK, buildingKey);
                break;
            case C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_LEAVE_ROOM:
                player.ReturnFromRun();
                break;
        }
    }

    /// <summary>
    /// A standing building weighs as much as 1000 points. Five buildings and 340 points give 5340,
    /// which beats four buildings and 900 points with 4900.
    /// </summary>
    protected override int FinalScore(int side) =>
        (_buildings.Count(pair => pair.Value.Camp == side && !pair.Key.IsDead) * 1000) + PointsOf(side);

    /// <summary>If nobody has come, chance decides, weighted by the power of the guilds, as in wars for cities.</summary>
    protected override int FindLeadingSide()
    {
        // Chance is used only if there is no ranking and both sides have a guild; otherwise the
        // base class decides.
        if (Ranking.Any() || _sideGuilds.Count < 2)
            return base.FindLeadingSide();
        // A guild that can't be found has a power of 0.
        double[] powers = [.. _sideGuilds.Select(guild => (double)(GuildBook.Find(World, guild)?.Power(World) ?? 0))];
        // With powers of 300 and 100, the draw lies between 0 and 400 and is below 300 in three of
        // four cases, so side 1 leads with a chance of 75%. If both powers are 0, the comparison
        // fails and side 2 leads.
        return Random.Shared.NextDouble() * powers.Sum() < powers[0] ? 1 : 2;
    }

    protected override void OnStageStart(int stage)
    {
        foreach (GVGBuildingTpl row in World.Tables.Get<GVGBuildingData>().GetAll())
        {
            // The table gives only X and Z; the rest of the position is taken from the start of
            // the building's side.
            Position position = StartPositionOf(row.Camp) with { X = row.PosX, Z = row.PosZ };
            Building building =
                World.AddBuilding(row.NpcID, Scene, position,
                    HighestLevel * (row.ID >= FirstHallId ? HallHealthPerLevel : TowerHealthPerLevel));
            building.SetOwner(row.Camp, 0);
            // OnBuildingLost looks buildings up directly and would throw for one that isn't
            // registered here.
            _buildings.Add(building, row);
            WarnOwners(building, player => Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_BE_ATTACTED, row.ID));
        }
        foreach (GVGBuffTpl row in World.Tables.Get<GVGBuffData>().GetAll())
            SpawnLantern(row);
        foreach (int side in (int[])[1, 2])
        {
            // Side 1 is at index 0. A side that no guild has taken yet fights under the other
            // server's name.
            string guild = _sideGuilds.ElementAtOrDefault(side - 1) ?? OtherServerGuild;
            // The destination is passed as a function, since it changes with orders and fallen
            // buildings. A guild that got its side in SideFor without having signed up has no
            // entry in guilds and brings no travellers.
            AddSoldiers(side, SoldiersPerSide, HighestLevel, number => DestinationOf(side, number), guild,
                [.. guilds.GetValueOrDefault(guild, []).Where(static player => player.Traveller is not null)]);
        }
    }

    /// <summary>
    /// A client that loads the scene, perhaps not for the first time, gets the whole state. An
    /// unanswered offer is sent again, as it would otherwise be lost to the player.
    /// </summary>
    protected internal override void OnSceneLoaded(Player player)
    {
        TellState(player);
        SendOffer(player);
    }

    protected override void OnSecond()
    {
        if (HasBegun)
            UpdateLanterns();
        // The flag makes this happen once, at the first call after the beginning, so that clients
        // switch to the time that is left of the fight.
        if (HasBegun && !_isBeginAnnounced)
        {
            _isBeginAnnounced = true;
            foreach (Player player in Scene.Players)
                TellTime(player);
        }
        // The count is raised before the test, so the second, fourth and sixth calls go on.
        if (++_secondCount % 2 != 0)
            return;

        // Clients only remove the dead from their maps, so players who have left are sent as dead.
        Player[] fighters = [.. Scene.Entities.OfType<Player>()];
        // Three values for each player: the id, then the side with bit 16 set for the dead, then X
        // in the upper and Z in the lower 16 bits. A dead player of side 2 gives 65536 + 2 =
        // 65538. X = 12.5 and Z = -4.5 become 125 and -45, packed as 125 * 65536 + 65491 =
        // 8,257,491. Without the cast to ushort, the sign of a negative Z would overwrite X.
        object[] values = [.. fighters.Union(_onMap).SelectMany(player => (object[])
        [
            $"{player.Id}",
            ((player.IsDead || player.Scene != Scene ? 1 : 0) << 16) | player.Get(ObjPropDefine.PropCamp, 0),
            ((short)(player.Position.X * UnitsPerMetre) << 16) | (ushort)(short)(player.Position.Z * UnitsPerMetre),
        ])];
        // Replaced only after the values are built, since these need the former list. A player who
        // has left is in neither list next time, and so is sent as dead just once.
        _onMap = fighters;
        foreach (Player player in Scene.Players)
            Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_PLAYER, values);
    }

    /// <summary>
    /// A building can fall without an attacker who gets credit. Then there are no points and no
    /// announcement, but the loss of a hall still decides the battle.
    /// </summary>
    protected override void OnBuildingLost(Building building, BattleScore? attacker)
    {
        attacker?.Points += PointsPerBuilding;
        if (attacker is not null)
        {
            TellDefeat(GVGKillPrompts.GVG_KILL_PROMPT_DESTORY, attacker.Player, _buildings[building].Camp, _buildings[building].NpcID);
            Send(attacker.Player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_ADDSCORE, PointsPerBuilding);
        }
        foreach (Player player in Scene.Players)
            TellBuildings(player);
        // The other side wins at once: if the hall of side 1 falls, 3 - 1 = 2 wins. The loss of a
        // tower only changes the scores.
        if (_buildings[building].ID >= FirstHallId)
            Win(3 - _buildings[building].Camp);
    }

    protected override void OnDeath(Fighter victim, Fighter? attacker)
    {
        // Read before the call of the base method, which may change the scores, so the
        // announcement uses the streak that the victim had when falling.
        int streak = victim is Player loser && ScoreOf(loser) is { } lost ? lost.Streak : 0;
        base.OnDeath(victim, attacker);
        if (victim is not Player fallen)
            return;

        // Fights between soldiers aren't announced: there are too many.
        if (attacker?.CreditedPlayer is { } killer && (killer.IsOnline || fallen.IsOnline))
        {
            // A streak of 0 to 2 gives an ordinary kill message, one of 3 or more the message
            // about its end.
            TellDefeat(streak < LongStreak ? GVGKillPrompts.GVG_KILL_PROMPT_KILL : GVGKillPrompts.GVG_KILL_PROMPT_END,
                killer, fallen.Get(ObjPropDefine.PropCamp, 0), fallen.Name, isPlayer: true);
            Send(killer, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_ADDSCORE, PointValues.Kill);
        }
        // The kills of a whole side are part of this message, so one death concerns everyone.
        foreach (Player player in Scene.Players)
            TellScores(player);
        // What follows is for a client: the time to revive and the choice of auras.
        if (!fallen.IsOnline)
            return;
        Send(fallen, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_PLAYER_REVIVE_TIME, ReviveSeconds);
        string[] chosen = ChosenAuras(fallen);
        // With four auras there are no more offers. Others get up to two that they lack. Shuffling
        // before DistinctBy makes both the aura kept from each group and the pair of groups
        // random. Only the chosen auras themselves are left out, not others of their groups.
        if (chosen.Length >= MaxAuras)
            return;
        // The offered auras are of different groups.
        _offers[fallen] =
        [
            .. World.Tables.Get<GloryAuraConfigData>().GetAll().Where(aura => !chosen.Contains(aura.ID))
                .OrderBy(static _ => Random.Shared.Next()).DistinctBy(static aura => aura.Group)
                .Take(2).Select(static aura => aura.ID),
        ];
        SendOffer(fallen);
    }

    /// <summary>
    /// Auras and buffs are taken away before the recalculation, or the attributes would still
    /// contain them outside the battle.
    /// </summary>
    protected internal override void OnLeave(Player player)
    {
        player.Set(ObjPropDefine.PropGVGGloryAura, "");
        RemoveLanternBuffs(player);
        Attributes.Recalculate(player);
        base.OnLeave(player);
    }

    protected override void OnRanked(IReadOnlyList<BattleScore> ranks)
    {
        // A side without a guild has no standing to update.
        foreach (int side in (int[])[1, 2])
            if (_sideGuilds.ElementAtOrDefault(side - 1) is { } guild)
                RecordResult(guild, side);
        // Those who are still in the scene haven't been through OnLeave, so their buffs are
        // removed here.
        foreach (Player player in Scene.Players)
            RemoveLanternBuffs(player);
        // Places are numbered before travellers are filtered out, so these keep theirs: a player
        // behind two travellers gets the award for place 3, not for place 1.
        foreach ((int index, BattleScore score) in ranks.Index().Where(static entry => entry.Item.Player.Traveller is null))
        {
            score.Player.Notes<GreatFights.Own>().Score += score.Points;
            // The winners get the first award and the losers the second. In a draw Winner is 0,
            // which is no side, so both get the second.
            string? guildAward = World.Tables.Get<GVGGuildRewardData>().GetGuildRankAward(score.Side == Winner ? 1 : 2)?.Award;
            string? rankAward = World.Tables.Get<GVGPersonRewardData>().GetPersonRankAward(index + 1)?.Award;
            // Trimming removes the comma that is left over if one of the two awards is missing.
            string awards = $"{guildAward},{rankAward}".Trim(',');
            // Players who are elsewhere get their awards by letter, and none of the messages that
            // belong to the battle's scene.
            if (score.Player.Scene != Scene)
            {
                Letters.Send(score.Player, "letter_battle", awards: awards);
                continue;
            }
            Awards.Give(score.Player, awards, "letter_battle");
            TellScores(score.Player);
            Send(score.Player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_PERSONAL_AWD, awards);
            Send(score.Player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_STAT_SHUTDOWN, Winner);
        }
        // Comes last, when all results are recorded, because the owner may go on to the next stage
        // in it.
        onOver();
    }

    /// <summary>
    /// Empty entries are dropped, so that a player without auras counts as having none instead of
    /// one.
    /// </summary>
    private static string[] ChosenAuras(Player player) =>
        player.Get(ObjPropDefine.PropGVGGloryAura, "").Split(',', StringSplitOptions.RemoveEmptyEntries);

    private static void Send(Player player, S2C_GVGLogic_SubMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_GVG_LOGIC, [message, .. values]);

    /// <summary>
    /// Players in the scene without a score belong to no side and are left out.
    /// </summary>
    private void SendSide(int side, S2C_GVGLogic_SubMsg message, params object[] values)
    {
        foreach (Player player in Scene.Players.Where(player => ScoreOf(player)?.Side == side))
            Send(player, message, values);
    }

    /// <summary>
    /// Has to match the key that clients send for a click on the map.
    /// </summary>
    private static string BuildingKey(GVGBuildingTpl row) => $"BUILDING-{row.ID}";

    /// <param name="name">A player's name, or the key of a building's name.</param>
    private void TellDefeat(GVGKillPrompts type, Player killer, int side, string name, bool isPlayer = false)
    {
        // In this message, 1 is a fighter and 2 a building.
        foreach (Player player in Scene.Players)
            Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_KILL,
                type, 1, killer.Get(ObjPropDefine.PropCamp, 0), new WideStr(killer.Name), isPlayer ? 1 : 2, side, new WideStr(name));
    }

    private void SpawnLantern(GVGBuffTpl row)
    {
        // The text holds X, Y and Z, separated by commas. The invariant culture keeps the point as
        // the decimal sign, whatever the server's settings are.
        float[] coordinates = [.. row.Pos.Split(',').Select(static value => float.Parse(value, CultureInfo.InvariantCulture))];
        Entity lantern = World.Spawn("war_lantern", Scene, new Position(coordinates[0], coordinates[1], coordinates[2], 0));
        lantern.Set(ObjPropDefine.PropInccReward, 1f);
        // Also clears the time of respawning, so clients are told 0 seconds.
        _lanterns[row] = (lantern, default);
    }

    /// <summary>
    /// Gives the buff of a lantern to the first player who comes near, and a glow for as long as the buff lasts. The lantern respawns
    /// later.
    /// </summary>
    private void UpdateLanterns()
    {
        // The glow holds the type of the lantern that was used last. It goes out once the player
        // has no buff of a lantern of that type any more.
        foreach (Player player in Scene.Players.Where(player => player.Get(ObjPropDefine.PropGVGSkillEffect, 0) is > 0 and var glow
            && !player.Buffs.Exists(buff => _lanterns.Keys.Any(row => row.Type == glow && row.BufferId == buff.Rule.Id))))
            player.Set(ObjPropDefine.PropGVGSkillEffect, 0);
        // Goes through a copy, because SpawnLantern and UseLantern write to the dictionary
        // meanwhile.
        foreach ((GVGBuffTpl row, (Entity? lantern, DateTimeOffset respawnsAt)) in _lanterns.ToArray())
        {
            // Each lantern takes one branch per call, so one that has just respawned can be used
            // at the next call at the earliest.
            if (lantern is null && World.Now >= respawnsAt)
                SpawnLantern(row);
            else if (lantern is not null
                && Scene.Players.FirstOrDefault(player => !player.IsDead
                    && player.Position.DistanceTo(lantern.Position) < LanternRange) is { } taker)
                UseLantern(taker, row, lantern);
            else
                continue;
            // Reached only if this lantern has appeared or been used; the others continue above,
            // which saves messages.
            foreach (Player player in Scene.Players)
                TellLanterns(player);
        }
    }

    private void UseLantern(Player taker, GVGBuffTpl row, Entity lantern)
    {
        Scene.Remove(lantern);
        // No entity means that the lantern is used up until the given time, Interval seconds from
        // now.
        _lanterns[row] = (null, World.Now.AddSeconds(row.Interval));
        Buffs.Give(taker, row.BufferId, taker);
        taker.Set(ObjPropDefine.PropGVGSkillEffect, row.Type);
    }

    /// <summary>
    /// Nobody records who used which lantern, so the buffs of all are removed.
    /// </summary>
    private void RemoveLanternBuffs(Player player)
    {
        foreach (GVGBuffTpl row in _lanterns.Keys)
            Buffs.Remove(player, row.BufferId);
        player.Set(ObjPropDefine.PropGVGSkillEffect, 0);
    }

    private void SendOffer(Player player)
    {
        if (_offers.TryGetValue(player, out string[]? auras))
            Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_AURA, [.. auras]);
    }

    /// <summary>Accepts only an aura that was offered, and only one of each offer.</summary>
    private void ChooseAura(Player player, string aura)
    {
        // The offer is taken out before the aura is checked, so an answer with another aura uses
        // it up as well.
        if (!_offers.Remove(player, out string[]? offered) || !offered.Contains(aura))
            return;
        // Stored as a list separated by commas, which AuraBonuses splits again. The new bonus
        // counts only after the recalculation.
        player.Set(ObjPropDefine.PropGVGGloryAura, string.Join(',', ChosenAuras(player).Append(aura)));
        Attributes.Recalculate(player);
    }

    private void RecordResult(string guild, int side)
    {
        // A guild's standing is created with its first result.
        var all = World.Notes<GreatFights.Records>().Guilds;
        if (!all.TryGetValue(guild, out GreatFights.Standing? standing))
            all[guild] = standing = new();
        standing.Score += PointsOf(side);
        if (Winner == 0)
            standing.Draws++;
        else if (Winner == side)
            standing.Wins++;
        else
            standing.Losses++;
    }

    private void TellState(Player player)
    {
        TellTime(player);
        TellBuildings(player);
        TellLanterns(player);
        TellScores(player);
    }

    /// <summary>
    /// Three values for each lantern. The second has the row's ID above bit 16 and 1 for a used
    /// one: ID 3, used, gives 3 * 65536 + 1 = 196,609. A present lantern has a time long past,
    /// hence the lower limit of 0 seconds.
    /// </summary>
    private void TellLanterns(Player player) =>
        Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_BUFF, [.. _lanterns.SelectMany(pair => (object[])
        [
            pair.Key.BufferId, (pair.Key.ID << 16) | (pair.Value.Lantern is null ? 1 : 0),
            (int)Math.Max(0, (pair.Value.RespawnsAt - World.Now).TotalSeconds),
        ])]);

    private void TellTime(Player player) =>
        Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_DATA_COUNTDOWN, HasBegun ? 1 : 0, (int)RemainingTime.TotalSeconds);

    /// <summary>
    /// Packs each building into one number: kind, ID, whether it is down, and side, with 8 bits for
    /// each of the lower three. The standing tower 5 of side 1 gives 2 * 16,777,216 + 5 * 65,536 +
    /// 1 = 33,882,113, and 256 more once it has fallen. An ID above 255 would spill into the kind.
    /// </summary>
    private void TellBuildings(Player player) =>
        Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_BUILDING, [.. _buildings.Select(static pair =>
        {
            int kind = pair.Value.ID >= FirstHallId ? 3 : 2, isDown = pair.Key.IsDead ? 1 : 0;
            return (object)((kind << 24) | (pair.Value.ID << 16) | (isDown << 8) | pair.Value.Camp);
        })]);

    private void TellScores(Player player)
    {
        if (ScoreOf(player) is not { } score)
            return;
        int KillsOf(int side) => Ranking.Where(score => score.Side == side).Sum(static score => score.Kills);
        Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_DATA_PLAYER, score.Kills, score.Deaths);
        // Each client gets its own side's kills first and the enemy's last, so the two sides
        // receive different messages.
        Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_DATA_CAMP, score.Side, KillsOf(score.Side), 0, KillsOf(3 - score.Side));
    }

    /// <summary>
    /// Three soldiers on each road attack the next building, and one more stays at the start. An order of the guild's officers overrides
    /// this for a minute.
    /// </summary>
    private Position DestinationOf(int side, int number)
    {
        bool isOrdered = _orders.TryGetValue(side, out var order) && World.Now < order.Until;
        // An order to go back sends all soldiers to the start. An order to attack also sends the
        // tenth one, who otherwise stays there.
        if (isOrdered ? !order.IsAttack : number % 10 == 9)
            return StartPositionOf(side);
        // Numbers 0, 1 and 2 go to roads 1, 2 and 3, then it starts over. Soldier 9, if ordered to
        // attack, takes road 1.
        int road = 1 + (number % 3);
        // Halls belong to every road, but are sorted behind the towers, as false precedes true. Of
        // the towers on the road, the one closest to Z = 0 comes first.
        Building? next = _buildings.Where(pair => pair.Value.Camp != side && !pair.Key.IsDead)
            .Where(pair => pair.Value.LineNum == road || pair.Value.ID >= FirstHallId)
            .OrderBy(static pair => pair.Value.ID >= FirstHallId).ThenBy(static pair => MathF.Abs(pair.Value.PosZ))
            .Select(static pair => pair.Key).FirstOrDefault();
        // With no enemy building left, the soldiers go to the enemy's start.
        return next?.Position ?? StartPositionOf(3 - side);
    }
}
