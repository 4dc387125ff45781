namespace Orrin.Client.Features.Dungeons;

/// <summary>How a climb has ended.</summary>
public sealed partial class PolishTowerOverPanel : PanelLogic;
