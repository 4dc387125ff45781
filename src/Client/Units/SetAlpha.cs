using Orrin.Client.Resources;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>Dissolves a model or makes it appear. Afterwards it gets its own materials back.</summary>
public sealed class SetAlpha : Component
{
    public enum FadeType
    {
        None = 0,
        FadeIn = 1,

        /// <summary>The model dissolves, and is deactivated at the end.</summary>
        FadeOut = 2,
    }

    private const float FadeSeconds = 1.2f;
    private const string Dissolving = "Custom/CharacterDissolve";
    private const string Merged = "Custom/CharacterCombine";
    private const string DissolvingMerged = "Custom/CharacterCombineDissolve";
    private const string Overlay = "Custom/CharacterOverlay";
    private const string NoisePath = "Textures/Shader/Noise01";

    private static readonly string[] s_extraTextures = ["_MainTex1", "_MainTex2"];
    private static readonly Color s_overlayColor = new(38 / 255f, 109 / 255f, 248 / 255f, 1);

    private readonly StandInMaterials _materials = new();
    private Renderer[] _renderers = [];
    private Texture? _noise;

    /// <summary>The fade waits for the noise texture. Without it, the whole model would appear or vanish at once.</summary>
    private bool _awaitsNoise;
    private Material? _overlay;
    private Action? _callback;
    private FadeType _type;
    private bool _addsOverlay;
    private float _time;

    /// <summary>Starts a fade. A running one is replaced, and its callback isn't called.</summary>
    /// <param name="renders">The renderers to fade; null does nothing.</param>
    /// <param name="needOverlay">Afterwards the model is visible through walls.</param>
    /// <param name="Callback">Called at the end, or when the model is deactivated before.</param>
    public void StartAlphaTween(FadeType type, Renderer[]? renders, bool needOverlay, Action? Callback)
    {
        if (renders is null)
            return;
        _materials.Restore();
        RemoveOverlay();
        (_type, _renderers, _addsOverlay, _callback, _time) = (type, renders, needOverlay, Callback, 0);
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

    /// <summary>Restores the model's own materials without a fade.</summary>
    /// <param name="needOverlay">Makes the model visible through walls.</param>
    public void AddOverlayEffect(bool needOverlay)
    {
        _type = FadeType.None;
        _materials.Restore();
        RemoveOverlay();
        if (_renderers.Length == 0)
            _renderers = FindRenderers();
        if (needOverlay)
            AddOverlay();
    }

    /// <summary>Ends the fade and calls its callback.</summary>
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
        if (_time < FadeSeconds)
            Apply();
        else
            EndAlphaTween(_addsOverlay);
    }

    protected override void OnDisabled()
    {
        if (_type != FadeType.None)
            EndAlphaTween(_addsOverlay);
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

    private Material MakeDissolving(Material original)
    {
        bool isMerged = original.Shader.Name.StartsWith(Merged);
        var dissolving = new Material(isMerged ? DissolvingMerged : Dissolving)
        {
            MainTexture = original.MainTexture,
            Color = original.Color,
        };
        foreach (string texture in isMerged ? s_extraTextures : [])
            dissolving.Set(texture, original.GetTexture(texture));
        if (original.Has("_SpecColor"))
            dissolving.Set("_SpecColor", original.GetColor("_SpecColor"));
        if (original.Has("_Shininess"))
            dissolving.Set("_Shininess", original.GetFloat("_Shininess"));
        dissolving.Set("_NoiseTex", _noise);
        return dissolving;
    }

    private void Apply()
    {
        float progress = _time / FadeSeconds;
        foreach (var material in _materials.Made)
            material.Set("_Amount", _type == FadeType.FadeIn ? 1 - progress : progress);
    }

    /// <summary>An additional material draws the whole mesh once more.</summary>
    private void AddOverlay()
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
