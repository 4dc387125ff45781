/*
 * Holds plain rows by ID, each with a nation's sprites, placement and corner points; nothing is
 * computed or checked here.
 */
namespace Orrin.Data.Tables;

/// <summary>The outline of a nation on the map.</summary>
public class NationBoundTemplate : ITemplate<int>
{
    public int ID { get; set; }
    public string Name { get; set; } = "";
    public int type { get; set; }
    public string spriteNormal { get; set; } = "";
    public string spriteGray { get; set; } = "";
    public string spritePress { get; set; } = "";
    public float posX { get; set; }
    public float posY { get; set; }
    public float offsetX { get; set; }
    public float offsetY { get; set; }
    public float dimSizeX { get; set; }
    public float dimSizeY { get; set; }
    /// <summary>
    /// A row that sets no corners keeps this empty list, not null.
    /// </summary>
    public List<NationCornerPoint> cornerPoints { get; set; } = [];

    public int GetKey() => ID;
}

/// <summary>
/// Has no key, so it is no table row but a part of its nation's cornerPoints.
/// </summary>
public class NationCornerPoint
{
    public float posX { get; set; }
    public float posY { get; set; }
}

[Asset("NationBound")]
public class NationBoundData : TemplateDict<int, NationBoundTemplate>;
