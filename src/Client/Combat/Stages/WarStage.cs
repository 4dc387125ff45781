using System.Numerics;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Client.Units.Stages;
using Orrin.Framework.Tools.Maths;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Combat.Stages;

/// <summary>Two camps of dressed players before the role, all in view, who all strike at once. The benchmark measures it.</summary>
public sealed class WarStage : FightStage
{
    private const int BlowsOfSkill = 2;
    private static readonly string[] s_models = ["11", "12", "21", "22", "31", "32"];
    private static readonly string[][] s_skills =
        [["60301", "60302"], ["11101", "11201", "12201"], ["21101", "21201", "22201"], ["31101", "31201", "32201"]];

    private readonly List<Fighter> _all = [];
    private readonly Queue<Fighter> _fallen = [];
    private long _casts = 1_000_000;
    private int _turn;
    private double _due;

    public int Count { get; set; } = 50;

    public bool IsCalm { get; set; }

    /// <summary>Strikes of each in a second.</summary>
    public double Rate { get; set; } = 1.2;

    public long Messages { get; private set; }

    /// <summary>Everybody who may have a model has one, and the good ones are dressed.</summary>
    public bool IsOpen => _all.Count > 0 && !World.Current.Bundles.IsLoading
        && _all.Count(static one => one.Body.mFBX != null) >= Math.Min(_all.Count, ObjectManager.maxPlayerNum)
        && _all.Count(static one => one.Body.mFBX != null && one.Body.mFBX.GetComponent<CharacterCombineCustom>()?.CombineSmr != null)
            >= Math.Min(_all.Count, ObjectManager.maxHDPlayerNum);

    protected override int Career => 3;

    protected override Vector3[] Places => [];

    protected override (float, Action)[] Script => [(0.2f, Gather)];

    public void Strike()
    {
        for (_due += _all.Count * Rate / 60; _due >= 1; _due--)
            StrikeOnce();
    }

    private void StrikeOnce()
    {
        int turn = _turn++;
        int half = _all.Count / 2;
        // Others than the role, from both sides in turns.
        int place = turn / 2 % half;
        var striker = _all[place * 2 + turn % 2];
        if (striker.Body == ObjectManager.mRole || _fallen.Contains(striker))
            return;
        var struck = _all[(place + turn / 7 % 3) % half * 2 + 1 - turn % 2];
        string skill = striker.Skills[turn / _all.Count % striker.Skills.Length];
        SampleServer.Say(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_BEGIN,
            (int)MathUtils.SpellInt((int)ESkillStageTargetType.SKILL_STAGE_TARGET_TYPE_TARGET, 0, 0, 0),
            ++_casts, skill, striker.Id, struck.Id);
        for (int blow = 0; blow < BlowsOfSkill; blow++)
            SampleServer.Say(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_EFFECT,
                (int)MathUtils.SpellInt((int)ESkillEventType.SKILL_HIT_DAMAGE,
                    (int)ESkillStageEffectType.eSkillStageEffectType_DecHP, 0, 0),
                _casts, struck.Id, 300 + turn % 90, striker.Id, blow << 16 | 1);
        SampleServer.Set(struck.Body, ObjPropDefine.PropHP, 100000L - turn % 5000 * 10);
        Messages += 2 + BlowsOfSkill;

        // One runs to another place of his side; now and then one falls, and stands up again later.
        var runner = _all[1 + turn * 7 % (_all.Count - 1)];
        if (turn % 3 == 0 && !_fallen.Contains(runner))
        {
            var (x, z) = MathF.SinCos(turn);
            SampleServer.Walk(runner.Body, runner.Home + new Vector3(x * 2.5f, 0, z * 2.5f), 5);
            Messages++;
        }
        if (turn % 25 == 24 && striker != struck && !_fallen.Contains(struck) && struck.Body != ObjectManager.mRole)
        {
            SampleServer.Set(struck.Body, ObjPropDefine.PropDead, 1);
            _fallen.Enqueue(struck);
            if (_fallen.Count > _all.Count / 10)
                SampleServer.Set(_fallen.Dequeue().Body, ObjPropDefine.PropDead, 0);
            Messages += 2;
        }
    }

    private void Gather()
    {
        _all.Clear();
        _fallen.Clear();
        if (Instance.Get<CharacterCombineControl>() == null)
            new Node("combining").AddComponent<CharacterCombineControl>();
        Begin();
        UIManager.CreatePanel<PlayerHeadPanel>();
        GameSceneManager.mScene?.SetPropInt("AttackType", 2);
        ObjectManager.maxPlayerNum = Count;
        var role = ObjectManager.mRole!;
        _all.Add(new(role, s_skills[Career]));
        for (int i = 1; i < Count; i++)
        {
            string model = s_models[i / 2 % s_models.Length];
            int camp = i % 2, place = i / 2, row = place / 10;
            var at = role.Position
                + new Vector3(-5 - (camp == 0 ? 0 : 1.5f + (Count + 19) / 20 * 1.4f) - row * 1.4f, 0, (place % 10 - 4.5f) * 1.3f);
            at.Y = SceneHeight(at);
            var player = SampleServer.AddPlayer(model, at,
                [.. CrowdStage.Person.LooksOf(i, model).Where(static look => look.Item1 != ObjPropDefine.PropActivatedRide),
                (ObjPropDefine.PropName, $"{(camp == 0 ? "Heron" : "Tiger")} {place}"), (ObjPropDefine.PropCamp, camp + 1),
                (ObjPropDefine.PropLevel, 40),
                (ObjPropDefine.PropDead, 0), (ObjPropDefine.PropHP, 100000L), (ObjPropDefine.PropMaxHP, 100000L)]);
            _all.Add(new(player, s_skills[model[0] - '0']));
        }
        new Node("war").AddComponent<War>().Stage = this;
    }

    private static float SceneHeight(Vector3 at) => GameScene.mainScene is { } scene ? scene.SampleHeight(at, interpolation: true) : at.Y;

    private sealed class Fighter(CGameObject body, string[] skills)
    {
        public CGameObject Body { get; } = body;

        public string[] Skills { get; } = skills;

        public ObjectID Id { get; } = SampleServer.IdOf(body);

        public Vector3 Home { get; } = body.Position;
    }

    private sealed class War : Component
    {
        public WarStage Stage { get; set; } = null!;

        protected override void OnFrame()
        {
            if (!Stage.IsCalm && Stage.IsOpen)
                Stage.Strike();
        }
    }
}
