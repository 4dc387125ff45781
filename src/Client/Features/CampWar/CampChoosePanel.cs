namespace Orrin.Client.Features.CampWar;

/// <summary>The choice of a nation.</summary>
public sealed partial class CampChoosePanel : PanelLogic;
