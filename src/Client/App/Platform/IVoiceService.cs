namespace Orrin.Client.App;

/// <summary>Records what the player says, and sends it. What others have said comes by the game's server, as lines of the chat.</summary>
public interface IVoiceService
{
    void Record(ChatType channel);

    /// <param name="sends">False when the player has thought better of it.</param>
    void Stop(bool sends);
}
