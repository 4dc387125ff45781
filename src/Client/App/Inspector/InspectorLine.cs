namespace Orrin.Client.App.Inspector;

/// <summary>A name and its value; a heading where <see cref="IsHeading"/>.</summary>
public readonly record struct InspectorLine(string Name, string Value, bool IsHeading = false);
