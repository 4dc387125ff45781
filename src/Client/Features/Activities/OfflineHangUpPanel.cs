namespace Orrin.Client.Features.Activities;

/// <summary>What the role has gained while the player was away.</summary>
public sealed partial class OfflineHangUpPanel : PanelLogic;
