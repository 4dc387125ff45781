namespace Orrin.Data.Tables;

/// <summary>A table's file is wrong. Each fault says where.</summary>
public sealed class TableException(IReadOnlyList<string> faults) : Exception(string.Join('\n', faults))
{
    public IReadOnlyList<string> Faults => faults;
}
