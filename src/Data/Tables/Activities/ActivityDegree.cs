/*
 * Describes chests by the points they need and their award, and splits the icon list into separate
 * fields in Init, which must run before the icons are read.
 */
namespace Orrin.Data.Tables;

/// <summary>A chest for activity points.</summary>
public class ActivityDegree : ITemplate<int>
{
    public int id { get; set; }

    /// <summary>The points that open it.</summary>
    public int ActivityValue { get; set; }

    /// <summary>Its three icons, between commas.</summary>
    [Source] public string Icon { get; set; } = "";
    [KeyOf(typeof(AwardData))] public string Award { get; set; } = "";
    [Derived] public string icon0 { get; set; } = "";
    [Derived] public string icon1 { get; set; } = "";
    [Derived] public string icon2 { get; set; } = "";

    public int GetKey() => id;

    public void Init()
    {
        // The order is fixed: "a,b,c" gives icon0 "a", icon1 "b" and icon2 "c". With any other
        // number of parts, all three keep their former values.
        if (Icon.Split(',') is [var closed, var ready, var open])
            (icon0, icon1, icon2) = (closed, ready, open);
    }
}

[Asset("ActivityDegree")]
public class ActivityDegreeData : TemplateDict<int, ActivityDegree>;
