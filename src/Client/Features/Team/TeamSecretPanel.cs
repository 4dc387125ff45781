namespace Orrin.Client.Features.Team;

/// <summary>The zones of teams.</summary>
public sealed partial class TeamSecretPanel : PanelLogic;
