namespace Orrin.Framework.Net;

/// <summary>An entry of the menu that the server offers for an object.</summary>
public class MenuData
{
    public int nType;
    public int nMark;
    public string info = "";
}
