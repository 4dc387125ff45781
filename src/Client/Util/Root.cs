namespace Orrin.Client.Util;

/// <summary>Marks the node that holds the scene's static things.</summary>
public sealed class Root : Component;
