namespace Orrin.Desktop.Tests;

/// <summary>For tests of the whole game. Has all its servers and a player.</summary>
public abstract class GameFixture : IDisposable
{
    private protected readonly Services _services = new();
    private protected readonly Player _player;

    /// <param name="folder">The folder of the screenshots.</param>
    private protected GameFixture(string folder) => _player = new(_services.Profile, folder);

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        _player.Dispose();
        _services.Dispose();
    }
}
