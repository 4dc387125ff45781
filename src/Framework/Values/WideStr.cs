namespace Orrin.Framework.Values;

/// <summary>Marks a text that goes over the wire as UTF-16.</summary>
public class WideStr(string content)
{
    public string Content = content;

    public WideStr() : this("")
    {
    }

    public static WideStr Make(string content) => new(content);
}
