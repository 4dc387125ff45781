using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A buff.</summary>
public class BufferClinet : ITemplate<string>
{
    public string ID { get; set; } = "";
    [TextKey] public string Name { get; set; } = "";
    public string Icon { get; set; } = "";
    [TextKey] public string Des { get; set; } = "";
    public string PicPath { get; set; } = "";

    /// <summary>0 hides both the icon and the visual effect from the player who has the buff.</summary>
    public int IfShowOnUI { get; set; }

    /// <summary>1 for an effect that stands beside that of another buff instead of replacing it.</summary>
    public int IfForever { get; set; }

    /// <summary>0 for a beneficial buff.</summary>
    public int BuffAddType { get; set; }

    /// <summary>The visual effect on objects with the buff.</summary>
    [KeyOf(typeof(EffectsData))] public string Resource { get; set; } = "";
    public int priority { get; set; }

    /// <summary>The background and the filling of the picture that shows a debuff's remaining time.</summary>
    public string EffectBg { get; set; } = "";
    public string EffectFront { get; set; } = "";

    public string GetKey() => ID;
}

[Asset("BufferClient")]
public class BufferClientData : TemplateDict<string, BufferClinet>
{
    /// <summary>Whether an effect stands beside that of other buffs.</summary>
    public bool IsBuffDecHP(string effect) => effect != "" && data.FirstOrDefault(buff => buff.Resource == effect)?.IfForever == 1;
}
