namespace Orrin.Client.Util;

/// <summary>Marks the node that contains the scene's static objects.</summary>
public sealed class Root : Component;
