using Orrin.Client.Resources;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>Lets a model dissolve or come out of nothing. Afterwards it has its own materials again.</summary>
public sealed class SetAlpha : Component
{
    public enum FadeType
    {
        None = 0,

        /// <summary>It appears.</summary>
        FadeIn = 1,

        /// <summary>It vanishes, and is switched off in the end.</summary>
        FadeOut = 2,
    }

    private const float Seconds = 1.2f;
    private const string Dissolving = "Custom/CharacterDissolve";
    private const string Merged = "Custom/CharacterCombine";
    private const string DissolvingMerged = "Custom/CharacterCombineDissolve";
    private const string Overlay = "Custom/CharacterOverlay";
    private const string NoisePath = "Textures/Shader/Noise01";

    private static readonly string[] s_otherParts = ["_MainTex1", "_MainTex2"];
    private static readonly Color s_overlayColor = new(38 / 255f, 109 / 255f, 248 / 255f, 1);

    private readonly StandInMaterials _materials = new();
    private Renderer[] _renderers = [];
    private Texture? _noise;

    /// <summary>Without its clouds the model would glow as a whole: the fade begins when they are there.</summary>
    private bool _awaitsNoise;
    private Material? _overlay;
    private Action? _callback;
    private FadeType _type;
    private bool _shines;
    private float _time;

    /// <summary>Starts a fade, also in place of a running one, which isn't reported any more.</summary>
    /// <param name="renders">What dissolves; null does nothing at all.</param>
    /// <param name="needOverlay">In the end the model shows through walls.</param>
    /// <param name="Callback">Called once, at the end or when the model is switched off before.</param>
    public void StartAlphaTween(FadeType type, Renderer[]? renders, bool needOverlay, Action? Callback)
    {
        if (renders is null)
            return;
        _materials.Restore();
        RemoveOverlay();
        (_type, _renderers, _shines, _callback, _time) = (type, renders, needOverlay, Callback, 0);
        _materials.Take(renders, MakeDissolving);
        if (!IsLive || _materials.Made.Count == 0)
        {
            EndAlphaTween(needOverlay);
            return;
        }
        if (_noise == null && !_awaitsNoise)
        {
            _awaitsNoise = true;
            ResourceManagerEx.LoadRes(NoisePath, OnNoise, LoadedWeight.High, TYPERES.ETE_TEXTURE2D_PNG);
        }
        Apply();
    }

    /// <summary>Gives the model its own materials back, without a fade.</summary>
    /// <param name="needOverlay">It shows through walls.</param>
    public void AddOverlayEffect(bool needOverlay)
    {
        _type = FadeType.None;
        _materials.Restore();
        RemoveOverlay();
        if (_renderers.Length == 0)
            _renderers = FindRenderers();
        if (needOverlay)
            ShineThrough();
    }

    /// <summary>Ends a fade, running or not, and tells who waits for it.</summary>
    public void EndAlphaTween(bool needOverlay)
    {
        var (type, callback) = (_type, _callback);
        _callback = null;
        AddOverlayEffect(needOverlay);
        if (type == FadeType.FadeOut)
            Node.Active = false;
        callback?.Invoke();
    }

    protected override void OnFrame()
    {
        if (_type == FadeType.None || _awaitsNoise)
            return;
        _time += (float)World.Clock.FrameTime;
        if (_time < Seconds)
            Apply();
        else
            EndAlphaTween(_shines);
    }

    protected override void OnDisabled()
    {
        if (_type != FadeType.None)
            EndAlphaTween(_shines);
    }

    protected override void OnDestroyed()
    {
        _materials.Restore();
        _overlay.OrNull()?.Release();
        ResourceManager.UnloadAsset(_noise);
    }

    private Renderer[] FindRenderers()
    {
        var found = new List<SkinnedMeshRenderer>();
        Node.GetComponentsBelow(found, includeInactive: true);
        return [.. found];
    }

    private void OnNoise(params object?[] args)
    {
        var noise = args[0] as Texture;
        _awaitsNoise = false;
        if (IsDestroyed)
        {
            ResourceManager.UnloadAsset(noise);
            return;
        }

        _noise = noise;
        foreach (var material in _materials.Made)
            material.Set("_NoiseTex", noise);
    }

    private Material MakeDissolving(Material own)
    {
        bool isMerged = own.Shader.Name.StartsWith(Merged);
        var made = new Material(isMerged ? DissolvingMerged : Dissolving) { MainTexture = own.MainTexture, Color = own.Color };
        foreach (string texture in isMerged ? s_otherParts : [])
            made.Set(texture, own.GetTexture(texture));
        if (own.Has("_SpecColor"))
            made.Set("_SpecColor", own.GetColor("_SpecColor"));
        if (own.Has("_Shininess"))
            made.Set("_Shininess", own.GetFloat("_Shininess"));
        made.Set("_NoiseTex", _noise);
        return made;
    }

    private void Apply()
    {
        float done = _time / Seconds;
        foreach (var material in _materials.Made)
            material.Set("_Amount", _type == FadeType.FadeIn ? 1 - done : done);
    }

    /// <summary>A material beyond those of the mesh draws all of it once more.</summary>
    private void ShineThrough()
    {
        if (_overlay == null)
        {
            _overlay = new Material(Overlay);
            _overlay.Set("_TransparentColor", s_overlayColor);
        }
        foreach (var renderer in _renderers)
        {
            if (renderer != null)
                renderer.Materials = [.. renderer.Materials, _overlay];
        }
    }

    private void RemoveOverlay()
    {
        if (_overlay == null)
            return;
        foreach (var renderer in _renderers)
        {
            if (renderer != null)
                renderer.Materials = Array.FindAll(renderer.Materials, material => material != _overlay);
        }
    }
}
