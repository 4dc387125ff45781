using Orrin.Framework.Net.Http;

namespace Orrin.Client.App;

/// <summary>Runs the HTTP client and the background threads as long as the game runs.</summary>
public sealed class GameHelper : Component
{
    private const int Workers = 2;

    protected override void OnCreated()
    {
        HttpClient.InitilizeWithHeader(new OrrinHttpClient());
        ThreadPoolHelper.GetInstance().Initialize(Workers);
    }

    protected override void OnFrame() => ThreadPoolHelper.GetInstance().Process();

    protected override void OnDestroyed() => ThreadPoolHelper.GetInstance().Release(bIsGrace: false);
}
