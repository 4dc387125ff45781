/*
 * Drives a local server through scenarios about combat, partners, potions and attributes, and
 * checks the numbers that come out. A test prepares the player's state with Change, acts through
 * client requests with Send or by direct calls, and then looks at the result with Read or
 * WaitUntil. Partner tests begin with Join, which puts a companion into the player's scene, and
 * often go on to Kill and ActivePartners. Damage tests run from SpawnTarget through DamageOf to
 * UseSkill, which measures the health that the target loses. Collectors from Receive have to exist
 * before the step whose messages they should catch.
 */
using System.Diagnostics;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Partners;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>The effects of skills, talents and attributes, and how partners come and go.</summary>
public sealed class TrainedTests : ServerFixture
{
    /// <summary>
    /// The yardstick for the other skill's damage, and the plain attack wherever a test just needs
    /// a hit.
    /// </summary>
    private const string BasicAttack = "11101";

    /// <summary>
    /// The expected percentage comes from the description table, in the row for the sum of both
    /// levels. The last case has level 10 and 2 additional levels, so it reads row 12101_12 and
    /// fails if the additional levels don't count in combat.
    /// </summary>
    [Theory]
    [InlineData(1, 0)]
    [InlineData(5, 0)]
    [InlineData(10, 2)]
    public void SkillsDealTheDescribedDamage(int level, int additionalLevels)
    {
        const string skill = "12101";
        Monster boar = SpawnTarget();
        int percent = Read(player =>
        {
            player.Container(DataViewRecordNameDefine.SKILLVIEWID).Items
                .First(static known => known.Get(ObjPropDefine.PropConfig, "") == skill).Set("Level", level);
            player.Set(ObjPropDefine.IncreaseSkillLevel, additionalLevels);
            return TemplateUtilTools.IntParse(
                player.World.Tables.Get<SkillDescPackData>().Find($"{skill}_{level + additionalLevels}")!.strA);
        });
        // Both damages come from the same constant attack, so their ratio is the skill's
        // percentage: 1,500,000 against 1,000,000 would give 150. Rounding absorbs fractions lost
        // in whole-number damage.
        Assert.Equal(percent, Math.Round(100.0 * DamageOf(skill, boar) / DamageOf(BasicAttack, boar)));
    }

    [Fact]
    public void PlayersAreToldWhenASkillIsUnlocked()
    {
        // The collector comes before the change of the level, because that change causes the
        // message.
        ServerMessages skills = Receive(CallbackDefine.SERVER_CUSTOMMSG_SKILL_UPGRADE);
        Change(static player => player.Set(ObjPropDefine.PropLevel, 3));
        WaitUntil(() => skills.All<string>(CustomSkillSetupMsg.ESKILL_SETUP_SKILL_UNLOCKED).Contains("12201"));
    }

    /// <summary>
    /// Both measurements go through Join, which sets the level to 20 each time, so a difference
    /// can't come from the level.
    /// </summary>
    [Fact]
    public void TalentsMakeAPartnerStronger()
    {
        (CombatStats common, long health) = Strength("Pet001");
        foreach (string book in (string[])["Item8840011", "Item8840021", "Item8840031"])
        {
            // The book must be in the bag before the request that uses it up is sent.
            Change(player => Bag.Add(player, book, 1));
            Send(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_TALENT_LEARN, "Pet001", book);
        }
        (CombatStats great, long improvedHealth) = Strength("Pet001");
        Assert.True(great.MinAttack > common.MinAttack && great.Accuracy > common.Accuracy && improvedHealth > health);
    }

    /// <summary>Players can't change their partner right after summoning one, so the next partner comes a little later.</summary>
    [Fact]
    public void ADefeatedPartnerIsReplacedEvenRightAfterItsArrival()
    {
        // The second partner is given before the first is defeated, so that a replacement is
        // available at that moment.
        Change(static player => Partners.GivePartner(player, "Pet002"));
        Kill(Join("Pet001"));
        WaitUntil(() => ActivePartners().Contains("partner_ferryman"));
    }

    [Fact]
    public void TheNextPartnerComesOnceReplacementIsAllowed()
    {
        Change(static player => Partners.GivePartner(player, "Pet002"));
        // The values run against intuition: 1 holds the replacement back, and the 0 sent further
        // down allows it again.
        Send(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_AUTO_WORK_SELECT, 1);
        Kill(Join("Pet001"));
        WaitUntil(() => ActivePartners().Length == 0);
        Send(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_AUTO_WORK_SELECT, 0);
        WaitUntil(() => ActivePartners().Contains("partner_ferryman"));
    }

    [Fact]
    public void ADefeatedPartnerReturnsOnceItsCooldownIsPaid()
    {
        Companion fallen = Join("Pet001");
        // Ending the cooldown costs gold, so the player needs some before the request.
        Change(static player => Purse.Change(player, Currency.Gold, 100));
        Kill(fallen);
        // Without this wait, the later wait for one active partner could be met by the fallen one
        // that hasn't left the scene yet.
        WaitUntil(() => ActivePartners().Length == 0);
        var since = Stopwatch.StartNew();
        Send(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_CLEAR_CD, "Pet001");
        WaitUntil(() => ActivePartners().Length == 1);
        Assert.InRange(since.Elapsed.TotalSeconds, 0, 8);
    }

    /// <summary>Otherwise it would attack the player's killer and be defeated before the player revives.</summary>
    [Fact]
    public void TheNextPartnerWaitsUntilThePlayerRevives()
    {
        Change(static player => Partners.GivePartner(player, "Pet002"));
        Companion first = Join("Pet001");
        // The player has to fall before the partner does. In the other order, a replacement could
        // rightly arrive while the player is still alive.
        Change(static player => player.TakeDamage(player.MaxHP, null));
        Kill(first);
        WaitUntil(() => !ActivePartners().Contains("partner_swordswoman"));
        // Gives a wrong replacement time to show up. An immediate check would pass even if one
        // came a moment later.
        Wait(2);
        Assert.Empty(ActivePartners());
        var since = Stopwatch.StartNew();
        Change(static player => player.Revive());
        WaitUntil(() => ActivePartners().Contains("partner_ferryman"));
        Assert.InRange(since.Elapsed.TotalSeconds, 0, 8);
    }

    [Fact]
    public void PartnersCanBeVisitedByCardFiveTimesADay()
    {
        const int byCard = 2;
        // Adds the difference to the current balance, so the player has exactly 9,000 copper
        // whatever the start was.
        Change(static player => Purse.Change(player, Currency.Copper, 9_000 - Purse.BalanceOf(player, Currency.Copper)));
        foreach (string partner in (string[])["Pet002", "Pet003", "Pet002", "Pet003", "Pet002", "Pet003"])
            Send(CustomHeader.CLIENT_CUSTOMMSG_PET, (int)CSPartnerMsg.PET_VISIT, byCard, partner);
        // Five visits at 1,000 copper each leave 4,000 of 9,000. That would still pay for the
        // sixth, so it is the daily limit and not a lack of money that stops it.
        Assert.Equal(4_000, Read(static player => Purse.BalanceOf(player, Currency.Copper)));
    }

    [Fact]
    public void APartnerRecoversAfterAFight()
    {
        Companion partner = Join("Pet001");
        // A twentieth of the health wounds the partner without defeating it. The attacker is null,
        // so there is nobody to fight back against.
        Change(_ => partner.TakeDamage(partner.MaxHP / 20, null));
        WaitUntil(() => Read(_ => partner.HP == partner.MaxHP));
    }

    [Fact]
    public void ANearlyDeadPartnerDoesNotHealWhenItsStrengthFallsAndRises()
    {
        Companion partner = Join("Pet001");
        // At least 1 means the partner survived the fall of its maximum, and at most 10 means the
        // rise gave nothing back. If the maximum went from 2,000 to 1,000 and back and the gain
        // were added to the health, the result would be 1,010 and fail.
        Assert.InRange(Read(player =>
        {
            player.Set(ObjPropDefine.PropLevel, 40);
            partner.TakeDamage(partner.HP - 10, null);
            player.Set(ObjPropDefine.PropLevel, 20);
            player.Set(ObjPropDefine.PropLevel, 40);
            return partner.HP;
        }), 1, 10);
    }

    [Fact]
    public void ADefeatedPartnerWithoutASlotDoesNotReturn()
    {
        Kill(Join("Pet001"));
        Send(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_ARRAY_OFF, "Pet001");
        // The cooldown is set to zero so that it can't be what keeps the partner away. Only the
        // lost slot is left as a reason.
        Change(static player => player.Container(DataViewRecordNameDefine.VIEWPORT_PARTNER)[1]!.Set("WorkCD", 0L));
        WaitUntil(() => ActivePartners().Length == 0);
        Wait(3);
        Assert.Empty(ActivePartners());
    }

    /// <summary>Partners fight on for eight seconds after the last attack, but not against somebody who is no longer an enemy.</summary>
    [Fact]
    public void PartnersStopFightingWhenThePlayerMakesPeace()
    {
        Companion partner = Join("Pet001");
        // Join has left the player at level 20. The other role is raised to 40, and the player is
        // moved to its position and set to attack everybody, so that a hit can count.
        Change(static player =>
        {
            Player other = player.World.Role("Odo Marsh")!;
            other.Set(ObjPropDefine.PropLevel, 40);
            player.Set(ObjPropDefine.PKModel, (int)PkT.PT_KILL_ALL);
            player.SetPosition(other.Position);
        });
        // Repeats the hit until it is reported as successful, since a single one may fail.
        WaitUntil(() => Read(
            static player => CombatActions.Hit(
                player.World.Role("Odo Marsh")!, player, player.World.Rules.Get<SkillRules>().Of(BasicAttack), 0, 0)));
        WaitUntil(() => Fights() == 1);
        Change(static player => player.Set(ObjPropDefine.PKModel, (int)PkT.PT_PEACE));
        var since = Stopwatch.StartNew();
        WaitUntil(() => Fights() == 0);
        // The limit lies below the eight seconds that a partner fights on by itself, so a fight
        // that merely ran out would fail here.
        Assert.InRange(since.Elapsed.TotalSeconds, 0, 6);

        int Fights() => Read(_ => partner.Get(ObjPropDefine.PropFightState, 0));
    }

    [Fact]
    public void ASearchFindsTalentsOfDifferentTypesForAllSlots()
    {
        Join("Pet001");
        Change(player =>
        {
            // Marks seven places in column 2 so that the search has seven slots to fill. The item
            // added below pays for that search.
            var talents = Talents(player);
            for (int place = 0; place < 7; place++)
                talents.Set(place, 2, 1);
            Bag.Add(player, "Item8030001", 1);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_TALENT_GRASP, "Pet001");
        Send(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_TALENT_GRASP_SAVE, 0);
        // Counts different types, so two talents of the same type would bring the number below
        // seven.
        Assert.Equal(7, Read(static player => TalentTypes(player).Distinct().Count()));
    }

    [Fact]
    public void ALockedTalentReplacesItsTwinAmongTheFoundOnes()
    {
        Join("Pet001");
        Change(static player =>
        {
            Purse.Change(player, Currency.Gold, 100);
            // Writes the result of a search directly, which makes it predictable. The format is
            // the partner, a colon, and the talents in the order of their slots.
            player.Set("PetTalentsFound", "Pet001:Gift121,Gift111,Gift131");
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_TALENT_ENGRAVE, "Pet001", "Gift120", 1);
        Send(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_TALENT_GRASP_SAVE, 0);
        // The found order was Gift121, Gift111, Gift131. Locking Gift120 drops its twin Gift121
        // and puts Gift120 into the second slot, so Gift111 moves to the first one and Gift131
        // stays third.
        Assert.Equal(["Gift111", "Gift120", "Gift131"],
            Read(static player => Enumerable.Range(0, 3).Select(place => Talents(player).Get<string>(place, 0)).ToArray()));
    }

    [Fact]
    public void ASearchIsFreeWhenAllTalentsAreLockedAndKeepsLaterSlots()
    {
        const string book = "Item8030001";
        Join("Pet001");
        Change(static player =>
        {
            player.Container(DataViewRecordNameDefine.VIEWPORT_PARTNER)[1]!.Set("Level", 20);
            Talents(player).Set(2, 0, "Gift130");
            // Column 1 holds the lock and column 0 the talent itself. With all three places locked
            // there is nothing left to search for.
            for (int place = 0; place < 3; place++)
                Talents(player).Set(place, 1, 1);
            // The later step consumes an item, which is looked up in the table and put into the
            // bag in the required number.
            PartnerOrderTpl step = player.World.Tables.Get<PartnerOrderData>().GetStepsInfoByIDAndStepsLevel("Pet001", 1)!;
            Bag.Add(player, step.consumeItem, step.consumeItemN);
            Bag.Add(player, book, 1);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_TALENT_GRASP, "Pet001");
        // The book is still there, so the search with everything locked cost nothing.
        Assert.Equal(1, Read(static player => Bag.CountOf(player, book)));

        // Before the found talents are saved, a step opens a fourth slot.
        Send(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_TALENT_ENGRAVE, "Pet001", "Gift130", 0);
        Send(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_TALENT_GRASP, "Pet001");
        Send(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_RISE_STEP, "Pet001");
        // Read after the step and before saving, so it has to list the fourth slot too. The last
        // assertion compares this text with the four saved talents.
        string shown = Read(static player => player.Get("PetTalentsFound", ""));
        Send(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_TALENT_GRASP_SAVE, 0);
        Assert.Equal(4, Read(static player => TalentTypes(player).Distinct().Count()));
        Assert.Equal(shown, "Pet001:" + Read(static player =>
            string.Join(',', Enumerable.Range(0, 4).Select(place => Talents(player).Get<string>(place, 0)))));
    }

    [Fact]
    public void ATrainedPartnerSkillTakesEffectAtOnce()
    {
        const string healer = "Pet003", skill = "P1301";
        Join(healer);
        Change(static player => player.Container(DataViewRecordNameDefine.VIEWPORT_PARTNER)[1]!.Set("StepLevel", 4));
        Change(static player => Purse.Change(player, Currency.Copper, 100_000));
        Send(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_RISE_SKILL, healer, skill);
        ServerMessages numbers = Receive(CallbackDefine.SERVER_CUSTOMMSG_DISPLAY);
        // The percentage is read from the row of level 2, so the healing only matches if the
        // training has already taken effect. A single point of health leaves room for the full
        // amount.
        int percent = Read(static player =>
        {
            player.Set(ObjPropDefine.PropHP, 1L);
            return TemplateUtilTools.IntParse(player.World.Tables.Get<SkillDescPackData>().Find($"{skill}_2")!.strA);
        });
        WaitUntil(() => numbers.Has(CustomDisplayType.CUSTOM_ADD_HP));
        // Multiplies before dividing, as whole numbers are used: 1,005 health at 7 % gives 70,
        // while dividing first would give 0.
        Assert.Equal(Read(player => player.MaxHP * percent / 100), FirstHealing(numbers));
    }

    [Fact]
    public void ATriggeredSoulSkillDoublesTheSoulsAttributes()
    {
        Monster boar = SpawnTarget();
        Change(static player =>
        {
            player.Record(DataViewRecordNameDefine.EquStrengthenRecordId).Set(0, 2, "Soul1201");
            player.Record(DataViewRecordNameDefine.PassivitySkillRecordName).Add(2011, 1, 1);
            // The change of the level recalculates the attributes with the soul in place, so the
            // values read next are the right starting point.
            player.Set(ObjPropDefine.PropLevel, 2);
        });
        (int attack, int power) = Read(Strength);
        // The skill triggers by chance, so attacks are repeated until its effect is set. The
        // assertion inside ends the loop after 200 attacks instead of letting it run forever.
        for (int cast = 0; Read(static player => player.Get(ObjPropDefine.PSAddEffect, 0)) == 0; cast++)
        {
            Assert.True(cast < 200, "the soul's skill doesn't trigger");
            UseSkill(BasicAttack, boar);
        }
        // The effect raises the attack by 39 but not the power, and a copy of the player doesn't
        // inherit it.
        Assert.Equal((attack + 39, power), Read(Strength));
        Assert.Equal((attack, power), Read(static player => Strength(player.CreateCopy())));

        static (int, int) Strength(Player player) => (player.Get(ObjPropDefine.PropMinAttack, 0), player.Power);
    }

    [Fact]
    public void TheGuardReducesDamageUntilItBreaks()
    {
        Change(static player => player.SetPosition(player.Position with { X = 0, Z = 36 }));
        Change(static player =>
        {
            // With a reduction of 100 %, each hit still deals one point of damage.
            player.Set(ObjPropDefine.PropGaintDecHurtRate, 10_000);
            player.Set(ObjPropDefine.PropGaintVal, 1);
            var wolf = (Monster)player.World.Spawn("beast_wolf", player.Scene!, player.Position with { X = player.Position.X + 2 });
            // One point of damage from the player is enough to make the wolf fight back.
            wolf.TakeDamage(1, player);
        });
        WaitUntil(() => Read(static player => player.HP < player.MaxHP));
        // The first hit costs one health and uses up the guard of 1. The default of -1 tells a
        // missing property from a guard that has fallen to 0.
        Assert.Equal((1, 0), Read(static player => ((int)(player.MaxHP - player.HP), player.Get(ObjPropDefine.PropGaintVal, -1))));
        WaitUntil(() => Read(static player => player.HP < player.MaxHP - 1));
    }

    [Theory]
    [InlineData(0, 40)]
    [InlineData(3, 50)]
    [InlineData(7, 70)]
    public void ThePotionHealsVipsAsDescribed(int vip, int percent)
    {
        ServerMessages numbers = Receive(CallbackDefine.SERVER_CUSTOMMSG_DISPLAY);
        Change(player =>
        {
            // Health is set to 1 so that even 70 % of the maximum fits in and the healing isn't
            // cut off.
            player.Set(ObjPropDefine.PropVipLevel, vip);
            player.Set(ObjPropDefine.PropHP, 1L);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, "10000", 0f, 0f, 0f, 0f, 0f, Read(static player => player.Id), 0);
        WaitUntil(() => numbers.Has(CustomDisplayType.CUSTOM_ADD_HP));
        Assert.Equal(Read(player => player.MaxHP * percent / 100), FirstHealing(numbers));
    }

    /// <summary>
    /// Collects the names of attributes that don't help, so a failure lists them together instead
    /// of stopping at the first.
    /// </summary>
    [Fact]
    public void EachAttributeMakesThePlayerStronger()
    {
        Assert.Empty(Read(static player =>
        {
            TableSource game = player.World.Tables;
            var drawn = player.Container(DataViewRecordNameDefine.VIEWPORT_MERIDIAN_BOX)[1]!.Record("random_pak_rec");

            // The speed of mounts only counts while riding.
            return TableSource.Assets.Keys.Where(static table => table.IsAssignableTo(typeof(TemplateDict<int, PropPackNew>)))
                .SelectMany(table => ((TemplateDict<int, PropPackNew>)game.Get(table)).GetAll())
                .SelectMany(static pack => pack.GetPropsList().Keys)
                .Concat(game.Get<EquipAddPackData>().GetAll().Select(static row => row.PropName)).Distinct()
                .Where(static name => name != "RunSpeedAdd")
                .Where(name =>
                {
                    (var before, int power) = (Strength(player), player.Power);
                    // The number combines attribute and value, so the attribute with ID 7 is added
                    // as 700,020. Rows from earlier names stay in the record, which is why the
                    // comparison values are taken anew for each name.
                    drawn.Add((game.Get<PropAnalysisData>().GetAll().First(kind => kind.PropName == name).ID * 100_000) + 20, 0);
                    return Strength(player) == before || player.Power <= power;
                }).ToArray();
        }));

        // A change of the level recalculates all attributes.
        static (CombatStats, long, int, int, int) Strength(Player player)
        {
            // Two different levels make sure that there is a change even if the player is already
            // at level 3. Each call ends at the same level, so the results can be compared.
            player.Set(ObjPropDefine.PropLevel, 2);
            player.Set(ObjPropDefine.PropLevel, 3);
            return (player.Stats, player.MaxHP, player.Get(ObjPropDefine.IncreaseSkillLevel, 0),
                player.Get(ObjPropDefine.PropMaxGaintVal, 0), player.Get(ObjPropDefine.ReduceCold, 0));
        }
    }

    /// <summary>The types of the first partner's talents.</summary>
    private static IEnumerable<int> TalentTypes(Player player) => Enumerable.Range(0, 8)
        .Select(place => player.World.Tables.Get<PartnerGiftData>().GetTpl(Talents(player).Get<string>(place, 0))?.Type).OfType<int>();

    /// <summary>
    /// Needs a partner in the first place, so a test calls Join before it. Each row is a slot, with
    /// the talent in column 0.
    /// </summary>
    private static World.Record Talents(Player player) =>
        player.Container(DataViewRecordNameDefine.VIEWPORT_PARTNER)[1]!.Record("pet_talent_rec");

    /// <summary>
    /// Fails if no healing has arrived yet, so callers first wait until the collector has one.
    /// </summary>
    private static int FirstHealing(ServerMessages numbers) =>
        numbers.All<(string Target, int Amount)>(CustomDisplayType.CUSTOM_ADD_HP).First().Amount;

    /// <summary>
    /// Brings the player to level 20 and sends the partner into the fight. A partner is given only
    /// if no companion is in the scene, so a second call doesn't give it again. Single fails unless
    /// exactly one companion is there afterwards.
    /// </summary>
    private Companion Join(string partner)
    {
        Change(player =>
        {
            player.Set(ObjPropDefine.PropLevel, 20);
            if (!player.Scene!.Entities.OfType<Companion>().Any())
                Partners.GivePartner(player, partner);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_WORK_FIGHT, partner);
        return Read(static player => player.Scene!.Entities.OfType<Companion>().Single());
    }

    /// <summary>
    /// The full maximum is enough at any current health. The companion may stay in the scene for a
    /// moment, so callers wait for its departure.
    /// </summary>
    private void Kill(Companion companion) => Change(_ => companion.TakeDamage(companion.MaxHP, null));

    /// <summary>
    /// Returns names such as partner_ferryman, not the IDs such as Pet002 that requests use.
    /// </summary>
    private string[] ActivePartners() => Read(static player =>
        player.Scene!.Entities.OfType<Companion>().Select(static partner => partner.Get(ObjPropDefine.PropConfig, "")).ToArray());

    /// <summary>
    /// Not a mere query: it calls Join and so changes the player's level and the scene.
    /// </summary>
    private (CombatStats Stats, long Health) Strength(string partner)
    {
        Companion companion = Join(partner);
        return Read(_ => (companion.Stats, companion.MaxHP));
    }

    /// <summary>Spawns a monster that doesn't die, and gives the player a constant attack.</summary>
    private Monster SpawnTarget() => Read(static player =>
    {
        player.SetStats(player.Stats with { MinAttack = 1_000_000, MaxAttack = 1_000_000 });
        var boar = (Monster)player.World.Spawn("beast_boar", player.Scene!, player.Position with { X = player.Position.X + 2 });
        // The maximum is raised first because the healing takes its amount from it. Even 800 hits
        // of 1,000,000 take less than a thousandth of this health.
        boar.Set(ObjPropDefine.PropMaxHP, 1_000_000_000_000);
        boar.Heal(boar.MaxHP);
        return boar;
    });

    /// <summary>The damage of a hit that neither misses nor is critical: the minimum of several hits.</summary>
    private long DamageOf(string skill, Monster boar)
    {
        var hits = new List<long>();
        for (int cast = 0; cast < 4; cast++)
        {
            // Cooldowns are cleared before each cast, or the repeated casts would be refused.
            Change(static player => player.Record(DataViewRecordNameDefine.CoolDownId).Clear());
            hits.AddRange(UseSkill(skill, boar));
        }
        // Misses count as 0 and are left out, and critical hits are larger than the minimum. If
        // all 16 values were 0, Min would throw.
        return hits.Where(static damage => damage > 0).Min();
    }

    /// <summary>Uses a skill. Returns the damage of four hits: 0 for each that misses, or that the skill doesn't have.</summary>
    private long[] UseSkill(string skill, Monster boar)
    {
        Send(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, skill, 0f, 0f, 0f, 0f, 0f, boar.Id, 0);
        // The first request starts the skill, then each hit is reported by its number from 1 to 4.
        // Its damage is the health before minus the health after. The array is filled at once, so
        // the requests are sent in order before the method returns.
        return [.. Enumerable.Range(1, 4).Select(hit =>
        {
            long before = Read(_ => boar.HP);
            Send(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT, skill, 0L, hit, 1, boar.Id, 0);
            return before - Read(_ => boar.HP);
        })];
    }
}
