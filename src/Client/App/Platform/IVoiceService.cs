namespace Orrin.Client.App;

/// <summary>Records and sends voice messages. Those of other players come from the game server as chat messages.</summary>
public interface IVoiceService
{
    void Record(ChatType channel);

    /// <param name="sends">False to discard the recording.</param>
    void Stop(bool sends);
}
