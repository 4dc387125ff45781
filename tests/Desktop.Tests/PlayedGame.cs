namespace Orrin.Desktop.Tests;

/// <summary>The whole game, with its services and somebody who plays it.</summary>
public abstract class PlayedGame : IDisposable
{
    private protected readonly Services _services = new();
    private protected readonly Player _player;

    /// <param name="album">Where the player's pictures go.</param>
    private protected PlayedGame(string album) => _player = new(_services.Profile, album);

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        _player.Dispose();
        _services.Dispose();
    }
}
