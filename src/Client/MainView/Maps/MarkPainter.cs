using System.Numerics;

namespace Orrin.Client.MainView.Maps;

/// <summary>Draws the role's <see cref="MapMarks"/> on a map.</summary>
/// <param name="template">An include of Common/MapMark.xml.</param>
/// <param name="isLarge">There is room for names.</param>
internal sealed class MarkPainter(Node template, Node map, bool isLarge)
{
    private const float Small = 0.6f;
    private const float LineHeight = 18, BelowSign = -17, AboveSign = 27;

    private readonly NodeCopies _copies = new(template, map);

    /// <summary>The names on the map so far: where they stand, and how wide they are.</summary>
    private readonly List<(Vector2 Place, float Width)> _names = [];

    public void Draw(IEnumerable<MapMark> marks, Func<Vector3, Vector2> toMap)
    {
        List<MapMark> all = [.. marks];
        _copies.Show(all, (node, mark) =>
        {
            node.Area!.AnchoredPosition = toMap(mark.Place);
            node.LocalScale = new(isLarge ? 1 : Small);
            node.Find("Hp")!.Active = node.Find("Back")!.Active = mark.Side != null;
            if (mark.Side is { } side)
            {
                var health = node.Find("Hp")!.GetComponent<Image>()!;
                (health.Color, health.FillAmount) = (side, mark.Health);
            }
            node.Find("Icon")!.GetComponent<UISprite>()!.spriteName = mark.Sprite;
            node.Find("EUI_CampBattle03")!.Active = mark.Glows;
            var press = node.Find("Press")!.GetComponent<Button>()!;
            press.Node.Active = isLarge && mark.Pressed != null;
            press.Clicked.Clear();
            press.Clicked.Add(_ => mark.Pressed?.Invoke());
        });

        // What is fought for has its name before those who fight for it.
        _names.Clear();
        foreach (var (mark, node) in all.Zip(_copies.All).OrderBy(static one => one.First.Side == null))
            ShowName(node, mark);
    }

    private void ShowName(Node node, MapMark mark)
    {
        var name = node.Find("Name")!.GetComponent<Text>()!;
        CountDown.Stop(name);
        name.Content = mark.Name;
        if (mark.Back > 0)
            CountDown.Start(name, mark.Back - World.Current.Clock.RealTime, UtilTools.TimeFormatWithoutHour);
        name.Node.Active = isLarge && name.Content.Length > 0 && TryPlace(name, node.Area!.AnchoredPosition);
    }

    /// <summary>A name stands below its sign, or else above it. Where others have taken both places, nobody could read it.</summary>
    private bool TryPlace(Text name, Vector2 sign)
    {
        float width = name.PreferredWidth;
        foreach (float height in (ReadOnlySpan<float>)[BelowSign, AboveSign])
        {
            Vector2 place = sign with { Y = sign.Y + height };
            if (_names.Exists(other =>
                Math.Abs(other.Place.Y - place.Y) < LineHeight && Math.Abs(other.Place.X - place.X) < (other.Width + width) / 2))
                continue;
            _names.Add((place, width));
            name.Node.Area!.AnchoredPosition = new(0, height);
            return true;
        }
        return false;
    }
}
