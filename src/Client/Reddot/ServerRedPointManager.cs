namespace Orrin.Client.Reddot;

/// <summary>The red dots that the server sets.</summary>
public static partial class ServerRedPointManager
{
    public static void Clear() => Unbuilt.Here();
}
