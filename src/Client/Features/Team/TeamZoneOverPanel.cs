namespace Orrin.Client.Features.Team;

/// <summary>How a team's zone has ended.</summary>
public sealed partial class TeamZoneOverPanel : PanelLogic;
