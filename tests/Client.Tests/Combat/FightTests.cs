/*
 * Puts the player's role into a scene, feeds it server messages or direct calls, advances the time
 * and checks damage numbers, targets, requests and positions. The constructor prepares what the
 * tests share: the current scene, the role at z = −3, the panel for the numbers and a
 * FightControl. StartSkill and SendDamage imitate the messages of one attack and are tied together
 * by the same cast number. The scene and the locked target are static state, so Dispose clears the
 * scene, and tests that depend on a certain target lock it themselves.
 */
using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Features.Battles;
using Orrin.Client.Login;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Movement.AutoPlay;
using Orrin.Client.Movement.Keys;
using Orrin.Client.Objects;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Objects;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using Orrin.Framework.Tools.Maths;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Tests.Combat;

/// <summary>Fights in a flat scene, with the real animation clips. The test sends the server's messages.</summary>
public sealed class FightTests : SceneFixture
{
    private const string Thrust = "11101";
    private const int EnemyNation = 9;

    private readonly CRoleObject _role;

    public FightTests()
    {
        // The role takes the ident that the core reports for the player, and the cast fails at
        // once if Show yields another class of object.
        var core = (GameCore)Instance.Get<Game>()!.GetCore();
        GameSceneManager.mScene = core.GetCurrentScene();
        GameSceneManager.mScene!.SetPropInt("AttackType", 0);
        _role = (CRoleObject)Show(SampleServer.Add(ParseId(core.GetPlayerIdent()), CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER, new(0, 0, -3),
            (ObjPropDefine.PropResource, "11"), (ObjPropDefine.PropDead, 0), (ObjPropDefine.PropCantAttack, 0),
            (ObjPropDefine.PropHP, 100L), (ObjPropDefine.PropMaxHP, 100L))!);
        // NumberCount looks for its items below this panel, so the panel has to exist and be
        // loaded before a test starts.
        UIManager.CreatePanel<HurtTextPanel>();
        new Node("fight").AddComponent<FightControl>();
        FinishLoading();
    }

    private static VirtualKeyControl Keys => Instance.Get<VirtualKeyControl>()!;

    private static int NumberCount => CountNumbers(UIManager.GetPanelScript<HurtTextPanel>()!);

    public override void Dispose()
    {
        GameSceneManager.mScene = null;
        base.Dispose();
    }

    /// <summary>
    /// The damage message arrives right after the skill starts, but the number has to wait for the
    /// hit in the animation: none after 0.1 s, one after 0.45 s.
    /// </summary>
    [Fact]
    public void DamageIsShownWhenTheAttackHits()
    {
        var attacker = Show(AddPlayer());
        StartSkill(attacker, Thrust);
        SendDamage(attacker, hit: 0);
        Advance(0.1);
        Assert.Equal(0, NumberCount);
        Advance(0.35);
        Assert.Equal(1, NumberCount);
    }

    /// <summary>In a great battle, hundreds of skills start while one heals.</summary>
    [Fact]
    public void HealingIsShownWhileManySkillsStart()
    {
        const long castNumber = 7_000_000;
        // The healing below belongs to the first of these thousand casts, so that cast's entry has
        // to outlast the 999 added after it.
        for (int i = 0; i < 1000; i++)
            MessageHandler.AddCastSkillInfo(new() { Uid = castNumber + i, StrIdent = _role.mstrIdent });
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_EFFECT,
            (int)MathUtils.SpellInt((int)ESkillEventType.SKILL_HIT_DAMAGE, (int)ESkillStageEffectType.eSkillStageEffectType_AddHP, 0, 0),
            castNumber, SampleServer.IdOf(_role), 50);
        Advance(0.1);
        Assert.Equal(1, NumberCount);
    }

    /// <summary>Each server counts its own casts.</summary>
    [Fact]
    public void HealingIsShownIfTheLastServerUsedTheSameCastNumber()
    {
        const long castNumber = 8_000_000;
        // This leftover entry has the same number but another caster. The begin message below
        // names the role for that number, and the healing has to follow the newer entry.
        MessageHandler.AddCastSkillInfo(new() { Uid = castNumber, StrIdent = "somebody there" });
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_BEGIN,
            0, castNumber, "", SampleServer.IdOf(_role), 0f);
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_EFFECT,
            (int)MathUtils.SpellInt((int)ESkillEventType.SKILL_HIT_DAMAGE, (int)ESkillStageEffectType.eSkillStageEffectType_AddHP, 0, 0),
            castNumber, SampleServer.IdOf(_role), 50);
        Advance(0.1);
        Assert.Equal(1, NumberCount);
    }

    /// <summary>
    /// The hit comes last, behind a thousand buff numbers. Only HigherContent is counted, so the
    /// test passes if the hit gets its place there without waiting for the buffs.
    /// </summary>
    [Fact]
    public void HitsAreShownDuringMuchDamageFromBuffs()
    {
        var enemy = Show(AddEnemy(new(0, 0, -1)));
        for (int i = 0; i < 1000; i++)
            enemy.DisplayInfo("1", (int)EHIT_TYPE.BUFF_HIT_DECHP, false, false);
        enemy.DisplayInfo("50", (int)EHIT_TYPE.PHY_HIT_TYPE_VA, false, false);
        Advance(0.7);
        Assert.Equal(1, UIManager.GetPanelScript<HurtTextPanel>()!.Node.FindBelow("HigherContent")!.ChildCount);
    }

    /// <summary>
    /// The hit falls into the cutscene, which lasts another 5 s. No number may appear afterwards,
    /// so the hit must not be stored until the panel is visible again.
    /// </summary>
    [Fact]
    public void HitsDuringACutsceneAreNotShownAfterIt()
    {
        var enemy = Show(AddEnemy(new(0, 0, -1)));
        UIManager.VisibleCG(true);
        enemy.DisplayInfo("50", (int)EHIT_TYPE.PHY_HIT_TYPE_VA, false, false);
        Advance(5);
        UIManager.VisibleCG(false);
        Advance(0.1);
        Assert.Equal(0, NumberCount);
    }

    /// <summary>
    /// Hit 3 is not reached by this attack. After 0.45 s, when hit 0 would already be visible,
    /// there is still no number; by 1.05 s the damage has to be shown all the same, or it would be
    /// lost.
    /// </summary>
    [Fact]
    public void DamageOfAHitThatNeverHappensIsShownAfterTheSkill()
    {
        var attacker = Show(AddPlayer());
        StartSkill(attacker, Thrust);
        SendDamage(attacker, hit: 3);
        Advance(0.45);
        Assert.Equal(0, NumberCount);
        Advance(0.6);
        Assert.Equal(1, NumberCount);
    }

    /// <summary>The boss waits in the air for the player to dodge. Here, the player leaves instead.</summary>
    [Fact]
    public void APausedAttackContinuesWhenNobodyCanDodgeIt()
    {
        var boss = Show(AddEnemy(new(0, 0, -1)));
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_START_SCENE, 0, boss.mstrIdent, Thrust);
        Advance(0.5);
        // Called directly instead of waiting for the clip to reach its pause. The speed of 0
        // proves that the attack really stands still before the role leaves.
        boss.frameEvt!.OnAnimatorStop(new());
        Assert.Equal(0, boss.mAnimator!.Speed);
        // Removing the role has to set the boss going again, since no dodge can come any more.
        _role.OnRemoveObjectBefore(true);
        Assert.Equal(1, boss.mAnimator!.Speed);
    }

    /// <summary>
    /// The same property marks a tower on an enemy and a battering ram on the role. Without the ram
    /// both enemies are targets; with it the soldier drops out.
    /// </summary>
    [Fact]
    public void AutoCombatWithABatteringRamOnlyAttacksTowers()
    {
        CGameObject soldier = Show(AddEnemy(new(0, 0, -1))), tower = Show(AddEnemy(new(0, 0, 6)));
        SampleServer.Set(tower, ObjPropDefine.PropFrontierTransState, 1);
        Assert.Equal((true, true), AreTargets());
        SampleServer.Set(_role, ObjPropDefine.PropFrontierTransState, 1);
        Assert.Equal((false, true), AreTargets());

        (bool Soldier, bool Tower) AreTargets() => (new HangUpFinding().Exist(soldier), new HangUpFinding().Exist(tower));
    }

    /// <summary>If it stood still, the player would attack it there, although the server has already moved it home.</summary>
    [Fact]
    public void APushedMonsterWalksOnWhenTheServerRepeatsTheMovement()
    {
        var home = new Vector3(6, 0, 8);
        var enemy = Show(AddEnemy(new(0, 0, -1)));
        SampleServer.Move(enemy, home, 8);
        Advance(0.1);
        // The push interrupts the walk that began 0.1 s before.
        SkillProcessControl.PlayObjActionDamage(_role, enemy, new() { attackedDistance = 0.3f, time = 0.1f });
        Advance(0.3);
        // The destination is the same as in the first message, so a client that skipped repeated
        // destinations would leave the monster where the push ended.
        SampleServer.Move(enemy, home, 8);
        Advance(2);
        // The height is left out, because only the place on the ground matters here.
        Assert.InRange(Vector2.Distance(new(home.X, home.Z), new(enemy.Position.X, enemy.Position.Z)), 0, 0.5f);
    }

    /// <summary>The ground ends at z = 20.</summary>
    [Fact]
    public void TheServerIsToldWhereAnObstacleStopsAPushedMonster()
    {
        var enemy = Show(AddEnemy(new(0, 0, 18)));
        // From z = 18 a push of 5 would end at 23, beyond the ground. The monster has to stop
        // between 18.5 and 20, and atkRepelDis must hold that place and not the planned one.
        SkillProcessControl.PlayObjActionDamage(_role, enemy, new() { attackedDistance = 5, time = 0.1f });
        Advance(0.5);
        Assert.InRange(enemy.Position.Z, 18.5f, 20);
        Assert.Equal(enemy.Position.Z, enemy.atkRepelDis.Z, 0.1f);
    }

    /// <summary>The dialogue would hide the attack and the attacker.</summary>
    [Fact]
    public void ADialogueEndsWhenAnotherPlayerAttacks()
    {
        UIManager.CreatePanel<TaskDialoguePanel>(static window => window.Play(new() { talkId = "task_102_end" }));
        FinishLoading();
        // A monster's attack comes first and must leave the dialogue open. This shows that it is
        // the attacking player, not the damage as such, that closes it.
        SkillProcessControl.PlayDamageAction(_role, Show(AddEnemy(new(0, 0, -1))), new());
        Assert.True(UIManager.HasPanel<TaskDialoguePanel>());
        SkillProcessControl.PlayDamageAction(_role, Show(AddPlayer()), new());
        Assert.False(UIManager.HasPanel<TaskDialoguePanel>());
    }

    /// <summary>The role stands at z = −3 and faces +z.</summary>
    [Theory]
    [InlineData("11201", 0, 0, 2, true)]
    [InlineData("11201", 1.5, 0, 1.5, true)]
    [InlineData("11201", 0, 0, -2, false)]
    [InlineData("11201", 0, 0, 9, false)]
    [InlineData("12301", 0, 0, 5, true)]
    public void ASkillHitsEnemiesInFrontOfTheRole(string skill, float x, float y, float z, bool isHit)
    {
        // The rows give positions relative to the role, so z = 2 becomes −1 in the scene. The
        // third row is behind the role and the fourth too far ahead.
        var enemy = AddEnemy(new(x, y, z - 3));
        var range = TemplateRow<PlayEffectInfoDict, PlayEffectInfo>(skill).Effects[0].skillRange;
        Assert.Equal(isHit,
            SkillProcessControl.GetSkillTarget(range, _role.Position, Vector3.UnitZ, SkillControl.GetSkillInfo(skill), _role).Contains(
                enemy));
    }

    /// <summary>
    /// The numbers after the first are the expected indexes, nearest enemy first. With a limit of
    /// two, selecting enemy 4 gives 0 and 4: the selected target takes the second place, which
    /// enemy 1 would get otherwise.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 1)]
    [InlineData(1, 0, 1)]
    [InlineData(4, 0, 4)]
    public void ASkillHitsALimitedNumberButAlwaysItsTarget(int selected, params int[] expected)
    {
        var crowd = new CGameObject[5];
        // The enemies stand 1 to 1.4 in front of the role, in the order of their indexes, so the
        // range excludes none of them and just the hit count limits the result.
        for (int i = 0; i < crowd.Length; i++)
            crowd[i] = AddEnemy(new(0, 0, -2 + i * 0.1f));
        SkillControl.FindLockTarget(_role, crowd[selected], false);
        var range = new SkillRangeInfo { strHitRangeType = HitRangT.ForCircleRadius, iHitRangePosCylinder = 4 };
        Assert.Equal(Array.ConvertAll(expected, i => crowd[i]),
            SkillProcessControl.GetSkillTarget(range, _role.Position, Vector3.UnitZ, new SkillInfo { iHitCount = 2 }, _role));
    }

    /// <summary>
    /// Another player is a friend until its camp differs, and a monster is an enemy because of its
    /// nation. A peaceful scene overrides this and makes even the monster a friend.
    /// </summary>
    [Fact]
    public void EnemiesDependOnTheCampAndTheScene()
    {
        var stranger = AddPlayer();
        var beast = AddEnemy(Vector3.Zero);
        Assert.Equal(CampRela.NATION_BATTLE_FRIEND, CampManager.GetNationRelaByScene(_role, stranger));
        Assert.Equal(CampRela.NATION_BATTLE_ENEMY, CampManager.GetNationRelaByScene(_role, beast));
        stranger.mCamp = 2;
        Assert.Equal(CampRela.NATION_BATTLE_ENEMY, CampManager.GetNationRelaByScene(_role, stranger));
        GameSceneManager.mScene!.SetPropInt("AttackType", (int)CampManager.SceneAttackType.SCENE_ATTACK_PEACE);
        Assert.Equal(CampRela.NATION_BATTLE_FRIEND, CampManager.GetNationRelaByScene(_role, beast));
    }

    [Fact]
    public void TheTargetIsClearedWhenItDiesOrIsTooFarAway()
    {
        var enemy = Show(AddEnemy(new(0, 0, -1)));
        // Two ways to lose a target: it dies, or it moves to z = 18.9, which is 21.9 away from the
        // role but still on the ground.
        foreach (var end in (Action[])[() => SampleServer.Set(enemy, ObjPropDefine.PropDead, 1),
            () => SampleServer.SetPosition(enemy, new(0, 0, 18.9f))])
        {
            SkillControl.FindLockTarget(_role, enemy, false);
            // The lock has to survive a short time first, so that its later loss is due to the
            // change and not to the passing of time.
            Advance(0.04);
            Assert.Equal(enemy, SkillControl.CurrentLock);
            end();
            Advance(0.1);
            Assert.Null(SkillControl.CurrentLock);
            // Revives the enemy, because the second round has to start with a living target.
            SampleServer.Set(enemy, ObjPropDefine.PropDead, 0);
        }
    }

    [Fact]
    public void ARoleThatCannotFightCastsNoSkills()
    {
        SampleServer.Connect();
        foreach (string state in (string[])[ObjPropDefine.PropDead, ObjPropDefine.PropCantAttack])
        {
            SampleServer.Set(_role, state, 1);
            SkillControl.CastSkill(Thrust);
            SampleServer.Set(_role, state, 0);
        }
        // While the role recovers from a hit, neither a pressed nor a directly cast skill may
        // reach the server.
        _role.bHitRecover = true;
        SkillControl.PressSkill(Thrust);
        SkillControl.CastSkill("12101", SkillControl.GetSkillInfo("12101"));
        SkillControl.CastSkill("no such skill");
        Assert.DoesNotContain(SampleServer.Requests, request => request.StartsWith("CLIENT_CUSTOMMSG_USE_SKILL"));
        _role.bHitRecover = false;
        // The same skill goes through once the role is free, which shows that the states above
        // held it back and not a missing requirement of the skill.
        SkillControl.CastSkill(Thrust);
        Assert.Contains(SampleServer.Requests, request => request.Contains(Thrust));
    }

    [Fact]
    public void AutoCombatFollowsThePlayersChoiceOfTarget()
    {
        Show(AddEnemy(new(0, 0, -1)));
        Show(AddEnemy(new(1, 0, 0)));
        HangUpManager.Init();
        HangUpManager.SetHangUp();
        Assert.True(HangUpManager.Hangup);
        // Three changes between two enemies, so the selection has to come back to one chosen
        // before. The machine of the auto combat must follow after each change.
        for (int choice = 0; choice < 3; choice++)
        {
            SkillControl.ChangeSkillTarget();
            Assert.NotNull(SkillControl.CurrentLock);
            Assert.Equal(SkillControl.CurrentLock, HangUpManager.Machine!.target.target);
        }

        // The auto combat is static and would otherwise go on in later tests.
        HangUpManager.UnInit();
    }

    /// <summary>
    /// Both enemies are 2 away from the role at z = −3, one in front and one behind. The selection
    /// starts in front, and the third change returns there.
    /// </summary>
    [Fact]
    public void TheNextTargetMayStandBehindTheRole()
    {
        var ahead = Show(AddEnemy(new(0, 0, -1)));
        var behind = Show(AddEnemy(new(0, 0, -5)));
        foreach (var next in (CGameObject[])[ahead, behind, ahead])
        {
            SkillControl.ChangeSkillTarget();
            Assert.Equal(next, SkillControl.CurrentLock);
        }
    }

    /// <summary>
    /// The locked enemy is 6 away and is accepted while it is alone. An enemy at a distance of 1
    /// then takes precedence, even though it stands behind the role.
    /// </summary>
    [Fact]
    public void ACloseEnemyIsAttackedBeforeATargetOutOfReach()
    {
        var far = Show(AddEnemy(new(0, 0, 3)));
        SkillControl.FindLockTarget(_role, far, false);
        var thrust = SkillControl.GetSkillInfo(Thrust)!;
        Assert.Equal(far, SkillControl.CheckAtkobj(thrust));
        var near = Show(AddEnemy(new(0, 0, -4)));
        Assert.Equal(near, SkillControl.CheckAtkobj(thrust));
    }

    [Fact]
    public void AMarkSkillShowsItsScreenEffect()
    {
        SkillControl.CastSkill("MarkSkill03");
        Advance(0.1);
        FinishLoading();
        Assert.True(UIManager.HasPanel<SkillBlackEffect>());
    }

    /// <summary>Only a key press in the last part of the cooldown is kept, and a single frame may take longer than that part.</summary>
    [Theory]
    [InlineData(0.02)]
    [InlineData(0.6)]
    public void AKeyPressedShortlyBeforeTheEndOfACooldownIsKept(double frameTime)
    {
        const string nextSkill = "12201";
        SampleServer.Connect();
        BindKey(CustomKeyCode.Skill1, "12101");
        BindKey(CustomKeyCode.Skill2, nextSkill);
        Keys.OnKeyDown(CustomKeyCode.Skill1);
        // Runs the shared cooldown down to its last 0.4 s. A frame of 0.6 s can jump over that
        // part entirely.
        while (SkillControl.GetbPublicCD() > 0.4f)
            World.Step(frameTime);
        Keys.OnKeyDown(CustomKeyCode.Skill2);
        // The press must not send the skill at once; it is kept and sent by a later frame.
        Assert.DoesNotContain(SampleServer.Requests, request => request.Contains(nextSkill));
        World.Step(frameTime);
        // With the step above, frames of 0.02 s add up to about 0.52 s and frames of 0.6 s to 1.2
        // s. Both exceed the 0.4 s that can be left of the cooldown.
        for (double elapsed = 0; elapsed < 0.5; elapsed += frameTime)
            World.Step(frameTime);
        Assert.Contains(SampleServer.Requests, request => request.Contains(nextSkill));
    }

    /// <summary>A held attack key only attacks again after the skill, no matter at which moment of an attack the skill starts.</summary>
    [Fact]
    public void BasicAttacksDoNotInterruptASkill()
    {
        const double frameTime = 0.03;
        const string whirl = "12201";
        // Each round starts the skill one frame later in the attacks, from 0.03 s to 0.72 s after
        // the first press.
        for (int frames = 1; frames < 25; frames++)
        {
            for (int i = 0; i < frames; i++)
                Attack();
            SkillControl.CastSkill(whirl);
            for (int i = 0; i < 15; i++)
                Attack();
            // For 15 frames, or 0.45 s, the held key must not replace the skill; after 25 more it
            // must have done so. The frame count is on both sides so that a failure names its
            // round.
            Assert.Equal((frames, whirl), (frames, SkillControl.mLastSkillInfo?.ID));
            for (int i = 0; i < 25; i++)
                Attack();
            Assert.NotEqual((frames, whirl), (frames, SkillControl.mLastSkillInfo?.ID));
            // Lets the last attack and its cooldown run out, so that the next round does not
            // depend on this one.
            Advance(3);
        }

        // A held key is imitated by pressing the skill again in every frame.
        void Attack()
        {
            SkillControl.PressSkill(Thrust);
            World.Step(frameTime);
        }
    }

    [Fact]
    public void TheBorderOfAMarkedAreaEndsWhereItBegins()
    {
        var mark = new Node("mark").AddComponent<GroundMark>();
        mark.Show(new() { strHitRangeType = HitRangT.ForRectRange, HitRangeRectangular = new() { iWidth = 2, iHeight = 7 } }, seconds: 1);
        var points = mark.Node.Find("rim")!.GetComponent<MeshRenderer>()!.Mesh!.Positions;
        // A closed border needs its last 25 points to equal its first 25, in the same order;
        // otherwise a gap or a twist would be visible at the seam.
        Assert.Equal(points[..25], points[^25..]);
    }

    private static void BindKey(CustomKeyCode key, string skill)
    {
        Keys.OnKeyBinding(key, new Node($"{key}"));
        Keys.OnKeyCodeBinding(key, new(skill));
    }

    private static ObjectID ParseId(string ident)
    {
        var id = ObjectID.FromString(ident);
        id.Set(id.M_nIdent, id.M_nSerial);
        return id;
    }

    private static TRow TemplateRow<TTable, TRow>(string key)
        where TTable : TemplateDict<string, TRow>
        where TRow : class, ITemplate<string> =>
        TemplateManager.GetTemplateData<TTable>()!.Find(key)!;

    private static int CountNumbers(HurtTextPanel window)
    {
        var numbers = new List<HurtInfoItem>();
        window.Node.GetComponentsBelow(numbers);
        return numbers.Count;
    }

    /// <summary>
    /// The nation is what makes this NPC an enemy of the role. It is not passed to Show here, so
    /// tests that need that do it themselves.
    /// </summary>
    private static CNpcObject AddEnemy(Vector3 position) => SampleServer.AddNpc("MonsterNpc", "bandit", position,
        (ObjPropDefine.PropNation, EnemyNation), (ObjPropDefine.PropDead, 0), (ObjPropDefine.PropHP, 100L));

    /// <summary>
    /// The cast number 1 has to match the one in SendDamage, which refers to this cast.
    /// </summary>
    private void StartSkill(CGameObject attacker, string skill) => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL,
        ESkillStageType.SKILL_STAGE_TYPE_BEGIN, (int)MathUtils.SpellInt((int)ESkillStageTargetType.SKILL_STAGE_TARGET_TYPE_TARGET, 0, 0, 0),
        1L, skill,
        SampleServer.IdOf(attacker), SampleServer.IdOf(_role));

    /// <summary>
    /// The last value holds the index of the hit above the lower 16 bits, which are 1 here: hit 0
    /// gives 1, and hit 3 gives 3 × 65536 + 1 = 196609.
    /// </summary>
    private void SendDamage(CGameObject attacker, int hit) => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL,
        ESkillStageType.SKILL_STAGE_TYPE_EFFECT,
        (int)MathUtils.SpellInt((int)ESkillEventType.SKILL_HIT_DAMAGE, (int)ESkillStageEffectType.eSkillStageEffectType_DecHP, 0, 0),
        1L, SampleServer.IdOf(_role), 50, SampleServer.IdOf(attacker), hit << 16 | 1);
}
