namespace Orrin.Framework.Net.Messages;

/// <summary>A message class is not as the protocol needs it.</summary>
public sealed class MessageException(string message) : Exception(message)
{
    public override string ToString() => Message;
}
