namespace Orrin.Client.Messages;

/// <summary>Requests to the server and its answers. Each feature has its part in its own folder.</summary>
public static partial class MessageHandler
{
}
