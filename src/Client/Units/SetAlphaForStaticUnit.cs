using Orrin.Engine;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>Fades a thing of the scene in or out. Afterwards it has its own materials again; one that has vanished is switched off.</summary>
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

    private readonly List<(MeshRenderer Renderer, Material?[] Own)> _renderers = [];
    private readonly List<Material> _copies = [];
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

    protected override void OnDestroyed() => RestoreMaterials();

    private void Begin(bool appears)
    {
        _appears = appears;
        _time = 0;
        Enabled = true;
        if (_copies.Count == 0)
            CopyMaterials();
        if (_copies.Count == 0)
            End();
        else
            Apply();
    }

    private void Apply()
    {
        float opacity = _appears ? _time / Seconds : 1 - _time / Seconds;
        foreach (var copy in _copies)
            copy.Color = copy.Color.WithAlpha(opacity);
    }

    private void End()
    {
        RestoreMaterials();
        Enabled = false;
        if (!_appears)
            Node.Active = false;
    }

    private void CopyMaterials()
    {
        var renderers = new List<MeshRenderer>();
        Node.GetComponentsBelow(renderers, includeInactive: true);
        if (renderers.Count == 0 || renderers[0].Material.OrNull() is not { } first || !s_fading.ContainsKey(first.Shader.Name))
            return;
        foreach (var renderer in renderers)
        {
            _renderers.Add((renderer, renderer.Materials));
            renderer.Materials = Array.ConvertAll(renderer.Materials, MakeFading);
        }
    }

    private Material? MakeFading(Material? own)
    {
        if (own == null || !s_fading.TryGetValue(own.Shader.Name, out string? shader))
            return own;
        var copy = new Material(shader) { MainTexture = own.MainTexture, Color = own.Color };
        _copies.Add(copy);
        return copy;
    }

    private void RestoreMaterials()
    {
        foreach (var (renderer, own) in _renderers)
        {
            if (renderer != null)
                renderer.Materials = own;
        }
        _copies.ForEach(copy => copy.Release());
        _renderers.Clear();
        _copies.Clear();
    }
}
