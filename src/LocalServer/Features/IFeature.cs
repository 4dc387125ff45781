namespace Orrin.LocalServer.Features;

/// <summary>
/// The server's side of a feature: one class in this folder, which the server finds by itself. It answers as much as the
/// feature's windows need to be tried out. <see cref="RoleRequests"/> and <see cref="Social.Chat"/> show how answers are sent.
/// </summary>
/// <example>
/// <code>
/// internal sealed class Fashion : IFeature
/// {
///     public void Register(FeatureTable features)
///     {
///         features.OnNewRole(player => player.Record("FashionRec").Add("Robe1", 0));
///         features.On(CustomHeader.CLIENT_CUSTOMMSG_FASHION, MessageDefine.C2S_Fashion_SubMsg.C2S_FASHION_SUBMSG_PUTON, PutOn);
///     }
///
///     private static void PutOn(Player player, Request request) => player.Set(ObjPropDefine.PropCloth, request.Text());
/// }
/// </code>
/// </example>
public interface IFeature
{
    /// <summary>Names the requests that the feature answers, and the moments at which it acts by itself.</summary>
    void Register(FeatureTable features);
}
