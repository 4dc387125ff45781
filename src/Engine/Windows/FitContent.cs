namespace Orrin.Engine.Windows;

/// <summary>Gives its node the size of what it shows: of its text, its picture, or its arranged children.</summary>
public sealed class FitContent : Arranger
{
    private bool _width = true;
    private bool _height = true;
    private float _mostWidth;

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

    /// <summary>Texts wrap at this width; 0 is no limit.</summary>
    public float MostWidth
    {
        get => _mostWidth;
        set => Change(ref _mostWidth, value);
    }

    internal override void Arrange()
    {
        if (Node.Area is not { } area || Node.FindContent() is not { } content)
            return;
        float limit = !_width ? area.SolvedSize.X : _mostWidth > 0 ? _mostWidth : float.PositiveInfinity;
        var natural = content.MeasureContent(limit);
        area.Size = new(_width ? Math.Min(natural.X, limit) : area.SolvedSize.X, _height ? natural.Y : area.SolvedSize.Y);
    }
}
