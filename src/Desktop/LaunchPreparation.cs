using System.Threading.Tasks;
using Orrin.Client.App;
using Orrin.Engine;

namespace Orrin.Desktop;

/// <summary>Prepares the services and the first assets on other threads, while the main thread opens the game's window.</summary>
internal sealed class LaunchPreparation
{
    private readonly Task<LocalServices?> _services;

    /// <param name="remoteServer">The list server to play on; null if none was given.</param>
    public LaunchPreparation((string Host, int Port)? remoteServer)
    {
        _services = Task.Run(() =>
        {
            if (remoteServer == null && Config.HasService())
                return null;
            var services = new LocalServices(remoteServer);
            // The first request takes much longer than the others, so it is sent before the game needs it.
            Fetch.Start(services.Profile.bdm);
            return services;
        });
        FirstScene.Prepare(World);
    }

    public World World { get; } = new();

    /// <summary>Null if the game's configuration names other services.</summary>
    public LocalServices? Services => _services.GetAwaiter().GetResult();
}
