using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>The models of a spy, by its damage.</summary>
public class SpyNpcModel : ITemplate<string>
{
    [KeyOf(typeof(NpcClientData), typeof(NpcFuncClientData))] public string ID { get; set; } = "";
    public List<SpyDamageValue> SpyDamageValues { get; set; } = [];

    public string GetKey() => ID;
}

/// <summary>The model for a range of damage, both ends included.</summary>
public class SpyDamageValue
{
    public int Min { get; set; }
    public int Max { get; set; }
    public string ModelPath { get; set; } = "";
}

[Asset("SpyNpcModel")]
public class SpyNpcModelData : TemplateDict<string, SpyNpcModel>
{
    /// <summary>The model for the damage; empty when the table has none.</summary>
    public string GetSpyModelPath(string npcId, int spyDamageValue) =>
        Find(npcId)?.SpyDamageValues.FirstOrDefault(range => range.Min <= spyDamageValue && spyDamageValue <= range.Max)?.ModelPath ?? "";
}
