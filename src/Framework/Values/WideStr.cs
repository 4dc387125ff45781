namespace Orrin.Framework.Values;

/// <summary>Marks a text argument of a request that the server expects as UTF-16.</summary>
public class WideStr(string content)
{
    public string Content = content;

    public WideStr() : this("")
    {
    }

    public static WideStr Make(string content) => new(content);
}
