namespace Orrin.Client.Features.Team;

/// <summary>Somebody asks to join, or invites.</summary>
public sealed partial class TeamRequestPanel : PanelLogic;
