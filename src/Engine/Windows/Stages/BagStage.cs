namespace Orrin.Engine.Windows.Stages;

/// <summary>A whole window as players meet it.</summary>
public sealed class BagStage : WindowStage;
