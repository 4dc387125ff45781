namespace Orrin.Data.Tables;

/// <summary>A table's file is wrong.</summary>
public sealed class TableException(IReadOnlyList<TableFault> faults) : Exception(string.Join('\n', faults))
{
    public IReadOnlyList<TableFault> Faults => faults;
}
