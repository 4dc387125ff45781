using Orrin.Framework.Net.Http;

namespace Orrin.Client.App;

/// <summary>Looks after the way to the web and the background threads, for the whole run.</summary>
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
