namespace Orrin.Client.Records;

/// <summary>Something that follows what the server says of the player, as developers may look at it.</summary>
public interface IMirror
{
    string Title { get; }

    /// <summary>A line for each row or object, which begins with its key.</summary>
    IEnumerable<string> Lines { get; }
}
