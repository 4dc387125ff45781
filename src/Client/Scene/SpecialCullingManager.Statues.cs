/*
 * Turns the server's list into statues. AddForceVisualObj removes the old ones and calls
 * MakeStatue for each entry, which requests a model and continues in two callbacks: Place puts the
 * loaded body into the main scene, and MakeBronze changes its material once its clothes are
 * combined. Both compare s_removals with the value at the time of the request, so results that
 * belong to an earlier list aren't shown. Whatever is created goes into the static collections,
 * from which RefreshWorshipNpc removes it.
 */
using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;
using Orrin.Framework.Values;

namespace Orrin.Client.Scene;

/// <summary>The statues: bronze models of the best players, frozen in a pose.</summary>
public static partial class SpecialCullingManager
{
    /// <summary>
    /// Must match the offsets in Statue, which reads first + 1 to first + 8; the value at first
    /// itself isn't used.
    /// </summary>
    private const int ValuesPerStatue = 9;
    private const string GlowEffect = "EModel_Worship04";

    private static readonly List<GameObjectUnit> s_statues = [];
    private static readonly List<Node> s_effects = [];

    /// <summary>How often the statues were removed. Models that were requested before the last time are dropped.</summary>
    private static int s_removals;

    /// <summary>The models of the statues by the identities of their NPCs.</summary>
    public static Dictionary<string, Node> woshipNpcModelDic { get; } = [];

    /// <summary>The server's list of statues, which replaces the earlier ones.</summary>
    public static void AddForceVisualObj(int id, ValueList args, object? context)
    {
        RefreshWorshipNpc();
        // Value 0 is the number of statues, limited here to the entries that are complete: if it
        // says 3 but the list has 20 values, (20 - 1) / 9 gives 2. The second statue then starts
        // at value 10.
        int count = Math.Min(args.GetInt32(0), (args.GetCount() - 1) / ValuesPerStatue);
        for (int i = 0; i < count; i++)
            MakeStatue(new(args, 1 + i * ValuesPerStatue));
    }

    /// <summary>Removes all statues.</summary>
    public static void RefreshWorshipNpc()
    {
        // Has to change before new models are requested, because each request remembers the
        // current number.
        s_removals++;
        foreach (var statue in s_statues)
            statue.scene?.RemoveStaticUnit(statue, destroy: true);
        s_statues.Clear();
        woshipNpcModelDic.Clear();
        s_effects.ForEach(EffectControl.DestroyEffect);
        s_effects.Clear();
    }

    private static void MakeStatue(Statue statue)
    {
        // An entry without a model is skipped silently, while an unknown one is logged.
        if (statue.Model.Length == 0)
            return;
        if (TemplateManager.GetTemplateData<RoleInfoData>()?.GetTemplate(statue.Model) is not { } role)
        {
            LogSystem.LogError("雕像模型编号错误: ", statue.Model, "雕像应该是老号。。。");
            return;
        }

        int removals = s_removals;
        // Poses are looked up by job and sex, as in "2_1". Without a row the pose is null and
        // Freeze leaves the animation alone.
        var pose = TemplateManager.GetTemplateData<WorshipNpcActionData>()?.GetTemplate($"{role.Job}_{role.Sex}");
        var request = new AssembleRoleForCustom { strModel = statue.Model, weaponId = statue.Weapon, clothId = statue.Cloth,
            path = ResourceDefine.ObjectPath, sex = role.Sex };
        request.combineFinished = () =>
        {
            if (removals == s_removals && request.fbxObj.OrNull() is { } body)
                MakeBronze(body, pose);
        };
        request.callFunc = made =>
        {
            if (made.fbxObj.OrNull() is not { } body)
                return;
            // A body that comes too late, or when there is no main scene, is in none of the lists,
            // so it must be destroyed here.
            if (removals == s_removals && GameScene.mainScene is { } scene)
                Place(scene, body, statue, pose);
            else
                ResourceManager.DestroyModel(body, bCacheObject: false, poolName: null);
        };
        ModelLoader.LoadModelForCustom(request, bCacheObject: false);
    }

    private static void Place(GameScene scene, Node body, Statue statue, WorshipNpcAction? pose)
    {
        string identity = statue.Npc.ToString();
        woshipNpcModelDic[identity] = body;
        // The NPC's head point and name are set up again only after the model is registered under
        // its identity.
        if (ObjectManager.FindObject(identity) is { } worshipped)
        {
            worshipped.InitHeadPointObj();
            worshipped.ShowObjName();
        }
        body.LocalScale = new(GameConfigManager.GetFloatVal("WorshipModelScale"));
        body.Position = statue.Position;
        // Facing is in radians and Euler angles are in degrees: 1.571 becomes about 90.
        body.EulerAngles = new(0, statue.Facing / Angles.DegreesToRadians, 0);
        body.SetLayerRecursively(GameLayer.Layer_Worship);
        s_statues.Add(scene.CreateSpecStaticUnit(statue.Position, body, shown => Freeze(shown, pose)));
    }

    /// <summary>Gives a combined body the bronze material, its pose and a glow.</summary>
    private static void MakeBronze(Node body, WorshipNpcAction? pose)
    {
        // Without a combined skin and its material there are no textures to take over, so the body
        // keeps its look and gets no glow.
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
        // The effect is handed to s_effects, so that RefreshWorshipNpc can destroy it with the
        // statues.
        EffectControl.PlayEffect(GlowEffect, body, s_effects.Add);
    }

    /// <summary>Stops the animation in the statue's pose.</summary>
    private static void Freeze(Node body, WorshipNpcAction? pose)
    {
        if (pose is null || body.GetComponent<Animator>() is not { } animator)
            return;
        // At speed 0 the animation stays at the time that Play sets.
        animator.Speed = 0;
        animator.Play(Animator.Hash(pose.Action), time: pose.Time);
    }

    /// <summary>One statue in the server's message.</summary>
    private readonly struct Statue(ValueList args, int first)
    {
        public ObjectID Npc { get; } = args.GetObject(first + 1);

        /// <summary>An id in the table of roles.</summary>
        public string Model { get; } = args.GetString(first + 2);

        public string Weapon { get; } = args.GetString(first + 3);

        public string Cloth { get; } = args.GetString(first + 4);

        public Vector3 Position { get; } = new(args.GetFloat(first + 5), args.GetFloat(first + 6), args.GetFloat(first + 7));

        /// <summary>In radians.</summary>
        public float Facing { get; } = args.GetFloat(first + 8);
    }
}
