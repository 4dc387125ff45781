using Orrin.Engine;

namespace Orrin.Client.Movement;

/// <summary>Knows the ways from scene to scene.</summary>
public partial class CrossMapControl : Component;
