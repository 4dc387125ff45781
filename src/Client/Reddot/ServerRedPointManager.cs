namespace Orrin.Client.Reddot;

/// <summary>The red dots that the server sets.</summary>
public static partial class ServerRedPointManager
{
    public static void Clear() => Unbuilt.Here();

    /// <param name="callback">Hears the <see cref="ServerRedPointType"/> and whether it shines.</param>
    public static void RedPointRegist(UserDelegate.OnCallBack callback) => Unbuilt.Here();

    public static void RedPointUnRegist(UserDelegate.OnCallBack callback) => Unbuilt.Here();
}
