using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;
using Orrin.Framework.Values;

namespace Orrin.Client.Scene;

/// <summary>The statues: bodies of the best players in bronze, frozen in a pose.</summary>
public static partial class SpecialCullingManager
{
    private const int ValuesOfStatue = 9;
    private const string Glow = "EModel_Worship04";

    private static readonly List<GameObjectUnit> s_statues = [];
    private static readonly List<Node> s_effects = [];

    /// <summary>Counts the messages: what was asked for by an earlier one comes too late.</summary>
    private static int s_round;

    /// <summary>The models of statues, by the identities of those who are worshipped there.</summary>
    public static Dictionary<string, Node> woshipNpcModelDic { get; } = [];

    /// <summary>The server tells whose statues stand in the scene; those before are gone.</summary>
    public static void AddForceVisualObj(int id, ValueList args, object? context)
    {
        RefreshWorshipNpc();
        int count = Math.Min(args.GetInt32(0), (args.GetCount() - 1) / ValuesOfStatue);
        for (int i = 0; i < count; i++)
            MakeStatue(new(args, 1 + i * ValuesOfStatue));
    }

    /// <summary>Removes all statues.</summary>
    public static void RefreshWorshipNpc()
    {
        s_round++;
        foreach (var statue in s_statues)
            statue.scene?.RemoveStaticUnit(statue, destroy: true);
        s_statues.Clear();
        woshipNpcModelDic.Clear();
        s_effects.ForEach(EffectControl.DestroyEffect);
        s_effects.Clear();
    }

    private static void MakeStatue(Statue statue)
    {
        if (statue.Model.Length == 0)
            return;
        if (TemplateManager.GetTemplateData<RoleInfoData>()?.GetTemplate(statue.Model) is not { } role)
        {
            LogSystem.LogError("雕像模型编号错误: ", statue.Model, "雕像应该是老号。。。");
            return;
        }

        int round = s_round;
        var pose = TemplateManager.GetTemplateData<WorshipNpcActionData>()?.GetTemplate($"{role.Job}_{role.Sex}");
        var request = new AssembleRoleForCustom { strModel = statue.Model, weaponId = statue.Weapon, clothId = statue.Cloth,
            path = ResourceDefine.ObjectPath, sex = role.Sex };
        request.combineFinished = () =>
        {
            if (round == s_round && request.fbxObj.OrNull() is { } body)
                Cast(body, pose);
        };
        request.callFunc = made =>
        {
            if (made.fbxObj.OrNull() is not { } body)
                return;
            if (round == s_round && GameScene.mainScene is { } scene)
                Place(scene, body, statue, pose);
            else
                ResourceManager.DestroyModel(body, bCacheObject: false, poolName: null);
        };
        ModelLoader.LoadModelForCustom(request, bCacheObject: false);
    }

    private static void Place(GameScene scene, Node body, Statue statue, WorshipNpcAction? pose)
    {
        string identity = statue.Of.ToString();
        woshipNpcModelDic[identity] = body;
        if (ObjectManager.FindObject(identity) is { } worshipped)
        {
            worshipped.InitHeadPointObj();
            worshipped.ShowObjName();
        }
        body.LocalScale = new(GameConfigManager.GetFloatVal("WorshipModelScale"));
        body.Position = statue.Place;
        body.EulerAngles = new(0, statue.Facing / Angles.DegreesToRadians, 0);
        body.SetLayerRecursively(GameLayer.Layer_Worship);
        s_statues.Add(scene.CreateSpecStaticUnit(statue.Place, body, shown => Freeze(shown, pose)));
    }

    /// <summary>Bronze, a pose and a glow, once the body is one piece.</summary>
    private static void Cast(Node body, WorshipNpcAction? pose)
    {
        if (body.GetComponent<CharacterCombineCustom>()?.CombineSmr.OrNull() is not { } skin || skin.Material.OrNull() is not { } dressed)
            return;
        var bronze = new Material("Custom/CharacterCombineStatue", "statue");
        foreach (string texture in (ReadOnlySpan<string>)["_MainTex", "_MainTex1", "_MainTex2"])
            bronze.Set(texture, dressed.GetTexture(texture));
        bronze.Set("_Color", new Color(1, 0.627f, 0));
        bronze.Set("_Shininess", 0.04f);
        bronze.Set("_SpecColor", new Color(0.7f, 0.7f, 0.7f));
        bronze.Set("_EnvTexMul", 1.15f);
        bronze.Set("_MainTexMul", 1.01f);
        skin.Material = bronze;

        Freeze(body, pose);
        EffectControl.PlayEffect(Glow, body, s_effects.Add);
    }

    /// <summary>Bronze doesn't breathe.</summary>
    private static void Freeze(Node body, WorshipNpcAction? pose)
    {
        if (pose is null || body.GetComponent<Animator>() is not { } animator)
            return;
        animator.Speed = 0;
        animator.Play(Animator.Hash(pose.Action), time: pose.Time);
    }

    /// <summary>One of the statues of a message.</summary>
    private readonly struct Statue(ValueList args, int first)
    {
        public ObjectID Of { get; } = args.GetObject(first + 1);

        /// <summary>A row of the roles.</summary>
        public string Model { get; } = args.GetString(first + 2);

        public string Weapon { get; } = args.GetString(first + 3);

        public string Cloth { get; } = args.GetString(first + 4);

        public Vector3 Place { get; } = new(args.GetFloat(first + 5), args.GetFloat(first + 6), args.GetFloat(first + 7));

        /// <summary>In radians.</summary>
        public float Facing { get; } = args.GetFloat(first + 8);
    }
}
