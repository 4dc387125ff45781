using System.Numerics;

namespace Orrin.Client.MainView.Maps;

/// <summary>Draws the role's <see cref="MapMarks"/> on a map.</summary>
/// <param name="template">An include of Common/MapMark.xml.</param>
/// <param name="isLarge">Whether marks are larger, and can have names and be clicked.</param>
internal sealed class MarkPainter(Node template, Node map, bool isLarge)
{
    private const float SmallMarkScale = 0.6f;
    private const float LineHeight = 18, BelowIcon = -17, AboveIcon = 27;

    private readonly NodeCopies _copies = new(template, map);

    /// <summary>The positions and widths of the names that are already on the map.</summary>
    private readonly List<(Vector2 Position, float Width)> _labels = [];

    public void Draw(IEnumerable<MapMark> marks, Func<Vector3, Vector2> toMap)
    {
        List<MapMark> all = [.. marks];
        _copies.Show(all, (node, mark) =>
        {
            node.Area!.AnchoredPosition = toMap(mark.Position);
            node.LocalScale = new(isLarge ? 1 : SmallMarkScale);
            node.Find("Hp")!.Active = node.Find("Back")!.Active = mark.Color != null;
            if (mark.Color is { } side)
            {
                var health = node.Find("Hp")!.GetComponent<Image>()!;
                (health.Color, health.FillAmount) = (side, mark.Health);
            }
            node.Find("Icon")!.GetComponent<UISprite>()!.spriteName = mark.Sprite;
            node.Find("EUI_CampBattle03")!.Active = mark.IsHighlighted;
            var button = node.Find("Press")!.GetComponent<Button>()!;
            button.Node.Active = isLarge && mark.Clicked != null;
            button.Clicked.Clear();
            button.Clicked.Add(_ => mark.Clicked?.Invoke());
        });

        // Objects with a health bar get their names first.
        _labels.Clear();
        foreach (var (mark, node) in all.Zip(_copies.All).OrderBy(static pair => pair.First.Color == null))
            ShowName(node, mark);
    }

    private void ShowName(Node node, MapMark mark)
    {
        var name = node.Find("Name")!.GetComponent<Text>()!;
        CountDown.Stop(name);
        name.Content = mark.Name;
        if (mark.ReturnTime > 0)
            CountDown.Start(name, mark.ReturnTime - World.Current.Clock.RealTime, UtilTools.TimeFormatWithoutHour);
        name.Node.Active = isLarge && name.Content.Length > 0 && TryPlaceLabel(name, node.Area!.AnchoredPosition);
    }

    /// <summary>Puts a name below its icon or, if another name is there, above it. False if there is no space.</summary>
    private bool TryPlaceLabel(Text name, Vector2 iconPoint)
    {
        float width = name.PreferredWidth;
        foreach (float offset in (ReadOnlySpan<float>)[BelowIcon, AboveIcon])
        {
            Vector2 labelPoint = iconPoint with { Y = iconPoint.Y + offset };
            if (_labels.Exists(other => Math.Abs(other.Position.Y - labelPoint.Y) < LineHeight
                && Math.Abs(other.Position.X - labelPoint.X) < (other.Width + width) / 2))
                continue;
            _labels.Add((labelPoint, width));
            name.Node.Area!.AnchoredPosition = new(0, offset);
            return true;
        }
        return false;
    }
}
