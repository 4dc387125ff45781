using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>An effect on what the camera sees. The scene switches it and gives it its values.</summary>
public abstract class PEBase : ImageEffect
{
    private static int s_useDepthTick;

    private bool _isCounted;

    /// <summary>What the scene has set, by name.</summary>
    public VarParamData varData { get; } = new();

    /// <summary>False once the effect has found that the graphics card can't run it.</summary>
    public bool isSupported { get; private set; } = true;

    /// <summary>The kinds of the effect's values by name: 0 whole numbers, 1 numbers, 2 colours, 3 vectors.</summary>
    public IReadOnlyDictionary<string, int> matParams => Parameters.ToDictionary(static value => value.Name, static value => value.Kind);

    /// <summary>The values that a scene sets.</summary>
    protected virtual IReadOnlyList<PEParameter> Parameters => [];

    /// <summary>The effect reads distances.</summary>
    protected virtual bool NeedsDepth => false;

    /// <summary>Takes over what <see cref="varData"/> says; what it doesn't say is 0, black or nothing.</summary>
    public virtual void LoadParams()
    {
        foreach (var value in Parameters)
            value.Load(varData);
    }

    /// <summary>Writes the effect's values into <see cref="varData"/>.</summary>
    public virtual void SetVarData()
    {
        foreach (var value in Parameters)
            value.Save(varData);
    }

    /// <summary>
    /// A material with the shader: the one the effect already has, if it fits. Without the shader the effect switches itself off.
    /// </summary>
    public Material? CheckShaderAndCreateMaterial(Shader? s, Material? m2Create)
    {
        if (s == null)
        {
            LogSystem.Log("Missing shader in ", Node.Name);
            Enabled = false;
            return null;
        }

        if (s.IsSupported)
            return m2Create != null && m2Create.Shader == s ? m2Create : new(s);
        LogSystem.Log("The shader ", s.Name, " on effect ", Node.Name, " is not supported on this platform!");
        Enabled = isSupported = false;
        return null;
    }

    /// <summary>Asks for what the effect needs of the camera. Every card that runs the game has both.</summary>
    public bool CheckSupport(bool needDepth, bool needHdr = false)
    {
        if (Node.GetComponent<Camera>() is { } camera)
            (camera.HasDepthTexture, camera.HasHighRange) = (camera.HasDepthTexture || needDepth, camera.HasHighRange || needHdr);
        return isSupported = true;
    }

    public void ReportAutoDisable() =>
        LogSystem.LogWarning("The image effect ", GetType().Name, " has been disabled as it's not supported on the current platform.");

    /// <summary>Finds the shaders and makes the materials, when the effect is created.</summary>
    protected virtual void Init() { }

    protected sealed override void OnCreated() => Init();

    protected override void OnEnabled() => CountDepth(NeedsDepth);

    protected override void OnDisabled() => CountDepth(false);

    protected override void OnPicture(RenderTexture source, RenderTexture? destination) { }

    /// <summary>Makes the material at the first call. False when it can't be had: then the picture goes on as it was.</summary>
    protected bool Prepare(ref Material? material, string shader)
    {
        if (material == null || !material.Shader.IsSupported)
            material = CheckShaderAndCreateMaterial(CookShaders.Find(shader), material);
        if (!isSupported)
            ReportAutoDisable();
        return material != null;
    }

    private void CountDepth(bool isUser)
    {
        if (isUser == _isCounted)
            return;
        _isCounted = isUser;
        s_useDepthTick += isUser ? 1 : -1;
        if (Node.GetComponent<Camera>() is { } camera)
            camera.HasDepthTexture = s_useDepthTick > 0;
    }
}
