namespace Orrin.Client.Features.Social;

/// <summary>What the role can do with other players.</summary>
public sealed partial class InteractiveActionPanel : SubPanelLogic;
