namespace Orrin.Engine.Windows;

/// <summary>
/// Fits the size of its node to the text, picture or arranged children. A size that the surrounding row, column or grid controls stays as
/// it is.
/// </summary>
public sealed class FitContent : Arranger
{
    private bool _width = true;
    private bool _height = true;
    private float _maxWidth;

    public bool Width
    {
        get => _width;
        set => Change(ref _width, value);
    }

    public bool Height
    {
        get => _height;
        set => Change(ref _height, value);
    }

    /// <summary>The limit for a fitted width; 0 for none.</summary>
    public float MaxWidth
    {
        get => _maxWidth;
        set => Change(ref _maxWidth, value);
    }

    internal override void Arrange()
    {
        if (Node.Area is not { } area || Node.FindContent() is not { } content)
            return;
        var group = Node.GetComponent<Sizing>() is { IsIgnored: true } ? null : Node.Parent.OrNull()?.GetComponent<LayoutGroup>();
        bool width = _width && (group == null || !group.SizesWidthOf(area)),
            height = _height && (group == null || !group.SizesHeightOf(area));
        float limit = !width ? area.SolvedSize.X : _maxWidth > 0 ? _maxWidth : float.PositiveInfinity;
        var natural = content.MeasureContent(limit);
        area.Size = new(width ? Math.Min(natural.X, limit) : area.SolvedSize.X, height ? natural.Y : area.SolvedSize.Y);
    }
}
