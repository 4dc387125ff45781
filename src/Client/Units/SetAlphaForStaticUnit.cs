using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>
/// Fades an object of the scene in or out. Afterwards it gets its own materials back; after fading out it is deactivated.
/// </summary>
public sealed class SetAlphaForStaticUnit : Component
{
    private const float FadeSeconds = 1;
    private const string CutOut = "Vururodidi/Transparent/Cutout/Diffuse";
    private const string Transparent = "Vururodidi/Transparent/Diffuse";
    private const string FadingSolid = "Vururodidi/Transparent/Fade";

    private static readonly Dictionary<string, string> s_fading = new()
    {
        ["Vururodidi/Diffuse"] = FadingSolid,
        ["Vururodidi/Specular Light"] = FadingSolid,
        [Transparent] = Transparent,
        [CutOut] = CutOut,
    };

    private readonly List<MeshRenderer> _renderers = [];
    private readonly StandInMaterials _materials = new();
    private bool _fadesIn;
    private float _time;

    /// <summary>An object whose first material can't fade appears or vanishes at once.</summary>
    public static void Start(Node node, bool appears)
    {
        var fade = node.GetComponent<SetAlphaForStaticUnit>() ?? node.AddComponent<SetAlphaForStaticUnit>();
        fade.Begin(appears);
    }

    protected override void OnFrame()
    {
        _time += (float)World.Clock.FrameTime;
        if (_time < FadeSeconds)
            Apply();
        else
            End();
    }

    protected override void OnDestroyed() => _materials.Restore();

    private void Begin(bool appears)
    {
        _fadesIn = appears;
        _time = 0;
        Enabled = true;
        if (_materials.Made.Count == 0 && FindFadingParts())
            _materials.Take(_renderers, MakeFading);
        if (_materials.Made.Count == 0)
            End();
        else
            Apply();
    }

    private void Apply()
    {
        // After 0.25 seconds this is 0.25 when appearing and 0.75 when vanishing.
        float opacity = _fadesIn ? _time / FadeSeconds : 1 - _time / FadeSeconds;
        foreach (var material in _materials.Made)
            material.Color = material.Color.WithAlpha(opacity);
    }

    private void End()
    {
        _materials.Restore();
        Enabled = false;
        // Only vanishing changes the node's activity; a caller that lets a hidden object appear
        // must activate it itself.
        if (!_fadesIn)
            Node.Active = false;
    }

    private bool FindFadingParts()
    {
        _renderers.Clear();
        Node.GetComponentsBelow(_renderers, includeInactive: true);
        // The first renderer decides for the whole object.
        return _renderers.Count > 0 && _renderers[0].Material.OrNull() is { } first && s_fading.ContainsKey(first.Shader.Name);
    }

    private static Material? MakeFading(Material original) =>
        s_fading.TryGetValue(original.Shader.Name, out string? shader)
            ? new(shader) { MainTexture = original.MainTexture, Color = original.Color }
            : null;
}
