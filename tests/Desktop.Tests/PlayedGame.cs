namespace Orrin.Desktop.Tests;

/// <summary>For tests of the whole game. Has all its servers and a player who uses mouse and keyboard.</summary>
public abstract class PlayedGame : IDisposable
{
    private protected readonly Services _services = new();
    private protected readonly Player _player;

    /// <param name="album">The folder for the player's photographs.</param>
    private protected PlayedGame(string album) => _player = new(_services.Profile, album);

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        _player.Dispose();
        _services.Dispose();
    }
}
