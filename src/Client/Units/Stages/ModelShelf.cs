/*
 * Supplies stages with models straight from packed bundles, and with a simple lit world to put
 * them in. Open has to run before anything that loads or lists, because Take and List search only
 * the bundles opened in the current world. Show copies a loaded prefab into the scene, and Dress,
 * SetMoving and ReplaceClip then change that copy. Afternoon needs no bundles opened here and
 * hands back its camera for further changes.
 */
using System.IO;
using System.Numerics;
using Orrin.Client.Resources;
using Orrin.Engine.Animation;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units.Stages;

/// <summary>Packed models, which load synchronously, and light, ground and a camera: for stages without a running game.</summary>
internal static class ModelShelf
{
    private static readonly string[] s_bundles = ["prefabs", "models", "materials", "animation", "textures", "fashion"];

    public static void Open()
    {
        foreach (string name in s_bundles)
            World.Current!.Bundles.OpenPacked(name);
    }

    /// <summary>Adds a copy of a model by its name, such as "Prefabs/MainRole/31".</summary>
    public static Node Show(string model, Vector3 position, float facing = 180)
    {
        // Take gives null for an unknown name, which becomes an exception here, so a misspelt
        // model stops the stage instead of leaving a gap.
        var template = ((Node?)Take(model + ".prefab")).OrNull() ?? throw new FileNotFoundException($"there is no model \"{model}\"");
        // The loaded prefab serves as a template; placing a copy lets one model appear many times.
        var copy = template.Copy();
        copy.Position = position;
        copy.EulerAngles = new(0, facing, 0);
        return copy;
    }

    /// <summary>Adds both sexes of all careers in a row.</summary>
    public static void ShowHeroes(float apart, Func<int, float> facing)
    {
        // Models ending in "_low" are left out. The array gives the count needed for centring: six
        // heroes 1 apart stand from -2.5 to 2.5.
        string[] heroes = [.. List("Prefabs/MainRole/").Where(name => !name.EndsWith("_low", StringComparison.Ordinal))];
        for (int i = 0; i < heroes.Length; i++)
            Show(heroes[i], new((i - (heroes.Length - 1) / 2f) * apart, 0, 0), facing(i));
    }

    /// <summary>Puts sets of clothes and weapons on a model: "robe_1_m_Body", "fan_1_Weapon".</summary>
    public static void Dress(Node model, params ReadOnlySpan<string> sets)
    {
        // This hook is static and so applies to every combiner, not just this model's. It answers
        // at once from the opened bundles, and is set before the combiner is used.
        CharacterCombineCustom.LoadMat = (path, answer) => answer([Take(path + ".mat")]);
        var combiner = model.GetComponent<CharacterCombineCustom>()!;
        // The text after the last underscore names the part: "robe_1_m_Body" gives Body. A name
        // that RehandlePart lacks makes Enum.Parse throw, so the suffix is not free text.
        foreach (string set in sets)
            combiner.ChangeSkinMesh((SkinMeshInfoSet?)Take(ResourceDefine.FashionInfoPath + set + ".asset"),
                Enum.Parse<RehandlePart>(set[(set.LastIndexOf('_') + 1)..]));
        // Runs once, after all sets have been handed over, so that they are combined together.
        combiner.Combine(RoleTypeForCombine.Other, null);
    }

    /// <summary>Plays the run or idle animation.</summary>
    public static void SetMoving(Node model, bool moves)
    {
        // Both parameters get the same value, once the animator is initialized. A model without an
        // animator is passed over.
        foreach (string name in new[] { "MoveState", "running" })
            model.GetComponent<Animator>()?.WhenInitialized(() => model.GetComponent<Animator>()?.SetBool(Animator.Hash(name), moves));
    }

    /// <summary>
    /// Looks for the replacement by name among the clips of the model's own controller, so a clip
    /// of another model cannot be used. Without an animator nothing happens.
    /// </summary>
    public static void ReplaceClip(Node model, string clip, string replacement)
    {
        if (model.GetComponent<Animator>() is { } animator)
            animator.ReplaceClip(clip, animator.Controller.OrNull()?.Clips.Find(known => known.Name == replacement));
    }

    /// <summary>The names of the models in a folder.</summary>
    public static IEnumerable<string> List(string folder)
    {
        // Paths are compared in the bundles' own form, but the result starts with the folder as
        // the caller wrote it, without ".prefab", so it can be passed to Show.
        string start = AssetNames.ToBundlePath(folder);
        return World.Current!.Bundles.Opened.SelectMany(bundle => bundle.Paths)
            .Where(path => path.StartsWith(start, StringComparison.Ordinal) && path.EndsWith(".prefab", StringComparison.Ordinal))
            .Select(path => folder + Path.GetFileNameWithoutExtension(path)).Order();
    }

    /// <summary>
    /// Overwrites the fog and sky of the current world, so a stage that wants other values has to
    /// set them after this call.
    /// </summary>
    public static Camera Afternoon(Vector3 from, Vector3 to, float view = 40)
    {
        var atmosphere = World.Current!.Atmosphere;
        atmosphere.Fog = FogKind.Linear;
        atmosphere.FogColor = new(0.7f, 0.77f, 0.8f);
        atmosphere.FogStart = 20;
        atmosphere.FogEnd = 120;
        atmosphere.Sky = new Material("Vururodidi/Skybox/Procedural");
        var sun = new Node("sun").AddComponent<Light>();
        sun.Node.EulerAngles = new(38, 28, 0);
        sun.Color = new(1, 0.92f, 0.8f);
        sun.Shadows = ShadowKind.Soft;
        sun.ShadowStrength = 0.8f;
        // The cube is 1 high and centred at -0.5, so its top lies at y = 0, where models stand.
        var ground = new Node("ground") { Position = new(0, -0.5f, 0), LocalScale = new(200, 1, 200) }.AddComponent<MeshRenderer>();
        ground.Mesh = MeshShapes.Cube;
        ground.Material = new Material("Vururodidi/Diffuse") { Color = new(0.47f, 0.5f, 0.36f) };
        ground.CastsShadows = false;
        var camera = new Node("camera") { Tag = "MainCamera", Position = from }.AddComponent<Camera>();
        camera.Node.LookAt(to);
        camera.FieldOfView = view;
        return camera;
    }

    /// <summary>A soft round spot, for particles.</summary>
    public static Texture Spot()
    {
        const int size = 32;
        var spot = new Texture(size, size);
        // The centre of pixels 0 to 31 is 15.5. Alpha falls from about 0.95 in the middle to 0 at
        // a distance of 15, so the whole border is transparent and no square edge shows.
        for (int y = 0; y < size; y++)
            for (int x = 0; x < size; x++)
                spot.SetPixel(x, y, new(1, 1, 1, Math.Clamp(1 - new Vector2(x - 15.5f, y - 15.5f).Length() / 15, 0, 1)));
        return spot;
    }

    /// <summary>
    /// The first opened bundle that contains the path wins; null means that none does.
    /// </summary>
    private static object? Take(string name)
    {
        string path = AssetNames.ToBundlePath(name);
        return World.Current!.Bundles.Opened.FirstOrDefault(bundle => bundle.Contains(path)).OrNull()?.Load(path);
    }
}
