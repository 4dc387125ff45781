using System.Threading.Tasks;
using Orrin.Framework.Tools;

namespace Orrin.Framework.Net.Http;

/// <summary>Sends requests in the background and completes them on the main thread, so that a callback may touch the game.</summary>
public sealed class OrrinHttpClient : SimpleHttpClient
{
    protected override void Complete(HttpAsyncResult result, Task filled)
        => ThreadPoolHelper.GetInstance().RunInMainThread(() =>
        {
            if (filled.IsCompleted)
                result.Complete();
            return filled.IsCompleted;
        });
}
