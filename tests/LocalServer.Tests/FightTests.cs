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

/// <summary>A player and monsters of the real server. What the player's client says he has hit is only a claim.</summary>
public sealed class FightTests : IDisposable
{
    private const string Stroke = "11101";
    private const string Boar = "beast_boar";

    private readonly GameServer _server = new(TestServerOptions.MondayMorning);
    private readonly GameClient _client = new();
    private readonly List<(ESkillStageEffectType Effect, int Blow)> _effects = [];
    private readonly List<(string Key, int Count)> _drops = [];
    private string[] _revivals = [];

    public FightTests()
    {
        _client.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_SKILL, (_, news, _) =>
        {
            bool isMine = news.GetInt32(0) == (int)ESkillStageType.SKILL_STAGE_TYPE_EFFECT
                && !_client.Core.IsPlayer(news.GetObject(3).ToString());
            if (isMine)
                _effects.Add(((ESkillStageEffectType)(news.GetInt32(1) >> 16 & 0xFF), news.GetInt32(6) >> 16));
        });
        _client.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_ITEM_DROP, (_, news, _) =>
        {
            for (int index = 2; index + 1 < news.GetCount(); index += 2)
                _drops.Add((news.GetString(index), news.GetInt32(index + 1)));
        });
        _client.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER,
            (_, news, _) => _revivals = news.GetString(0).Split(','));
        _client.Connect(_server.ListAddress);
        _client.Play("Wei");
    }

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void WhoIsKilledPaysWithExperienceAndLoot()
    {
        Monster boar = Summon(2);
        long copper = Ask(player => player.Record("capital_rec").Get<long>(0, 2));
        for (int cast = 0; !Ask(_ => boar.IsDead); cast++)
        {
            Assert.True(cast < 50, "the boar doesn't die");
            Use(Stroke, boar);
            Report(Stroke, 1, boar);
        }

        _client.WaitUntil(() => _drops.Exists(drop => drop.Key == "COPPER"));
        Assert.All(_effects.Where(effect => effect.Effect != ESkillStageEffectType.eSkillStageEffectType_Miss),
            effect => Assert.Equal(0, effect.Blow));
        Assert.True(Ask(player => player.Get(ObjPropDefine.PropPlayerExp, 0L)) > 0);
        (string key, int count) = _drops.Find(drop => drop.Key == "COPPER");
        PickUp(key, count + 1000);
        PickUp(key, count);
        PickUp(key, count);
        PickUp("Equip1101001-5", 1);
        Assert.Equal(copper + count, Ask(player => player.Record("capital_rec").Get<long>(0, 2)));
        _client.WaitUntil(() => _client.Core.GetSceneObject(boar.Id.ToString()) is null);
    }

    /// <summary>Otherwise veterans would fetch the best equipment from the weakest.</summary>
    [Fact]
    public void WhatAMonsterLeavesIsAtMostTenLevelsAboveIt()
    {
        int level = Ask(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 100);
            var chief = (Monster)player.World.Spawn("bandit_chief", player.Scene!, player.Position);
            chief.TakeDamage(chief.HP, player);
            return chief.Level;
        });
        _client.WaitUntil(() => _drops.Exists(static drop => drop.Key.StartsWith("Equip", StringComparison.Ordinal)));
        string[] pieces = [.. _drops.Select(static drop => drop.Key.Split('-')[0])
            .Where(static id => id.StartsWith("Equip", StringComparison.Ordinal))];
        Assert.All(Ask(player => pieces.Select(id => Bag.FindRow(player, id)!.iLimitLevel).ToArray()),
            limit => Assert.InRange(limit, level, level + 10));
    }

    /// <summary>Otherwise roles that are left to fight by themselves would rise among bandits that can't hurt them.</summary>
    [Fact]
    public void OutgrownBeastsTeachLittle()
    {
        Monster boar = Summon(2);
        Assert.Equal(LearnedAt(boar.Level) / 4, LearnedAt(2 * (boar.Level + 5)));

        long LearnedAt(int level)
        {
            Monster beast = Summon(2);
            Change(player =>
            {
                player.Set(ObjPropDefine.PropLevel, level);
                player.Set(ObjPropDefine.PropPlayerExp, 0L);
                beast.TakeDamage(beast.HP, player);
            });
            return Ask(player => player.Get(ObjPropDefine.PropPlayerExp, 0L));
        }
    }

    [Fact]
    public void WhoFallsOnHisWayLiesWhereClientsShowHim()
    {
        Monster boar = Summon(2);
        Change(player =>
        {
            boar.WalkTo(boar.Position with { X = boar.Position.X + 50 });
            boar.TakeDamage(boar.HP, player);
        });
        IGameSceneObject seen = _client.Core.GetSceneObject(boar.Id.ToString())!;
        _client.WaitUntil(() => seen.QueryPropInt(ObjPropDefine.PropDead, out int dead) && dead == 1);
        float shown = seen.GetPosiX();
        _client.Wait(0.6);
        Assert.Equal(shown, seen.GetPosiX());
        Assert.Equal(boar.Position, boar.Destination);
    }

    [Fact]
    public void ClaimsThatCantBeTrueCountForNothing()
    {
        Monster near = Summon(2), far = Summon(30);
        Report(Stroke, 1, near); // never used
        Use("22101", near); // another career's
        Report("22101", 1, near);
        Use("12401", near); // not learned yet
        Report("12401", 1, near);
        Use(Stroke, near);
        Report(Stroke, 1, far);
        Report(Stroke, 99, near);
        Report(Stroke, 0, near);
        Assert.Equal((near.MaxHP, far.MaxHP), Ask(_ => (near.HP, far.HP)));

        Report(Stroke, 2, near);
        Report(Stroke, 2, near); // the same blow again
        Ask(_ => true);
        Assert.Single(_effects);
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    public void WhoDiesGetsUpWhereHeChooses(int choice, bool isAtStart)
    {
        const int foundTeam = 1;
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_TEAM, foundTeam, 0);
        Position position = Ask(player => player.Scene!.Start with { X = 20, Z = 40 });
        Change(player => player.SetPosition(position));
        Monster boar = Summon(2);
        Change(player =>
        {
            player.Set(ObjPropDefine.PropHP, 1);
            player.TakeDamage(0, boar);
        });
        Change(player => player.TakeDamage(5, boar));
        _client.WaitUntil(() => _revivals is ["0", "1"]);
        Use(Stroke, boar);
        Report(Stroke, 1, boar);
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_MAP, 1, 12); // nobody escapes the question
        Assert.Equal((true, boar.MaxHP, boar.Scene), Ask(player => (player.IsDead, boar.HP, player.Scene)));

        _client.Requester.OnCustom((int)CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE, choice);
        _client.WaitUntil(() => _client.Player!.QueryPropInt(ObjPropDefine.PropDead, out int dead) && dead == 0);
        Assert.Equal((isAtStart, true), Ask(player => (player.Position.DistanceTo(position) > 10, player.HP == player.MaxHP)));

        // Whoever follows him goes by what the team knows.
        Assert.True(Ask(static player =>
        {
            World.Record team = player.Record(DataViewRecordNameDefine.TeamRecordName);
            return player.Position.DistanceTo(player.Position with { X = team.Get<float>(0, 19), Z = team.Get<float>(0, 20) }) < 1;
        }));
    }

    [Fact]
    public void GettingUpOnTheSpotCostsGoldOnceTheFreeTimesAreOver()
    {
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 30);
            Purse.Change(player, Currency.Gold, 1000);
        });

        // As long as it costs nothing, no free time is used up; nor is one by getting up elsewhere.
        Assert.Equal([0, 0, 0, 0], Enumerable.Range(0, 4).Select(_ => Rise(onTheSpot: true)));
        Change(static player => player.Set(ObjPropDefine.PropLevel, 31));
        Assert.Equal([0, 0, 0, 0, 20], ((bool[])[false, true, true, true, true]).Select(Rise));

        long Rise(bool onTheSpot)
        {
            long gold = Ask(Gold);
            _revivals = [];
            Change(static player => player.TakeDamage(player.MaxHP, null));
            _client.WaitUntil(() => _revivals is ["0", "1"]);
            _client.Requester.OnCustom((int)CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE, onTheSpot ? 0 : 1);
            _client.WaitUntil(() => Ask(static player => !player.IsDead));
            return gold - Ask(Gold);
        }

        static long Gold(Player player) => Purse.BalanceOf(player, Currency.Gold) + Purse.BalanceOf(player, Currency.BindGold);
    }

    [Fact]
    public void WhoHasJustComeIsLeftAloneUntilHeMoves()
    {
        _client.WaitUntil(() => Ask(player => player.HasSpawnProtection));
        Change(player => player.SetPosition(player.Position with { X = player.Position.X + 2 }));
        Assert.False(Ask(player => player.HasSpawnProtection));
    }

    [Fact]
    public void MonstersComeStrikeAndGoHome()
    {
        Change(player => player.SetPosition(player.Position with { X = 0, Z = 36 }));
        Monster wolf = Summon(7, "beast_wolf");
        Position home = wolf.Position;
        wolf.Row.Chase = 40; // nobody waits for him here
        _client.WaitUntil(() => Ask(player => player.HP < player.MaxHP));
        wolf.Row.Chase = 4;
        Change(player => player.SetPosition(player.Position with { X = 60 }));
        Change(_ => wolf.TakeDamage(1, null));
        _client.WaitUntil(() => Ask(_ => wolf.Get(ObjPropDefine.PropFightState, 0) == 0));
        Change(_ => wolf.SetPosition(home with { X = home.X - 4 })); // pushed on its way
        _client.WaitUntil(() => Ask(_ => wolf.Position.DistanceTo(home) < 2 && wolf.HP == wolf.MaxHP));

        // Near its home it defends itself on the way, too.
        Change(player =>
        {
            wolf.SetPosition(home with { X = home.X + 30 });
            wolf.TakeDamage(1, player);
        });
        _client.WaitUntil(() => Ask(_ => wolf.Get(ObjPropDefine.PropFightState, 0) == 0));
        Assert.Equal((0, 1), Ask(player => (StruckAt(player, 28), StruckAt(player, 10))));

        int StruckAt(Player player, float distance)
        {
            wolf.SetPosition(home with { X = home.X + distance });
            wolf.TakeDamage(1, player);
            return wolf.Get(ObjPropDefine.PropFightState, 0);
        }
    }

    /// <summary>
    /// Each of the chief's blows hits who stays, and misses who leaves its mark. After a charge into nothing he stands open.
    /// </summary>
    [Theory]
    [InlineData("60302", 3, 0)]
    [InlineData("60303", 0, 5)]
    [InlineData("60304", 4, 0)]
    public void TheChiefsBlowsCanBeAnswered(string blow, float aside, float back)
    {
        var begun = new List<string>();
        _client.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_SKILL, (_, news, _) =>
        {
            // A boar may come by.
            if (news.GetInt32(0) == (int)ESkillStageType.SKILL_STAGE_TYPE_BEGIN
                && news.GetString(3).StartsWith("603", StringComparison.Ordinal))
                begun.Add(news.GetString(3));
        });
        Change(player => player.World.Rules.Get<Monsters>().Find("bandit_chief")!.Skills = [blow]);
        Change(player => player.SetPosition(player.Position with { X = 0, Z = 36 }));
        Monster chief = Summon(3, "bandit_chief");
        _client.WaitUntil(() => begun.Count == 1);
        Change(player => player.SetPosition(player.Position with { X = player.Position.X - back, Z = player.Position.Z + aside }));
        _client.WaitUntil(() => begun.Count == 2);
        Assert.Equal(blow == "60304" ? "60305" : blow, begun[1]);
        Assert.True(Ask(player => player.HP == player.MaxHP));
        Change(player => player.SetPosition(chief.Position with { X = chief.Position.X - 2 }));
        _client.WaitUntil(() => Ask(player => player.HP < player.MaxHP));
    }

    [Fact]
    public void ManyStandAroundOneAndTwoOfThemStrike()
    {
        Change(player => player.SetPosition(player.Position with { X = 0, Z = 36 }));
        Monster[] pack = [.. Enumerable.Range(0, 5).Select(_ => Summon(6, "beast_wolf"))];
        Change(player => player.Set(ObjPropDefine.PropHP, 1_000_000L));
        _client.WaitUntil(() => Ask(player => pack.All(one => one.Position.DistanceTo(player.Position) < 6)
            && pack.Any(one => one.Position.DistanceTo(player.Position) < 2.5f)));

        // They take turns and go about meanwhile: a heap would stay one.
        _client.WaitUntil(() => Ask(player => pack.Count(one => one.Position.DistanceTo(player.Position) < 3) is 1 or 2
            && pack.Append<Fighter>(player).All(one => pack.All(other => other == one || one.Position.DistanceTo(other.Position) > 1))));
    }

    [Fact]
    public void LevelsMakeStrongerAndTeach()
    {
        (int attack, long health, int skills) = Ask(Strength);
        new DeveloperConsole(_server).Execute("exp 5000");
        Assert.True(Ask(player => player.Level) is >= 5 and < 10);
        (int more, long healthier, int taught) = Ask(Strength);
        Assert.True(more > attack && healthier > health && taught > skills);

        static (int, long, int) Strength(Player player) =>
            (player.Stats.MinAttack, player.HP, player.Container(DataViewRecordNameDefine.SKILLVIEWID).Items.Count);
    }

    [Fact]
    public void WhomManyFightTogetherBleedsNoMoreThanAnother()
    {
        const int Many = 200;

        Monster one = Summon(2), giant = Summon(4);
        Change(player =>
        {
            giant.SetLevel(giant.Level, Many);
            Buffs.Give(one, "buff_bleed", player);
            Buffs.Give(giant, "buff_bleed", player);
        });
        _client.WaitUntil(() => Ask(_ => one.HP < one.MaxHP && giant.HP < giant.MaxHP));
        Assert.True(Ask(_ => giant.MaxHP - giant.HP) < one.MaxHP);
    }

    [Fact]
    public void TrainingAllLeavesNoSkillBehind()
    {
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 10);
            Purse.Change(player, Currency.Copper, (4 * 400) + 900 - Purse.BalanceOf(player, Currency.Copper));
        });
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_SKILL_UPGRADE, (int)CustomSkillSetupMsg.C2S_ESKILL_UPGRADE_MULTI,
            Ask(static player => Levels(player)[0].Id));
        Assert.Equal([3, 2, 2, 2],
            Ask(static player => Levels(player).Select(static skill => skill.Level).Where(static level => level > 1)));

        static (string Id, int Level)[] Levels(Player player) => [.. player.Container(DataViewRecordNameDefine.SKILLVIEWID).Items
            .Select(static skill => (skill.Get(ObjPropDefine.PropConfig, ""), skill.Get("Level", 1)))
            .OrderByDescending(static skill => skill.Item2)];
    }

    [Fact]
    public void ThreeDodgesAreAllThatSomebodyHas()
    {
        const string dodge = "12501";
        Monster boar = Summon(20);
        Change(player => player.Set(ObjPropDefine.PropLevel, 2));
        Use(dodge, boar);
        Use(dodge, boar);
        Assert.Equal(1, Ask(Left));
        Use(dodge, boar);
        Use(dodge, boar);
        Assert.Equal(0, Ask(Left));

        static int Left(Player player) => player.Container(DataViewRecordNameDefine.SKILLVIEWID).Items
            .First(skill => skill.Get(ObjPropDefine.PropConfig, "") == dodge).Get(ObjPropDefine.PropStorageNum, -1);
    }

    [Fact]
    public void ThePotionHealsAndNeedsItsTime()
    {
        Change(player => player.Set(ObjPropDefine.PropHP, 100));
        int bottles = Ask(Bottles);
        Drink();
        Drink();
        _client.WaitUntil(() => _client.Player!.GetTableRows(DataViewRecordNameDefine.CoolDownId) == 1);
        Assert.Equal((bottles - 1, true), Ask(player => (Bottles(player), player.HP is > 100 and < 900)));

        void Drink() => _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, "10000",
            0f, 0f, 0f, 0f, 0f, Ask(player => player.Id), 0, -1);

        static int Bottles(Player player) =>
            player.Container(17).Items.Where(item => item.Get("Config", "") == "Item1010001").Sum(item => item.Get("Amount", 0));
    }

    [Fact]
    public void WhatTheRulesNameExists()
    {
        string[] faults = Ask(player =>
        {
            (TableSource rules, TableSource game) = (player.World.Rules, player.World.Tables);
            SkillRule[] skills = rules.Get<SkillRules>().GetAll();
            return (string[])
            [
                .. rules.Get<Monsters>().GetAll()
                    .Where(monster => game.Get<NpcClientData>().Find(monster.Id) is null)
                    .Select(monster => $"no NPC {monster.Id}"),
                .. rules.Get<Monsters>().GetAll().SelectMany(monster => monster.Skills)
                    .Where(id => skills.All(skill => skill.Id != id || skill.Times.Length == 0))
                    .Select(id => $"no blow {id}"),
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
        Monster monster = Ask(
            player => (Monster)player.World.Spawn(config, player.Scene!, player.Position with { X = player.Position.X + distance }));
        _client.WaitUntil(() => _client.Core.GetSceneObject(monster.Id.ToString()) is not null);
        return monster;
    }

    private void Use(string skill, Monster target)
        => _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, skill, 0f, 0f, 0f, 0f, 0f, target.Id, 0);

    private void Report(string skill, int blow, Monster target)
        => _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT, skill, 0L, blow, 1, target.Id, 0);

    private void PickUp(string key, int count) =>
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_PICK_UP_DROP_ITEM, key, count);

    /// <summary>Asks the server once it has heard all that the client has said.</summary>
    private T Ask<T>(Func<Player, T> question)
    {
        _client.WaitForServer();
        return _server.Read(world => question(world.Players.Single()));
    }

    private void Change(Action<Player> change) => Ask(player =>
    {
        change(player);
        return true;
    });
}
