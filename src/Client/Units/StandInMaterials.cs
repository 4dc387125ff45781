using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>Materials that take the place of a model's own ones for a while.</summary>
internal sealed class StandInMaterials
{
    private readonly List<(Renderer Renderer, Material?[] Own, Material?[] Taken)> _renderers = [];
    private readonly List<Material> _made = [];

    /// <summary>Those that were made, to be changed together.</summary>
    public IReadOnlyList<Material> Made => _made;

    /// <param name="make">Gives the material for one of the model's own, or null to keep that.</param>
    public void Take(IEnumerable<Renderer> renderers, Func<Material, Material?> make)
    {
        Restore();
        foreach (var renderer in renderers)
        {
            if (renderer == null)
                continue;
            var own = renderer.Materials;
            renderer.Materials = Array.ConvertAll(own, material => Replace(material, make));
            _renderers.Add((renderer, own, renderer.Materials));
        }
    }

    /// <summary>Gives the model its own materials back. What it was dressed in meanwhile stays.</summary>
    public void Restore()
    {
        foreach (var (renderer, own, taken) in _renderers)
        {
            if (renderer != null && renderer.Materials == taken)
                renderer.Materials = own;
        }
        _made.ForEach(static material => material.Release());
        _renderers.Clear();
        _made.Clear();
    }

    private Material? Replace(Material? own, Func<Material, Material?> make)
    {
        var made = own == null ? null : make(own);
        if (made == null)
            return own;
        _made.Add(made);
        return made;
    }
}
