namespace Orrin.Data.Tables;

/// <summary>A visual effect.</summary>
public class EffectInfo : ITemplate<string>
{
    public string strName { get; set; } = "";
    public int PlayType { get; set; }
    public bool Loop { get; set; }
    public float fDelayFrame { get; set; }
    public int iDynamicRot { get; set; }
    public int iSpeed { get; set; }
    public bool bLookAtCamera { get; set; }

    /// <summary>The path of its template.</summary>
    public string strEffectPath { get; set; } = "";

    /// <summary>The attachment point on the carrier's model. 11 for the child named by <see cref="DummyPointName"/>.</summary>
    public int parentT { get; set; }
    public float OffsetY { get; set; }
    public float OffsetX { get; set; }
    public float OffsetZ { get; set; }

    /// <summary>Degrees about the x axis.</summary>
    public int OffsetRX { get; set; }

    /// <summary>Its weight in the limit of simultaneously visible effects.</summary>
    public int iWeight { get; set; }

    /// <summary>Degrees about the y axis. Only blessings in the great fight use it.</summary>
    public float fAngleY { get; set; }

    /// <summary>Whether an effect that isn't attached to its carrier follows it.</summary>
    public bool bFollow { get; set; }
    public float fScale { get; set; } = 1;
    public string DummyPointName { get; set; } = "";

    public string GetKey() => strName;

    public void Init() => strEffectPath = strEffectPath.Replace('\\', '/');
}

[Asset("Effects")]
public class EffectsData : TemplateDict<string, EffectInfo>
{
    protected override void OnRowFinished(EffectInfo row)
    {
        if (row.fScale == 0)
            row.fScale = 1;
    }
}
