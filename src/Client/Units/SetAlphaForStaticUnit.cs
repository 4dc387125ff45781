using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>
/// Fades a thing of the scene in or out. Afterwards it has its own materials again; one that has vanished is switched off.
/// </summary>
public sealed class SetAlphaForStaticUnit : Component
{
    private const float Seconds = 1;
    private const string CutOut = "Vururodidi/Transparent/Cutout/Diffuse";
    private const string Transparent = "Vururodidi/Transparent/Diffuse";

    private static readonly Dictionary<string, string> s_fading = new()
    {
        ["Vururodidi/Diffuse"] = Transparent,
        ["Vururodidi/Specular Light"] = Transparent,
        [Transparent] = Transparent,
        [CutOut] = CutOut,
    };

    private readonly List<MeshRenderer> _renderers = [];
    private readonly StandInMaterials _materials = new();
    private bool _appears;
    private float _time;

    /// <summary>A thing whose first material can't fade appears or vanishes at once.</summary>
    public static void Start(Node thing, bool appears)
    {
        var fade = thing.GetComponent<SetAlphaForStaticUnit>() ?? thing.AddComponent<SetAlphaForStaticUnit>();
        fade.Begin(appears);
    }

    protected override void OnFrame()
    {
        _time += (float)World.Clock.FrameTime;
        if (_time < Seconds)
            Apply();
        else
            End();
    }

    protected override void OnDestroyed() => _materials.Restore();

    private void Begin(bool appears)
    {
        _appears = appears;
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
        float opacity = _appears ? _time / Seconds : 1 - _time / Seconds;
        foreach (var material in _materials.Made)
            material.Color = material.Color.WithAlpha(opacity);
    }

    private void End()
    {
        _materials.Restore();
        Enabled = false;
        if (!_appears)
            Node.Active = false;
    }

    private bool FindFadingParts()
    {
        _renderers.Clear();
        Node.GetComponentsBelow(_renderers, includeInactive: true);
        return _renderers.Count > 0 && _renderers[0].Material.OrNull() is { } first && s_fading.ContainsKey(first.Shader.Name);
    }

    private static Material? MakeFading(Material own) =>
        s_fading.TryGetValue(own.Shader.Name, out string? shader) ? new(shader) { MainTexture = own.MainTexture, Color = own.Color } : null;
}
