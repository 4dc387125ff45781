namespace Orrin.Engine.Windows.Typography;

/// <summary>A typeface with others behind it that help out with missing characters.</summary>
public sealed class Font : Asset
{
    public Font(string name) : base(name)
    {
    }
}
