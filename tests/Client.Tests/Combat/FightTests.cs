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
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using Orrin.Framework.Tools.Maths;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Tests.Combat;

/// <summary>The player's role and others on a flat ground, with their real clips. The test says what the server would.</summary>
public sealed class FightTests : SceneFixture
{
    private const string Thrust = "11101";
    private const int Stranger = 9;

    private readonly CRoleObject _role;

    public FightTests()
    {
        var core = (GameCore)Instance.Get<Game>()!.GetCore();
        GameSceneManager.mScene = core.GetCurrentScene();
        GameSceneManager.mScene!.SetPropInt("AttackType", 0);
        _role = (CRoleObject)Show(SampleServer.Add(Known(core.GetPlayerIdent()), CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER, new(0, 0, -3),
            (ObjPropDefine.PropResource, "11"), (ObjPropDefine.PropDead, 0), (ObjPropDefine.PropCantAttack, 0),
            (ObjPropDefine.PropHP, 100L), (ObjPropDefine.PropMaxHP, 100L))!);
        UIManager.CreatePanel<HurtTextPanel>();
        new Node("fight").AddComponent<FightControl>();
        FinishLoading();
    }

    private static VirtualKeyControl Keys => Instance.Get<VirtualKeyControl>()!;

    private static int Numbers => Count(UIManager.GetPanelScript<HurtTextPanel>()!);

    public override void Dispose()
    {
        GameSceneManager.mScene = null;
        base.Dispose();
    }

    [Fact]
    public void DamageOfAnotherShowsWhenHisBlowLands()
    {
        var attacker = Show(AddPlayer());
        Begin(attacker, Thrust);
        Hurt(attacker, blow: 0);
        Advance(0.1);
        Assert.Equal(0, Numbers);
        Advance(0.35);
        Assert.Equal(1, Numbers);
    }

    /// <summary>In a great battle hundreds begin a skill while one heals.</summary>
    [Fact]
    public void AHealShowsHoweverManyStrikeMeanwhile()
    {
        const long cast = 7_000_000;
        for (int i = 0; i < 1000; i++)
            MessageHandler.AddCastSkillInfo(new() { Uid = cast + i, StrIdent = _role.mstrIdent });
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_EFFECT,
            (int)MathUtils.SpellInt((int)ESkillEventType.SKILL_HIT_DAMAGE, (int)ESkillStageEffectType.eSkillStageEffectType_AddHP, 0, 0),
            cast, SampleServer.IdOf(_role), 50);
        Advance(0.1);
        Assert.Equal(1, Numbers);
    }

    /// <summary>Servers count casts for themselves.</summary>
    [Fact]
    public void AHealShowsWhereTheServerBeforeHadACastOfThatNumber()
    {
        const long cast = 8_000_000;
        MessageHandler.AddCastSkillInfo(new() { Uid = cast, StrIdent = "somebody there" });
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_BEGIN,
            0, cast, "", SampleServer.IdOf(_role), 0f);
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_EFFECT,
            (int)MathUtils.SpellInt((int)ESkillEventType.SKILL_HIT_DAMAGE, (int)ESkillStageEffectType.eSkillStageEffectType_AddHP, 0, 0),
            cast, SampleServer.IdOf(_role), 50);
        Advance(0.1);
        Assert.Equal(1, Numbers);
    }

    [Fact]
    public void WhatThePlayerStrikesShowsHoweverManyBurn()
    {
        var enemy = Show(Enemy(new(0, 0, -1)));
        for (int i = 0; i < 1000; i++)
            enemy.DisplayInfo("1", (int)EHIT_TYPE.BUFF_HIT_DECHP, false, false);
        enemy.DisplayInfo("50", (int)EHIT_TYPE.PHY_HIT_TYPE_VA, false, false);
        Advance(0.7);
        Assert.Equal(1, UIManager.GetPanelScript<HurtTextPanel>()!.Node.FindBelow("HigherContent")!.ChildCount);
    }

    [Fact]
    public void DamageForABlowThatNeverComesShowsWhenTheAttackerRests()
    {
        var attacker = Show(AddPlayer());
        Begin(attacker, Thrust);
        Hurt(attacker, blow: 3);
        Advance(0.45);
        Assert.Equal(0, Numbers);
        Advance(0.6);
        Assert.Equal(1, Numbers);
    }

    /// <summary>He hangs in the air until the player has dodged, who leaves instead.</summary>
    [Fact]
    public void WhoeverHoldsABlowBackGoesOnOnceNobodyCanDodgeIt()
    {
        var boss = Show(Enemy(new(0, 0, -1)));
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_START_SCENE, 0, boss.mstrIdent, Thrust);
        Advance(0.5);
        boss.frameEvt!.OnAnimatorStop(new());
        Assert.Equal(0, boss.mAnimator!.Speed);
        _role.OnRemoveObjectBefore(true);
        Assert.Equal(1, boss.mAnimator!.Speed);
    }

    [Fact]
    public void ARamThatGoesByItselfIsForTowers()
    {
        CGameObject soldier = Show(Enemy(new(0, 0, -1))), tower = Show(Enemy(new(0, 0, 6)));
        SampleServer.Set(tower, ObjPropDefine.PropFrontierTransState, 1);
        Assert.Equal((true, true), Seen());
        SampleServer.Set(_role, ObjPropDefine.PropFrontierTransState, 1);
        Assert.Equal((false, true), Seen());

        (bool Soldier, bool Tower) Seen() => (new HangUpFinding().Exist(soldier), new HangUpFinding().Exist(tower));
    }

    /// <summary>The server says so again after each blow. Otherwise the player strikes at somebody who has long gone home.</summary>
    [Fact]
    public void WhoIsPushedOnHisWayWalksOnWhenTheServerSaysSo()
    {
        var home = new Vector3(6, 0, 8);
        var enemy = Show(Enemy(new(0, 0, -1)));
        SampleServer.Move(enemy, home, 8);
        Advance(0.1);
        SkillProcessControl.PlayObjActionDamage(_role, enemy, new() { attackedDistance = 0.3f, time = 0.1f });
        Advance(0.3);
        SampleServer.Move(enemy, home, 8);
        Advance(2);
        Assert.InRange(Vector2.Distance(new(home.X, home.Z), new(enemy.Position.X, enemy.Position.Z)), 0, 0.5f);
    }

    /// <summary>Behind the talk he would see neither the blow nor whose it is.</summary>
    [Fact]
    public void ATalkEndsWhenAnotherPlayerStrikes()
    {
        UIManager.CreatePanel<TaskDialoguePanel>(static window => window.Play(new() { talkId = "task_102_end" }));
        FinishLoading();
        SkillProcessControl.PlayDamageAction(_role, Show(Enemy(new(0, 0, -1))), new());
        Assert.True(UIManager.HasPanel<TaskDialoguePanel>());
        SkillProcessControl.PlayDamageAction(_role, Show(AddPlayer()), new());
        Assert.False(UIManager.HasPanel<TaskDialoguePanel>());
    }

    /// <summary>The role stands at −3 and looks along +z.</summary>
    [Theory]
    [InlineData("11201", 0, 0, 2, true)]
    [InlineData("11201", 1.5, 0, 1.5, true)]
    [InlineData("11201", 0, 0, -2, false)]
    [InlineData("11201", 0, 0, 9, false)]
    [InlineData("12301", 0, 0, 5, true)]
    public void AStrokeHitsWhoStandsBeforeTheRole(string skill, float x, float y, float z, bool isHit)
    {
        var enemy = Enemy(new(x, y, z - 3));
        var range = TemplateRow<PlayEffectInfoDict, PlayEffectInfo>(skill).Effects[0].skillRange;
        Assert.Equal(isHit,
            SkillProcessControl.GetSkillTarget(range, _role.Position, Vector3.UnitZ, SkillControl.GetSkillInfo(skill), _role).Contains(
                enemy));
    }

    [Theory]
    [InlineData(0, 0, 1)]
    [InlineData(1, 0, 1)]
    [InlineData(4, 0, 4)]
    public void ASkillHitsNoMoreThanItCanButNeverMissesWhomItIsMeantFor(int selected, params int[] hit)
    {
        var crowd = new CGameObject[5];
        for (int i = 0; i < crowd.Length; i++)
            crowd[i] = Enemy(new(0, 0, -2 + i * 0.1f));
        SkillControl.FindLockTarget(_role, crowd[selected], false);
        var range = new SkillRangeInfo { strHitRangeType = HitRangT.ForCircleRadius, iHitRangePosCylinder = 4 };
        Assert.Equal(Array.ConvertAll(hit, i => crowd[i]),
            SkillProcessControl.GetSkillTarget(range, _role.Position, Vector3.UnitZ, new SkillInfo { iHitCount = 2 }, _role));
    }

    [Fact]
    public void OnlyThoseWhoAreNoFriendsAreEnemies()
    {
        var stranger = AddPlayer();
        var beast = Enemy(Vector3.Zero);
        Assert.Equal(CampRela.NATION_BATTLE_FRIEND, CampManager.GetNationRelaByScene(_role, stranger));
        Assert.Equal(CampRela.NATION_BATTLE_ENEMY, CampManager.GetNationRelaByScene(_role, beast));
        stranger.mCamp = 2;
        Assert.Equal(CampRela.NATION_BATTLE_ENEMY, CampManager.GetNationRelaByScene(_role, stranger));
        GameSceneManager.mScene!.SetPropInt("AttackType", (int)CampManager.SceneAttackType.SCENE_ATTACK_PEACE);
        Assert.Equal(CampRela.NATION_BATTLE_FRIEND, CampManager.GetNationRelaByScene(_role, beast));
    }

    [Fact]
    public void ATargetIsForgottenOnceItDiesOrIsTooFarAway()
    {
        var enemy = Show(Enemy(new(0, 0, -1)));
        foreach (var end in (Action[])[() => SampleServer.Set(enemy, ObjPropDefine.PropDead, 1),
            () => SampleServer.SetPosition(enemy, new(0, 0, 18.9f))])
        {
            SkillControl.FindLockTarget(_role, enemy, false);
            Advance(0.04);
            Assert.Equal(enemy, SkillControl.CurrentLock);
            end();
            Advance(0.1);
            Assert.Null(SkillControl.CurrentLock);
            SampleServer.Set(enemy, ObjPropDefine.PropDead, 0);
        }
    }

    /// <summary>Each refusal is silent, and nothing reaches the server.</summary>
    [Fact]
    public void WhoCannotFightCastsNothing()
    {
        SampleServer.Connect();
        foreach (string state in (string[])[ObjPropDefine.PropDead, ObjPropDefine.PropCantAttack])
        {
            SampleServer.Set(_role, state, 1);
            SkillControl.CastSkill(Thrust);
            SampleServer.Set(_role, state, 0);
        }
        _role.bHitRecover = true;
        SkillControl.PressSkill(Thrust);
        SkillControl.CastSkill("12101", SkillControl.GetSkillInfo("12101"));
        SkillControl.CastSkill("no such skill");
        Assert.DoesNotContain(SampleServer.Requests, request => request.StartsWith("CLIENT_CUSTOMMSG_USE_SKILL"));
        _role.bHitRecover = false;
        SkillControl.CastSkill(Thrust);
        Assert.Contains(SampleServer.Requests, request => request.Contains(Thrust));
    }

    [Fact]
    public void WhoFightsByHimselfFollowsThePlayersChoice()
    {
        Show(Enemy(new(0, 0, -1)));
        Show(Enemy(new(1, 0, 0)));
        HangUpManager.Init();
        HangUpManager.SetHangUp();
        Assert.True(HangUpManager.Hangup);
        for (int choice = 0; choice < 3; choice++)
        {
            SkillControl.ChangeSkillTarget();
            Assert.NotNull(SkillControl.CurrentLock);
            Assert.Equal(SkillControl.CurrentLock, HangUpManager.Machine!.target.target);
        }

        HangUpManager.UnInit();
    }

    [Fact]
    public void TheNextTargetMayStandBehindTheRole()
    {
        var ahead = Show(Enemy(new(0, 0, -1)));
        var behind = Show(Enemy(new(0, 0, -5)));
        foreach (var next in (CGameObject[])[ahead, behind, ahead])
        {
            SkillControl.ChangeSkillTarget();
            Assert.Equal(next, SkillControl.CurrentLock);
        }
    }

    [Fact]
    public void WhoBitesIsStruckBeforeATargetOutOfReach()
    {
        var far = Show(Enemy(new(0, 0, 3)));
        SkillControl.FindLockTarget(_role, far, false);
        var thrust = SkillControl.GetSkillInfo(Thrust)!;
        Assert.Equal(far, SkillControl.CheckAtkobj(thrust));
        var biter = Show(Enemy(new(0, 0, -4)));
        Assert.Equal(biter, SkillControl.CheckAtkobj(thrust));
    }

    [Fact]
    public void ACallFillsThePicture()
    {
        SkillControl.CastSkill("MarkSkill03");
        Advance(0.1);
        FinishLoading();
        Assert.True(UIManager.HasPanel<SkillBlackEffect>());
    }

    /// <summary>A frame may take longer than the time for which a key is kept.</summary>
    [Theory]
    [InlineData(0.02)]
    [InlineData(0.6)]
    public void AKeyThatComesALittleEarlyIsNotLost(double frame)
    {
        const string later = "12201";
        SampleServer.Connect();
        Bind(CustomKeyCode.Skill1, "12101");
        Bind(CustomKeyCode.Skill2, later);
        Keys.OnKeyDown(CustomKeyCode.Skill1);
        while (SkillControl.GetbPublicCD() > 0.4f)
            World.Step(frame);
        Keys.OnKeyDown(CustomKeyCode.Skill2);
        Assert.DoesNotContain(SampleServer.Requests, request => request.Contains(later));
        World.Step(frame);
        for (double passed = 0; passed < 0.5; passed += frame)
            World.Step(frame);
        Assert.Contains(SampleServer.Requests, request => request.Contains(later));
    }

    /// <summary>Whenever the skill comes, a held key strikes again only after it.</summary>
    [Fact]
    public void StrokesDoNotBreakOffASkill()
    {
        const double frame = 0.03;
        const string whirl = "12201";
        for (int frames = 1; frames < 25; frames++)
        {
            for (int i = 0; i < frames; i++)
                Strike();
            SkillControl.CastSkill(whirl);
            for (int i = 0; i < 15; i++)
                Strike();
            Assert.Equal((frames, whirl), (frames, SkillControl.mLastSkillInfo?.ID));
            for (int i = 0; i < 25; i++)
                Strike();
            Assert.NotEqual((frames, whirl), (frames, SkillControl.mLastSkillInfo?.ID));
            Advance(3);
        }

        void Strike()
        {
            SkillControl.PressSkill(Thrust);
            World.Step(frame);
        }
    }

    private static void Bind(CustomKeyCode key, string skill)
    {
        Keys.OnKeyBinding(key, new Node($"{key}"));
        Keys.OnKeyCodeBinding(key, new(skill));
    }

    private static ObjectID Known(string ident)
    {
        var id = ObjectID.FromString(ident);
        id.Set(id.M_nIdent, id.M_nSerial);
        return id;
    }

    private static TRow TemplateRow<TTable, TRow>(string key)
        where TTable : TemplateDict<string, TRow>
        where TRow : class, ITemplate<string> =>
        TemplateManager.GetTemplateData<TTable>()!.Find(key)!;

    private static int Count(HurtTextPanel window)
    {
        var numbers = new List<HurtInfoItem>();
        window.Node.GetComponentsBelow(numbers);
        return numbers.Count;
    }

    private static CNpcObject Enemy(Vector3 place) => SampleServer.AddNpc("MonsterNpc", "bandit", place,
        (ObjPropDefine.PropNation, Stranger), (ObjPropDefine.PropDead, 0), (ObjPropDefine.PropHP, 100L));

    private void Begin(CGameObject attacker, string skill) => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL,
        ESkillStageType.SKILL_STAGE_TYPE_BEGIN, (int)MathUtils.SpellInt((int)ESkillStageTargetType.SKILL_STAGE_TARGET_TYPE_TARGET, 0, 0, 0),
        1L, skill,
        SampleServer.IdOf(attacker), SampleServer.IdOf(_role));

    private void Hurt(CGameObject attacker, int blow) => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL,
        ESkillStageType.SKILL_STAGE_TYPE_EFFECT,
        (int)MathUtils.SpellInt((int)ESkillEventType.SKILL_HIT_DAMAGE, (int)ESkillStageEffectType.eSkillStageEffectType_DecHP, 0, 0),
        1L, SampleServer.IdOf(_role), 50, SampleServer.IdOf(attacker), blow << 16 | 1);
}
