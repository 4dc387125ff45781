namespace Orrin.Client.Combat;

/// <summary>The role has died: where to rise again.</summary>
public sealed partial class DeadPromptPanel : PanelLogic;
