namespace Orrin.Client.Combat;

public sealed partial class VirtualKeyControl
{
    /// <summary>The server's time is known: cool-downs show what is left of them.</summary>
    public static void SynTimeCallBack() => Unbuilt.Here();
}
