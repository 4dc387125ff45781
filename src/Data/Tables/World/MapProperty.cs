namespace Orrin.Data.Tables;

/// <summary>How a map's picture lies over the world.</summary>
public class MapProperty : ITemplate<string>
{
    /// <summary>The region, such as "1020". A further map of it also has a number: "1020_1".</summary>
    public string mapId { get; set; } = "";

    /// <summary>World units for each unit of the picture.</summary>
    public float scaleToReal { get; set; }

    /// <summary>Where the world's origin lies on the picture.</summary>
    public float offsetX { get; set; }
    public float offsetY { get; set; }

    public string GetKey() => mapId;
}

[Asset("MapProperty")]
public class MapPropertyData : TemplateDict<string, MapProperty>;
