using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>An image effect of a camera, which scenes can switch on and off and whose values they can set.</summary>
public abstract class PEBase : ImageEffect
{
    private static int s_depthUsers;

    private bool _usesDepth;

    /// <summary>The scene's values for the effect, by name.</summary>
    public VarParamData varData { get; } = new();

    /// <summary>False once the effect has found that the graphics card can't run it.</summary>
    public bool isSupported { get; private set; } = true;

    /// <summary>The types of the effect's values by name: 0 int, 1 float, 2 colour, 3 vector.</summary>
    public IReadOnlyDictionary<string, int> matParams => Parameters.ToDictionary(static value => value.Name, static value => value.Kind);

    /// <summary>The values that a scene sets.</summary>
    protected virtual IReadOnlyList<PEParameter> Parameters => [];

    /// <summary>The effect reads the depth texture.</summary>
    protected virtual bool NeedsDepth => false;

    /// <summary>Applies the values in <see cref="varData"/>; missing ones become 0 or black.</summary>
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

    /// <summary>Returns the given material if it has this shader, else a new one. An unusable shader switches the effect off.</summary>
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

    /// <summary>Requests depth or high dynamic range from the camera. Every graphics card that runs the game has both.</summary>
    public bool CheckSupport(bool needDepth, bool needHdr = false)
    {
        if (Node.GetComponent<Camera>() is { } camera)
            (camera.HasDepthTexture, camera.HasHighRange) = (camera.HasDepthTexture || needDepth, camera.HasHighRange || needHdr);
        return isSupported = true;
    }

    public void ReportAutoDisable() =>
        LogSystem.LogWarning("The image effect ", GetType().Name, " has been disabled as it's not supported on the current platform.");

    /// <summary>Loads what the effect draws with, when it is created.</summary>
    protected virtual void Init() { }

    protected sealed override void OnCreated() => Init();

    protected override void OnEnabled() => SetUsesDepth(NeedsDepth);

    protected override void OnDisabled() => SetUsesDepth(false);

    protected override void OnPicture(RenderTexture source, RenderTexture? destination) { }

    /// <summary>Creates the material at the first call. Returns false if that fails.</summary>
    protected bool Prepare(ref Material? material, string shader)
    {
        if (material == null || !material.Shader.IsSupported)
            material = CheckShaderAndCreateMaterial(CookShaders.Find(shader), material);
        if (!isSupported)
            ReportAutoDisable();
        return material != null;
    }

    private void SetUsesDepth(bool usesDepth)
    {
        if (usesDepth == _usesDepth)
            return;
        _usesDepth = usesDepth;
        s_depthUsers += usesDepth ? 1 : -1;
        if (Node.GetComponent<Camera>() is { } camera)
            camera.HasDepthTexture = s_depthUsers > 0;
    }
}
