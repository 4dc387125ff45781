namespace Orrin.Data.Tables;

/// <summary>A benefit that depends on the VIP level.</summary>
public class TplVipRight : ITemplate<string>
{
    public string ID { get; set; } = "";

    /// <summary>The values from level 0 up, between commas.</summary>
    [Source] public string ValueArray { get; set; } = "";
    public string Name { get; set; } = "";

    /// <summary>The level that brings the right, where it has no values.</summary>
    public int Level { get; set; }
    [Derived] public string[] valueArray { get; set; } = [];

    public string GetKey() => ID;

    public void Init()
    {
        if (ValueArray.Length > 0)
            valueArray = ValueArray.Split(',');
    }
}

[Asset("VipRight")]
public class VipRightData : TemplateDict<string, TplVipRight>
{
    /// <summary>The value at a level; 0 for an unknown right or level.</summary>
    public float GetFloatVipMaxTimes(string id, int vipLevel) =>
        GetTemplate(id) is { } right && vipLevel >= 0 && vipLevel < right.valueArray.Length
            ? TemplateUtilTools.FloatParse(right.valueArray[vipLevel])
            : 0;

    /// <summary>The value at a level, rounded.</summary>
    public int GetVipMaxTimes(string id, int vipLevel) => (int)(GetFloatVipMaxTimes(id, vipLevel) + 0.5f);
}
