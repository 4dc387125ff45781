namespace Orrin.Packer;

/// <summary>Something in an authored file is wrong. It reads "file(line,column): error : what to mend", which editors and builds turn into a link.</summary>
public sealed class PackException(string file, string message, int line = 0, int column = 0) : Exception(message)
{
    public override string ToString() => line == 0 ? $"{file}: error : {Message}" : $"{file}({line},{Math.Max(column, 1)}): error : {Message}";
}
