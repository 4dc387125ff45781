using System.Numerics;

namespace Orrin.Client.MainView.Maps;

/// <summary>Draws the role's <see cref="MapMarks"/> on a map.</summary>
/// <param name="template">An include of Common/MapMark.xml.</param>
/// <param name="isLarge">There is room for names.</param>
internal sealed class MarkPainter(Node template, Node map, bool isLarge)
{
    private const float Small = 0.6f;

    private readonly NodeCopies _copies = new(template, map);

    public void Draw(IEnumerable<MapMark> marks, Func<Vector3, Vector2> toMap) => _copies.Show([.. marks], (node, mark) =>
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
        var name = node.Find("Name")!.GetComponent<Text>()!;
        (name.Node.Active, name.Content) = (isLarge, mark.Name);
    });
}
