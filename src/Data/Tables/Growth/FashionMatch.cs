using Orrin.Framework;

namespace Orrin.Data.Tables;

/// <summary>The head that goes with a body.</summary>
public class FashionMatchTpl : ITemplate<int>
{
    public int ID { get; set; }
    public string FashionBody { get; set; } = "";
    public string FashionHead { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("FashionMatch")]
public class FashionMatchData : TemplateDict<int, FashionMatchTpl>
{
    /// <summary>The rows by the name of their body.</summary>
    [NotStored] public Dictionary<string, FashionMatchTpl> ItemsWithBodySetName { get; } = [];

    public override void Init()
    {
        ItemsWithBodySetName.Clear();
        base.Init();
    }

    protected override void OnRowFinished(FashionMatchTpl row) => ItemsWithBodySetName.TryAdd(row.FashionBody, row);
}
