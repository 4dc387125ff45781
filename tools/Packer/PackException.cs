namespace Orrin.Packer;

/// <summary>
/// An error or a warning. Its text has a form that editors and builds recognise, such as "file(line,column): error : message".
/// </summary>
public sealed class PackException(string file, string message, int line = 0, int column = 0) : Exception(message)
{
    /// <summary>Whether the file can be packed nevertheless.</summary>
    public bool IsWarning { get; init; }

    private string Kind => IsWarning ? "warning" : "error";

    public override string ToString() =>
        line == 0 ? $"{file}: {Kind} : {Message}" : $"{file}({line},{Math.Max(column, 1)}): {Kind} : {Message}";
}
