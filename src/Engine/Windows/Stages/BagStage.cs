namespace Orrin.Engine.Windows.Stages;

/// <summary>A complete window, as in the game.</summary>
public sealed class BagStage : WindowStage;
