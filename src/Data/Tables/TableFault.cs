namespace Orrin.Data.Tables;

/// <summary>What is wrong in a file of a table, for whoever wrote it.</summary>
/// <param name="File">Below the content's folder: "Tables/ItemClient.json".</param>
/// <param name="Line">0 when the fault belongs to no line.</param>
public sealed record TableFault(string File, int Line, string Text)
{
    public override string ToString() => Line == 0 ? $"{File}: {Text}" : $"{File}({Line}): {Text}";
}
