namespace Orrin.Client.Reddot;

public static partial class ServerRedPointManager
{
    /// <summary>A new role is there.</summary>
    public static void Init() => Unbuilt.Here();
}
