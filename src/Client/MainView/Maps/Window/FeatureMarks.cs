/*
 * Draws the role's feature marks on the large map when the window opens and again whenever
 * MapMarks reports a change, placing them through Map.Projection and drawing nothing for a scene
 * without one.
 */
namespace Orrin.Client.MainView.Maps;

/// <summary>Shows the <see cref="MapMarks"/> of features on the large map.</summary>
public sealed class FeatureMarks : MapPart
{
    private MarkPainter? _painter;

    protected internal override void OnInit() => _painter = new(Need("MapMark"), Need("markContainer"), isLarge: true);

    protected internal override void OnOpen()
    {
        if (Role?.Get<MapMarks>() is not { } marks)
            return;
        Draw(marks);
        marks.Changed.Add(this, Draw);
    }

    private void Draw(MapMarks marks)
    {
        if (Map.Projection is { } map)
            _painter!.Draw(marks.All, map.ToMap);
    }
}
