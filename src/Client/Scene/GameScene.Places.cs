namespace Orrin.Client.Scene;

public partial class GameScene
{
    /// <summary>Notices anew when the role comes near the things that stand here.</summary>
    public void ResetStaticInitsCheckPos() => Unbuilt.Here();
}
