namespace Orrin.Framework.Net.Messages;

/// <summary>A message class has no id in <see cref="MessageTable"/>.</summary>
public sealed class MessageException(string message) : Exception(message)
{
    public override string ToString() => Message;
}
