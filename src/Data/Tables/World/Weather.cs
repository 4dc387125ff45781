using System.Numerics;

namespace Orrin.Data.Tables;

public class WeatherTpl : ITemplate<int>
{
    public int Id { get; set; }
    public string Name { get; set; } = "";

    /// <summary>The template of its effect.</summary>
    public string Path { get; set; } = "";
    [Source] public string position { get; set; } = "";
    [Source] public string rotation { get; set; } = "";
    [Source] public string scale { get; set; } = "";

    /// <summary>Where the effect stands below the weather's root, its rotation in degrees and its scale.</summary>
    [Derived] public Vector3 Position { get; set; }
    [Derived] public Vector3 Rotation { get; set; }
    [Derived] public Vector3 Scale { get; set; }

    public int GetKey() => Id;

    public void Init()
    {
        Position = TemplateUtilTools.ParseVector3(position);
        Rotation = TemplateUtilTools.ParseVector3(rotation);
        Scale = TemplateUtilTools.ParseVector3(scale);
    }
}

[Asset("Weather")]
public class WeatherData : TemplateDict<int, WeatherTpl>;
