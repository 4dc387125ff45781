namespace Orrin.Client.Quests;

/// <summary>Shows the player how things are done.</summary>
public sealed partial class GuidePanel : PanelLogic
{
    /// <summary>The player can do nothing but what is shown.</summary>
    public static bool isInForceGuide => Unbuilt.Here(false);
}
