namespace Orrin.Client.App.Inspector;

/// <param name="Children">The lines that are shown when this one is expanded; null if there are none.</param>
public sealed record InspectorLine(string Name, string Value, IEnumerable<InspectorLine>? Children = null)
{
    /// <summary>Identifies the line among its siblings, also after the page has been refreshed.</summary>
    public string Id { get; init; } = Name;
}
