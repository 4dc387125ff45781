namespace Orrin.Client.MainView;

public partial class PlayerMainPanel
{
    /// <summary>Shows how much experience the world's level adds.</summary>
    public void ShowWorldLevelBuff() => Unbuilt.Here();
}
