namespace Orrin.Client.App.Inspector;

/// <param name="Below">What shows once the line is unfolded; null for a line with nothing more to it.</param>
public sealed record InspectorLine(string Name, string Value, IEnumerable<InspectorLine>? Below = null)
{
    /// <summary>Tells it from its siblings, also when the page is written anew.</summary>
    public string Id { get; init; } = Name;
}
