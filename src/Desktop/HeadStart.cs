using System.Threading.Tasks;
using Orrin.Client.App;
using Orrin.Engine;

namespace Orrin.Desktop;

/// <summary>What a launch needs first. Other cores make it while this one opens the window.</summary>
internal sealed class HeadStart
{
    private readonly Task<LocalServices?> _services;

    /// <param name="elsewhere">The list server to play on, if one is named.</param>
    public HeadStart((string Host, int Port)? elsewhere)
    {
        _services = Task.Run(() =>
        {
            if (elsewhere == null && Config.HasService())
                return null;
            var services = new LocalServices(elsewhere);
            // The first request takes far longer than all that follow it, so nobody should wait for it.
            Fetch.Start(services.Profile.bdm);
            return services;
        });
        FirstScene.Prepare(World);
    }

    public World World { get; } = new();

    /// <summary>Null when the game has services of its own.</summary>
    public LocalServices? Services => _services.GetAwaiter().GetResult();
}
