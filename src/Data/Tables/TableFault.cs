namespace Orrin.Data.Tables;

/// <summary>An error in a table's file, for the author of the file.</summary>
/// <param name="File">Below the content's folder: "Tables/ItemClient.json".</param>
/// <param name="Line">0 if no line is known.</param>
public sealed record TableFault(string File, int Line, string Text)
{
    public override string ToString() => Line == 0 ? $"{File}: {Text}" : $"{File}({Line}): {Text}";
}
