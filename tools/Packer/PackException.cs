namespace Orrin.Packer;

/// <summary>
/// An error in a source file. Its text has the form "file(line,column): error : message", which editors and builds turn into a link.
/// </summary>
public sealed class PackException(string file, string message, int line = 0, int column = 0) : Exception(message)
{
    /// <summary>Whether the file is packed nevertheless.</summary>
    public bool IsWarning { get; init; }

    private string Kind => IsWarning ? "warning" : "error";

    public override string ToString() =>
        line == 0 ? $"{file}: {Kind} : {Message}" : $"{file}({line},{Math.Max(column, 1)}): {Kind} : {Message}";
}
