namespace Orrin.Packer;

/// <summary>
/// Something in an authored file is wrong. It reads "file(line,column): error : what to mend", which editors and builds turn into a link.
/// </summary>
public sealed class PackException(string file, string message, int line = 0, int column = 0) : Exception(message)
{
    /// <summary>Doesn't keep what it tells of out of the store.</summary>
    public bool IsWarning { get; init; }

    private string Kind => IsWarning ? "warning" : "error";

    public override string ToString() =>
        line == 0 ? $"{file}: {Kind} : {Message}" : $"{file}({line},{Math.Max(column, 1)}): {Kind} : {Message}";
}
