using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>Temporarily replaces a model's materials.</summary>
internal sealed class StandInMaterials
{
    private readonly List<(Renderer Renderer, Material?[] Original, Material?[] Replaced)> _renderers = [];
    private readonly List<Material> _replacements = [];

    /// <summary>The replacements, so that they can be changed together.</summary>
    public IReadOnlyList<Material> Made => _replacements;

    /// <param name="make">Returns the replacement for an original material, or null to keep it.</param>
    public void Take(IEnumerable<Renderer> renderers, Func<Material, Material?> make)
    {
        Restore();
        foreach (var renderer in renderers)
        {
            if (renderer == null)
                continue;
            var original = renderer.Materials;
            renderer.Materials = Array.ConvertAll(original, material => Replace(material, make));
            _renderers.Add((renderer, original, renderer.Materials));
        }
    }

    /// <summary>Restores the original materials. Renderers whose materials have changed meanwhile are left alone.</summary>
    public void Restore()
    {
        foreach (var (renderer, original, replaced) in _renderers)
        {
            if (renderer != null && renderer.Materials == replaced)
                renderer.Materials = original;
        }
        _replacements.ForEach(static material => material.Release());
        _renderers.Clear();
        _replacements.Clear();
    }

    private Material? Replace(Material? original, Func<Material, Material?> make)
    {
        var replacement = original == null ? null : make(original);
        if (replacement == null)
            return original;
        _replacements.Add(replacement);
        return replacement;
    }
}
