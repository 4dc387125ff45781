namespace Orrin.Client.Util;

/// <summary>Marks the parent of the scene's things.</summary>
public sealed class Root : Component;
