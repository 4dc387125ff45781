namespace Orrin.Data.Tables;

/// <summary>The temporary bag, of which there is one.</summary>
public class TempBag : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>How many slots it has.</summary>
    public int numMax { get; set; }

    public int GetKey() => ID;
}

[Asset("TempBag")]
public class TempBagData : TemplateDict<int, TempBag>
{
    public override IEnumerable<(object? Row, string Fault)> FindFaults() =>
        isEmpty() ? [(null, "the temporary bag needs its row")] : base.FindFaults();
}
