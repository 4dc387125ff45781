namespace Orrin.Client.MainView.Maps;

/// <summary>What features show on the maps, on the large one. The count before a battle steps aside meanwhile.</summary>
public sealed class FeatureMarks : MapPart
{
    private MarkPainter? _painter;

    protected internal override void OnInit() => _painter = new(Need("MapMark"), Need("markContainer"), isLarge: true);

    protected internal override void OnOpen()
    {
        CountDownPanel.StandAside(this);
        if (Role?.Get<MapMarks>() is not { } marks)
            return;
        Draw(marks);
        marks.Changed.Add(this, Draw);
    }

    protected internal override void OnClose() => CountDownPanel.ComeBack(this);

    private void Draw(MapMarks marks)
    {
        if (Map.Projection is { } map)
            _painter!.Draw(marks.All, map.ToMap);
    }
}
