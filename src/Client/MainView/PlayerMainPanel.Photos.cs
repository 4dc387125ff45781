namespace Orrin.Client.MainView;

public partial class PlayerMainPanel
{
    /// <summary>The player takes pictures or looks at his clothes: nothing else may get into them.</summary>
    public static bool bStartPhotoing { get; set; }
}
