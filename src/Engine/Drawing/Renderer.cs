using System.Numerics;
using Orrin.Framework;

namespace Orrin.Engine.Drawing;

/// <summary>Draws something at its node.</summary>
public abstract class Renderer : Component
{
    public const int NoLightmap = -1;

    private ShaderValues? _overrides;

    /// <summary>Other renderers may share them; copy a material before changing it for one renderer alone.</summary>
    public Material?[] Materials { get; set; } = [];

    /// <summary>The first material.</summary>
    [NotStored]
    public Material? Material
    {
        get => Materials.Length > 0 ? Materials[0].OrNull() : null;
        set
        {
            if (Materials.Length == 0)
                Materials = new Material?[1];
            Materials[0] = value;
        }
    }

    public bool CastsShadows { get; set; } = true;

    public bool ReceivesShadows { get; set; } = true;

    /// <summary>Index in <see cref="Atmosphere.Lightmaps"/>.</summary>
    public int Lightmap { get; set; } = NoLightmap;

    /// <summary>Scale and offset of the renderer's part of the lightmap.</summary>
    public Vector4 LightmapPlace { get; set; } = new(1, 1, 0, 0);

    /// <summary>A camera sorts by this before all else, together with the <see cref="WidgetBatch.Order"/> of windows.</summary>
    public int Order { get; set; }

    /// <summary>The render queue within one <see cref="Order"/>; 0 leaves it to the material.</summary>
    public int Queue { get; set; }

    /// <summary>Clips the renderer to an area, in pixels from the lower left: for objects in scrolling windows.</summary>
    [NotStored]
    public Rect? Clip { get; set; }

    /// <summary>Also drawn when its bounds are outside the view.</summary>
    public bool IsAlwaysDrawn { get; set; }

    /// <summary>Values that override the materials' for this renderer alone.</summary>
    [NotStored]
    public ShaderValues Overrides => _overrides ??= new();

    /// <summary>The box around the renderer, in world space.</summary>
    public abstract Bounds Bounds { get; }

    /// <summary>Can be false while there is nothing to draw, which saves computing the bounds.</summary>
    internal virtual bool ShowsAnything => true;

    /// <summary>Whether a camera drew the renderer in this frame or the one before.</summary>
    public bool IsSeen => LastSeenFrame >= World.Clock.FrameCount - 1;

    /// <summary>The last frame in which a camera drew it.</summary>
    internal long LastSeenFrame { get; set; } = -2;

    internal int ListIndex { get; set; }

    /// <summary>Bones that move the vertices; 0 when the node alone does.</summary>
    internal virtual int BoneCount => 0;

    internal bool HasOverrides => _overrides is { IsEmpty: false };

    /// <summary>Replaces the materials by copies for this renderer alone, and returns them.</summary>
    public Material?[] OwnMaterials()
    {
        for (int i = 0; i < Materials.Length; i++)
            if (Materials[i].OrNull() is { } shared)
                Materials[i] = new Material(shared);
        return Materials;
    }

    /// <summary>Adds what the renderer draws.</summary>
    internal abstract void Collect(DrawSequence sequence);

    protected internal override void OnEnabled() => World.Drawn.Add(this);

    protected internal override void OnDisabled() => World.Drawn.Remove(this);
}
