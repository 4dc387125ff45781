using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Finds the game's shaders by name, and compiles some of them before the game needs them.</summary>
public class CookShaders : Component
{
    /// <summary>By default, shaders with one of these in their names aren't compiled ahead.</summary>
    private static readonly string[] s_leftOut = ["Effect/", "Window/", "Interface/", "Unlit/", "Hidden/", "Skybox/", "-Bump-Texture"];

    /// <summary>Too small to be seen, but the graphics card must draw it.</summary>
    private const float CubeSize = 0.001f;

    private static bool s_isPlaying;

    private readonly Dictionary<string, Shader> _shaderMap = [];

    public static CookShaders? Instance { get; private set; }

    /// <summary>The names of the shaders to compile.</summary>
    public List<string> ShaderNames { get; set; } = [.. ShaderCatalog.Names.Where(static name => !s_leftOut.Any(name.Contains))];

    private Action? CookShadersCompleteCallback { get; set; }

    [LiveResult]
    private static Node? MainCamera => World.Current.FindByTag("MainCamera").OrNull();

    /// <summary>The shader of that name; null if it isn't found.</summary>
    public static Shader? Find(string name)
    {
        if (!s_isPlaying)
            return Shader.Find(name);
        if (Instance == null)
        {
            LogSystem.LogErrorFormat("CookShaders find \"{0}\" failed! Shaders wasn't inited!", name);
            return null;
        }

        if (Instance._shaderMap.TryGetValue(name, out var known))
            return known;
        var found = Shader.Find(name);
        if (found == null)
            LogSystem.LogErrorFormat("CookShaders find & Shader find \"{0}\" failed!", name);
        return found;
    }

    /// <summary>Draws once with each shader that it finds, one per frame, and then calls back, even if there are none.</summary>
    public void InitData(Action? callback = null)
    {
        CookShadersCompleteCallback = callback;
        StartRoutine(Cook());
    }

    public void SetShaders(IEnumerable<string> names) => ShaderNames = [.. names];

    protected override void OnCreated() => (Instance, s_isPlaying) = (this, true);

    protected override void OnQuitting() => s_isPlaying = false;

    private IEnumerator<Wait?> Cook()
    {
        yield return null;
        if (ShaderNames.Count > 0)
            LogSystem.LogFormat("Cook start.Shaders count:{0}", ShaderNames.Count);
        MeshRenderer cube = new Node("cube", MainCamera ?? Node) { LocalPosition = new(0, 0, 4), LocalScale = new(CubeSize) }
            .AddComponent<MeshRenderer>();
        cube.Mesh = MeshShapes.Cube;
        for (int i = 0; i < ShaderNames.Count && cube != null; i++)
        {
            if (Shader.Find(ShaderNames[i]).OrNull() is not { } shader)
                continue;
            if (!_shaderMap.TryAdd(shader.Name, shader))
                LogSystem.LogError(i, " : ", shader.Name);
            var material = cube.Material = new(shader.Name);
            yield return null;
            material.Release();
        }

        cube.OrNull()?.Node.Destroy();
        Release();
    }

    private void Release()
    {
        LogSystem.Log("Cook completed");
        var callback = CookShadersCompleteCallback;
        CookShadersCompleteCallback = null;
        callback?.Invoke();
    }
}
