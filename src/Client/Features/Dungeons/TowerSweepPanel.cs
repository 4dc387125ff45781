namespace Orrin.Client.Features.Dungeons;

/// <summary>What came of floors that were passed without a climb.</summary>
public sealed partial class TowerSweepPanel : PanelLogic;
