/*
 * Plays fights on a server and client created anew for each test, and checks that the server
 * decides about hits, deaths, loot and experience. Requests leave through UseSkill, ReportHit and
 * PickUp without waiting for a result. Read and Change first let the server finish the requests
 * sent so far, and then work on the single player. Answers reach the client later, so tests wait
 * for them in the fields that the constructor's handlers fill. Monsters mostly come from Summon,
 * which returns once the client knows them too.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Objects;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.Features;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Fights between a player and monsters. The server checks the hits that the client reports.</summary>
public sealed class FightTests : IDisposable
{
    private const string BasicAttack = "11101";
    private const string Boar = "beast_boar";

    private readonly GameServer _server = new(TestServerOptions.MondayMorning);
    private readonly GameClient _client = new();
    private readonly ServerMessages _skillMessages;
    /// <summary>
    /// Grows during the whole test and isn't cleared, so Find returns the first drop of a kind.
    /// </summary>
    private readonly List<(string Key, int Count)> _drops = [];
    /// <summary>
    /// The choices offered at the latest death. A test that dies repeatedly has to empty them
    /// first.
    /// </summary>
    private string[] _reviveChoices = [];

    /// <summary>
    /// The handlers are registered before the client connects, so that nothing sent during the
    /// arrival is lost.
    /// </summary>
    public FightTests()
    {
        _skillMessages = new(_client, CallbackDefine.SERVER_CUSTOMMSG_SKILL);
        // The first two values are skipped and the rest read in pairs: COPPER and 12 become one
        // drop of 12 copper.
        _client.OnMessage(CallbackDefine.SERVER_CUSTOMMSG_ITEM_DROP,
            values => _drops.AddRange(values.Skip(2).Chunk(2).Select(static drop => (drop[0], int.Parse(drop[1])))));
        _client.OnMessage(CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER, values => _reviveChoices = values[0].Split(','));
        _client.Connect(_server.ListAddress);
        _client.Play("Wei");
    }

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
    }

    /// <summary>The types of the effects on others, and the number of the hit, which misses don't have.</summary>
    private (ESkillStageEffectType Type, int Hit)[] Effects =>
    [
        .. from effect in _skillMessages.All<string[]>(ESkillStageType.SKILL_STAGE_TYPE_EFFECT)
            let target = effect[2]
            where !_client.Core.IsPlayer(target)
            select ((ESkillStageEffectType)(int.Parse(effect[0]) >> 16 & 0xFF), effect.Length > 5 ? int.Parse(effect[5]) >> 16 : 0)
    ];

    [Fact]
    public void KilledMonstersGiveExperienceAndLoot()
    {
        Monster boar = Summon(2);
        long copper = Read(player => player.Record("capital_rec").Get<long>(0, 2));
        // A hit may miss, so the number of casts isn't known. The limit of 50 turns an endless
        // fight into a failure.
        for (int cast = 0; !Read(_ => boar.IsDead); cast++)
        {
            Assert.True(cast < 50, "the boar doesn't die");
            // The order counts: the server ignores a reported hit of a skill that hasn't been
            // used.
            UseSkill(BasicAttack, boar);
            ReportHit(BasicAttack, 1, boar);
        }

        _client.WaitUntil(() => _drops.Exists(drop => drop.Key == "COPPER"));
        // ReportHit counts hits from 1 and the effects count from 0, so the first hit must come
        // back as 0. Effects takes it from the bits above the lower 16 of the sixth value: 0x10000
        // would be hit 1.
        Assert.All(Effects.Where(effect => effect.Type != ESkillStageEffectType.eSkillStageEffectType_Miss),
            effect => Assert.Equal(0, effect.Hit));
        Assert.True(Read(player => player.Get(ObjPropDefine.PropPlayerExp, 0L)) > 0);
        (string key, int count) = _drops.Find(drop => drop.Key == "COPPER");
        // Together with the excessive and the repeated request, the dropped amount may arrive just
        // once: with 12 on the ground the copper grows by 12, not by 24 or 1012.
        PickUp(key, count + 1000);
        PickUp(key, count);
        PickUp(key, count);
        PickUp("Equip1101001-5", 1);
        Assert.Equal(copper + count, Read(player => player.Record("capital_rec").Get<long>(0, 2)));
        _client.WaitUntil(() => _client.Core.GetSceneObject(boar.Id.ToString()) is null);
    }

    /// <summary>Clients pick the loot up, even if the role has died together with its enemy.</summary>
    [Fact]
    public void DeadPlayersKeepTheirLoot()
    {
        Monster boar = Summon(2);
        long copper = Read(player => player.Record("capital_rec").Get<long>(0, 2));
        Change(player =>
        {
            // The boar dies first, while the player is still alive to earn its loot.
            boar.TakeDamage(boar.HP, player);
            player.TakeDamage(player.MaxHP, null);
        });
        _client.WaitUntil(() => _drops.Exists(drop => drop.Key == "COPPER"));
        (string key, int count) = _drops.Find(drop => drop.Key == "COPPER");
        PickUp(key, count);
        Assert.Equal((true, copper + count), Read(player => (player.IsDead, player.Record("capital_rec").Get<long>(0, 2))));
    }

    /// <summary>Clients show the items anew in the next scene, for the whole time.</summary>
    [Fact]
    public void DropsLastLongerAfterAChangeOfTheScene()
    {
        long copper = Read(player =>
        {
            // Together with the extra seconds, items now last for one second.
            player.World.Tables.Get<GameConfigData>().GetTemplate("itemDestroyTime")!.Value = "-9";
            var boar = (Monster)player.World.Spawn(Boar, player.Scene!, player.Position);
            boar.TakeDamage(boar.HP, player);
            return player.Record("capital_rec").Get<long>(0, 2);
        });
        // The loot waits 0.7 + 0.7 = 1.4 seconds in total, longer than its one second. It can be
        // there at the end because the time starts anew in the second scene.
        _client.Wait(0.7);
        Change(static player => player.GoTo(player.World.Scene(12)!));
        _client.WaitUntil(() => _client.Player?.GetIdent() == Read(static player => player.Id).ToString());
        _client.Requester.OnReady();
        _client.Wait(0.7);
        (string key, int count) = _drops.Find(drop => drop.Key == "COPPER");
        PickUp(key, count);
        Assert.Equal(copper + count, Read(player => player.Record("capital_rec").Get<long>(0, 2)));
    }

    /// <summary>Otherwise strong players would get the best equipment from weak monsters.</summary>
    [Fact]
    public void DroppedEquipmentIsAtMostTenLevelsAboveTheMonster()
    {
        int level = Read(static player =>
        {
            // Loot chosen for level 100 instead of the chief's own level would break the limit
            // below.
            player.Set(ObjPropDefine.PropLevel, 100);
            var chief = (Monster)player.World.Spawn("bandit_chief", player.Scene!, player.Position);
            chief.TakeDamage(chief.HP, player);
            return chief.Level;
        });
        _client.WaitUntil(() => _drops.Exists(static drop => drop.Key.StartsWith("Equip", StringComparison.Ordinal)));
        // Cuts the part after the dash from the key, so Equip1101001-5 becomes Equip1101001, the
        // ID that FindRow needs.
        string[] pieces = [.. _drops.Select(static drop => drop.Key.Split('-')[0])
            .Where(static id => id.StartsWith("Equip", StringComparison.Ordinal))];
        Assert.All(Read(player => pieces.Select(id => Bag.FindRow(player, id)!.iLimitLevel).ToArray()),
            limit => Assert.InRange(limit, level, level + 10));
    }

    /// <summary>Otherwise auto combat against harmless monsters would be the best way to gain levels.</summary>
    [Fact]
    public void MonstersOfLowLevelGiveLittleExperience()
    {
        Monster boar = Summon(2);
        // For a boar of level 3 the second player level would be 2 * (3 + 5) = 16, where a quarter
        // of the experience is left. The division cuts off fractions.
        Assert.Equal(ExperienceAt(boar.Level) / 4, ExperienceAt(2 * (boar.Level + 5)));

        long ExperienceAt(int level)
        {
            // Each call kills its own boar, and the experience starts at 0, so the result is what
            // this one kill gave.
            Monster target = Summon(2);
            Change(player =>
            {
                player.Set(ObjPropDefine.PropLevel, level);
                player.Set(ObjPropDefine.PropPlayerExp, 0L);
                target.TakeDamage(target.HP, player);
            });
            return Read(player => player.Get(ObjPropDefine.PropPlayerExp, 0L));
        }
    }

    [Fact]
    public void DyingMonstersStopWhereClientsShowThem()
    {
        Monster boar = Summon(2);
        Change(player =>
        {
            // Walking and dying happen in one change, so the boar dies with its way still ahead.
            boar.WalkTo(boar.Position with { X = boar.Position.X + 50 });
            boar.TakeDamage(boar.HP, player);
        });
        IGameSceneObject clientObject = _client.Core.GetSceneObject(boar.Id.ToString())!;
        _client.WaitUntil(() => clientObject.QueryPropInt(ObjPropDefine.PropDead, out int dead) && dead == 1);
        float x = clientObject.GetPosiX();
        _client.Wait(0.6);
        // A client that still believed in the walk would have moved the object during the 0.6
        // seconds.
        Assert.Equal(x, clientObject.GetPosiX());
        Assert.Equal(boar.Position, boar.Destination);
    }

    [Fact]
    public void ImpossibleHitsHaveNoEffect()
    {
        Monster near = Summon(2), far = Summon(30);
        ReportHit(BasicAttack, 1, near); // never used
        UseSkill("22101", near); // a skill of another career
        ReportHit("22101", 1, near);
        UseSkill("12401", near); // not learned yet
        ReportHit("12401", 1, near);
        // From here the skill counts as used, so the next three reports have to fail for reasons
        // of their own: a target 30 away, and the hit numbers 99 and 0, which the skill doesn't
        // have.
        UseSkill(BasicAttack, near);
        ReportHit(BasicAttack, 1, far);
        ReportHit(BasicAttack, 99, near);
        ReportHit(BasicAttack, 0, near);
        Assert.Equal((near.MaxHP, far.MaxHP), Read(_ => (near.HP, far.HP)));

        ReportHit(BasicAttack, 2, near);
        ReportHit(BasicAttack, 2, near); // the same hit again
        _client.WaitForServer();
        // Both the refused reports above and the repeated one must be missing here. Effects are
        // counted instead of lost health because the hit may also be a miss.
        Assert.Single(Effects);
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    public void DeadPlayersChooseWhereToRevive(int choice, bool isAtStart)
    {
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Create, 0);
        // Must be more than 10 away from the start, so that the distance tells the two choices
        // apart afterwards: 0 revives here, 1 at the start.
        Position position = Read(player => player.Scene!.Start with { X = 20, Z = 40 });
        Change(player => player.SetPosition(position));
        Monster boar = Summon(2);
        Change(player =>
        {
            player.Set(ObjPropDefine.PropHP, 1);
            player.TakeDamage(0, boar);
        });
        Change(player => player.TakeDamage(5, boar));
        _client.WaitUntil(() => _reviveChoices is ["0", "1"]);
        UseSkill(BasicAttack, boar);
        ReportHit(BasicAttack, 1, boar);
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_MAP, 1, 12); // has no effect on the dead
        // The boar is unharmed and both are still in one scene: the attack and the journey to
        // scene 12 had no effect.
        Assert.Equal((true, boar.MaxHP, boar.Scene), Read(player => (player.IsDead, boar.HP, player.Scene)));

        _client.Requester.OnCustom((int)CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE, choice);
        _client.WaitUntil(() => _client.Player!.QueryPropInt(ObjPropDefine.PropDead, out int dead) && dead == 0);
        Assert.Equal((isAtStart, true), Read(player => (player.Position.DistanceTo(position) > 10, player.HP == player.MaxHP)));

        // The team's record also has the new position, for followers.
        Assert.True(Read(static player =>
        {
            // Row 0 is the player's own, with X in column 19 and Z in column 20.
            World.Record team = player.Record(DataViewRecordNameDefine.TeamRecordName);
            return player.Position.DistanceTo(player.Position with { X = team.Get<float>(0, 19), Z = team.Get<float>(0, 20) }) < 1;
        }));
    }

    [Fact]
    public void RevivingOnTheSpotCostsGoldAfterTheFreeRevives()
    {
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 30);
            Purse.Change(player, Currency.Gold, 1000);
        });

        // Revives at low levels and revives at the start of the scene don't use up the free revives.
        Assert.Equal([0, 0, 0, 0], Enumerable.Range(0, 4).Select(_ => ReviveCost(onTheSpot: true)));
        Change(static player => player.Set(ObjPropDefine.PropLevel, 31));
        // The first revive, at the start, is free and uses up nothing. Three on the spot are then
        // free, and the fourth costs 20. Had the revives at level 30 been counted, the first one
        // on the spot would already cost gold.
        Assert.Equal([0, 0, 0, 0, 20], ((bool[])[false, true, true, true, true]).Select(ReviveCost));

        long ReviveCost(bool onTheSpot)
        {
            long gold = Read(Gold);
            // Still filled from the death before, which would end the wait below too early.
            _reviveChoices = [];
            Change(static player => player.TakeDamage(player.MaxHP, null));
            _client.WaitUntil(() => _reviveChoices is ["0", "1"]);
            _client.Requester.OnCustom((int)CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE, onTheSpot ? 0 : 1);
            _client.WaitUntil(() => Read(static player => !player.IsDead));
            return gold - Read(Gold);
        }

        // Gold of both kinds counts, as the price may be taken from either.
        static long Gold(Player player) => Purse.BalanceOf(player, Currency.Gold) + Purse.BalanceOf(player, Currency.BindGold);
    }

    [Fact]
    public void NewArrivalsAreProtectedUntilTheyMove()
    {
        _client.WaitUntil(() => Read(player => player.HasSpawnProtection));
        Change(player => player.SetPosition(player.Position with { X = player.Position.X + 2 }));
        Assert.False(Read(player => player.HasSpawnProtection));
    }

    [Fact]
    public void MonstersChaseAttackAndReturn()
    {
        Change(player => player.SetPosition(player.Position with { X = 0, Z = 36 }));
        Monster wolf = Summon(7, "beast_wolf");
        Position home = wolf.Position;
        wolf.Row.Chase = 40; // so that the test doesn't take long
        _client.WaitUntil(() => Read(player => player.HP < player.MaxHP));
        // Now the player at X 60 is out of reach, and the wolf gives up: its fight state returns
        // to 0.
        wolf.Row.Chase = 4;
        Change(player => player.SetPosition(player.Position with { X = 60 }));
        // Costs health without an attacker, so that the full health at home proves that it was
        // healed.
        Change(_ => wolf.TakeDamage(1, null));
        _client.WaitUntil(() => Read(_ => wolf.Get(ObjPropDefine.PropFightState, 0) == 0));
        Change(_ => wolf.SetPosition(home with { X = home.X - 4 })); // pushed on its way
        _client.WaitUntil(() => Read(_ => wolf.Position.DistanceTo(home) < 2 && wolf.HP == wolf.MaxHP));

        // On its way back, it defends itself again once it is near its home.
        Change(player =>
        {
            wolf.SetPosition(home with { X = home.X + 30 });
            wolf.TakeDamage(1, player);
        });
        _client.WaitUntil(() => Read(_ => wolf.Get(ObjPropDefine.PropFightState, 0) == 0));
        // The far hit comes first, as a fight begun near home would still be going on. At 28 the
        // wolf ignores the hit, at 10 it fights back.
        Assert.Equal((0, 1), Read(player => (FightStateAfterHitAt(player, 28), FightStateAfterHitAt(player, 10))));

        int FightStateAfterHitAt(Player player, float distance)
        {
            wolf.SetPosition(home with { X = home.X + distance });
            wolf.TakeDamage(1, player);
            return wolf.Get(ObjPropDefine.PropFightState, 0);
        }
    }

    /// <summary>
    /// The chief's attacks hit players who stay, and miss those who leave the marked area. A missed charge makes the chief vulnerable.
    /// </summary>
    [Theory]
    [InlineData("60302", 3, 0)]
    [InlineData("60303", 0, 5)]
    [InlineData("60304", 4, 0)]
    public void TheChiefsAttacksCanBeAvoided(string skill, float sideways, float backwards)
    {
        Change(player => player.World.Rules.Get<Monsters>().Find("bandit_chief")!.Skills = [skill]);
        Change(player => player.SetPosition(player.Position with { X = 0, Z = 36 }));
        Monster chief = Summon(3, "bandit_chief");
        _client.WaitUntil(() => ChiefSkills().Length == 1);
        // Steps out of the marked area after the attack has begun. The chief was summoned on the
        // side of greater X, so a smaller X leads away from it: for 60303 from 0 to -5.
        Change(player => player.SetPosition(player.Position with { X = player.Position.X - backwards, Z = player.Position.Z + sideways }));
        _client.WaitUntil(() => ChiefSkills().Length == 2);
        // A second beginning shows that the first attack is over. After the missed 60304 comes
        // 60305, the others are repeated.
        Assert.Equal(skill == "60304" ? "60305" : skill, ChiefSkills()[1]);
        Assert.True(Read(player => player.HP == player.MaxHP));
        // The player now stays close, to show that the chief does hit somebody who doesn't step
        // aside.
        Change(player => player.SetPosition(chief.Position with { X = chief.Position.X - 2 }));
        _client.WaitUntil(() => Read(player => player.HP < player.MaxHP));

        // Without the skills of a boar that may come by.
        string[] ChiefSkills() =>
        [
            .. _skillMessages.All<(int Target, long Cast, string Skill)>(ESkillStageType.SKILL_STAGE_TYPE_BEGIN)
                .Select(static begin => begin.Skill).Where(static skill => skill.StartsWith("603", StringComparison.Ordinal))
        ];
    }

    [Fact]
    public void ManyMonstersSurroundAPlayerAndTwoAttack()
    {
        Change(player => player.SetPosition(player.Position with { X = 0, Z = 36 }));
        // The five are summoned at one point, so the distances checked below come about by their
        // own movement.
        Monster[] pack = [.. Enumerable.Range(0, 5).Select(_ => Summon(6, "beast_wolf"))];
        Change(player => player.Set(ObjPropDefine.PropHP, 1_000_000L));
        _client.WaitUntil(() => Read(player => pack.All(monster => monster.Position.DistanceTo(player.Position) < 6)
            && pack.Any(monster => monster.Position.DistanceTo(player.Position) < 2.5f)));

        // One or two attack at a time. The others keep apart from each other.
        _client.WaitUntil(() => Read(player => pack.Count(monster => monster.Position.DistanceTo(player.Position) < 3) is 1 or 2
            && pack.Append<Fighter>(player).All(one => pack.All(other => other == one || one.Position.DistanceTo(other.Position) > 1))));
    }

    [Fact]
    public void LevelsImproveStatsAndTeachSkills()
    {
        (int attack, long health, int skills) = Read(Strength);
        new DeveloperConsole(_server).Execute("exp 5000");
        Assert.True(Read(player => player.Level) is >= 5 and < 10);
        (int newAttack, long newHealth, int newSkills) = Read(Strength);
        Assert.True(newAttack > attack && newHealth > health && newSkills > skills);

        // Current health is compared, not the maximum, so a new level must raise it as well.
        static (int, long, int) Strength(Player player) =>
            (player.Stats.MinAttack, player.HP, player.Container(DataViewRecordNameDefine.SKILLVIEWID).Items.Count);
    }

    [Fact]
    public void MonstersForManyPlayersBleedNoMoreThanOthers()
    {
        const int PlayerCount = 200;

        Monster boar = Summon(2), giant = Summon(4);
        Change(player =>
        {
            giant.SetLevel(giant.Level, PlayerCount);
            Buffs.Give(boar, "buff_bleed", player);
            Buffs.Give(giant, "buff_bleed", player);
        });
        _client.WaitUntil(() => Read(_ => boar.HP < boar.MaxHP && giant.HP < giant.MaxHP));
        // Damage measured by the giant's own health could soon exceed this limit, the whole health
        // of the boar.
        Assert.True(Read(_ => giant.MaxHP - giant.HP) < boar.MaxHP);
    }

    [Fact]
    public void TrainingAllSkillsRaisesThemEvenly()
    {
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 10);
            // Exactly 2500: four skills go from level 1 to 2 for 400 each, and the remaining 900
            // lift one of them to 3. Training one skill as far as possible first would give a
            // different list.
            Purse.Change(player, Currency.Copper, (4 * 400) + 900 - Purse.BalanceOf(player, Currency.Copper));
        });
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_SKILL_UPGRADE, (int)CustomSkillSetupMsg.C2S_ESKILL_UPGRADE_MULTI,
            Read(static player => Levels(player)[0].Id));
        Assert.Equal([3, 2, 2, 2],
            Read(static player => Levels(player).Select(static skill => skill.Level).Where(static level => level > 1)));

        // Sorted by level downwards, so that the levels can be compared without regard to the
        // order in the container. A skill without a level counts as 1.
        static (string Id, int Level)[] Levels(Player player) => [.. player.Container(DataViewRecordNameDefine.SKILLVIEWID).Items
            .Select(static skill => (skill.Get(ObjPropDefine.PropConfig, ""), skill.Get("Level", 1)))
            .OrderByDescending(static skill => skill.Item2)];
    }

    [Fact]
    public void PlayersHaveThreeDodges()
    {
        const string dodge = "12501";
        Monster boar = Summon(20);
        Change(player => player.Set(ObjPropDefine.PropLevel, 2));
        UseSkill(dodge, boar);
        UseSkill(dodge, boar);
        Assert.Equal(1, Read(RemainingDodges));
        UseSkill(dodge, boar);
        // A fourth dodge finds none left, and the number must stay at 0 instead of falling below
        // it.
        UseSkill(dodge, boar);
        Assert.Equal(0, Read(RemainingDodges));

        static int RemainingDodges(Player player) => player.Container(DataViewRecordNameDefine.SKILLVIEWID).Items
            .First(skill => skill.Get(ObjPropDefine.PropConfig, "") == dodge).Get(ObjPropDefine.PropStorageNum, -1);
    }

    [Fact]
    public void ThePotionHealsAndHasACooldown()
    {
        Change(player => player.Set(ObjPropDefine.PropHP, 100));
        int bottles = Read(Bottles);
        Drink();
        // The second bottle falls into the cooldown and must not be used up.
        Drink();
        _client.WaitUntil(() => _client.Player!.GetTableRows(DataViewRecordNameDefine.CoolDownId) == 1);
        Assert.Equal((bottles - 1, true), Read(player => (Bottles(player), player.HP is > 100 and < 900)));

        void Drink() => _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, "10000",
            0f, 0f, 0f, 0f, 0f, Read(player => player.Id), 0, -1);

        static int Bottles(Player player) =>
            player.Container(DataViewRecordNameDefine.VIEWPORT_ITEM_BOX).Items
                .Where(item => item.Get("Config", "") == "Item1010001").Sum(item => item.Get("Amount", 0));
    }

    [Fact]
    public void AllNamesInTheRulesExist()
    {
        // Collects readable faults instead of stopping at the first, so one run shows everything
        // in these tables that doesn't fit together.
        string[] faults = Read(player =>
        {
            (TableSource rules, TableSource game) = (player.World.Rules, player.World.Tables);
            // An attack needs a rule with at least one entry in Times. Loot may be an item, a
            // jewel, a type of equipment or AnySlot. Skills with an Item don't need an entry in
            // the game's skill table.
            SkillRule[] skills = rules.Get<SkillRules>().GetAll();
            return (string[])
            [
                .. rules.Get<Monsters>().GetAll()
                    .Where(monster => game.Get<NpcClientData>().Find(monster.Id) is null)
                    .Select(monster => $"no NPC {monster.Id}"),
                .. rules.Get<Monsters>().GetAll().SelectMany(monster => monster.Skills)
                    .Where(id => skills.All(skill => skill.Id != id || skill.Times.Length == 0))
                    .Select(id => $"no attack {id}"),
                .. rules.Get<Monsters>().GetAll().SelectMany(monster => monster.Loot).Select(loot => loot.Item)
                    .Where(id => id != WornEquipment.AnySlot && game.Get<ItemClientData>().Find(id) is null
                        && game.Get<JewelData>().Find(id) is null
                        && game.Get<EquipClientData>().GetAll().All(piece => piece.strEquipType != id)).Select(id => $"no item {id}"),
                .. skills
                    .Where(skill => skill.Item.Length == 0 && game.Get<SkillDataDict>().Find(skill.Id) is null)
                    .Select(skill => $"no skill {skill.Id}"),
                .. skills.SelectMany(skill => (string[])[skill.Buff, skill.Curse])
                    .Where(id => id.Length > 0 && rules.Get<BuffRules>().Find(id) is null)
                    .Select(id => $"no rule for {id}"),
                .. rules.Get<BuffRules>().GetAll()
                    .Where(buff => game.Get<BufferClientData>().Find(buff.Id) is null)
                    .Select(buff => $"no buff {buff.Id}"),
            ];
        });
        Assert.Empty(faults);
    }

    private Monster Summon(float distance, string config = Boar)
    {
        Monster monster = Read(
            player => (Monster)player.World.Spawn(config, player.Scene!, player.Position with { X = player.Position.X + distance }));
        // Otherwise requests or checks on the client could come before it knows the monster.
        _client.WaitUntil(() => _client.Core.GetSceneObject(monster.Id.ToString()) is not null);
        return monster;
    }

    private void UseSkill(string skill, Monster target)
        => _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, skill, 0f, 0f, 0f, 0f, 0f, target.Id, 0);

    /// <summary>
    /// The hit is counted from 1. Reporting it without UseSkill before has no effect on the target.
    /// </summary>
    private void ReportHit(string skill, int hit, Monster target)
        => _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT, skill, 0L, hit, 1, target.Id, 0);

    private void PickUp(string key, int count) =>
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_PICK_UP_DROP_ITEM, key, count);

    /// <summary>Reads from the player on the server, after the server has handled all requests sent so far.</summary>
    private T Read<T>(Func<Player, T> read)
    {
        // Requests are sent without waiting, so reading at once could show the state before them.
        _client.WaitForServer();
        return _server.Read(world => read(world.Players.Single()));
    }

    /// <summary>
    /// Goes through Read, so earlier requests take effect before the change. The true is there
    /// because Read needs a result.
    /// </summary>
    private void Change(Action<Player> change) => Read(player =>
    {
        change(player);
        return true;
    });
}
