/*
 * Lays out one row per benchmark, with a labelled button on the left and a result text on the
 * right. A click runs the benchmark inside the handler and then shows the string that it returns.
 */
using System.Numerics;
using Orrin.Framework.Values;

namespace Orrin.Client.Util;

/// <summary>Buttons for developers that measure the speed of the two kinds of value lists.</summary>
public sealed class VarTest : Component
{
    private const int Rounds = 10000;

    protected override void OnCreated()
    {
        // The delegate keeps its test object, so repeated clicks run on the same instance.
        AddTest("Value lists", new ValueListTest().Run, y: 22);
        AddTest("Variant lists", new VarListTest().Run, y: -22);
    }

    /// <summary>
    /// Rows at 22 and -22 are 44 apart; with buttons 36 high, a gap of 8 remains.
    /// </summary>
    private void AddTest(string name, Func<int, string> run, float y)
    {
        Image frame = Add<Image>(Node, new(-230, y), new(140, 36));
        frame.Style = "button";
        Text label = Add<Text>(frame.Node, default, new(140, 24));
        (label.Content, label.Align) = (name, Alignment.Centre);
        Text result = Add<Text>(Node, new(130, y), new(560, 24));
        frame.Node.AddComponent<Button>().Clicked.Add(_ => result.Content = run(Rounds));
    }

    private static T Add<T>(Node parent, Vector2 position, Vector2 size) where T : Widget, new()
    {
        T widget = new Node(typeof(T).Name, parent).AddComponent<T>();
        Area area = widget.Node.GetOrAddComponent<Area>();
        (area.AnchoredPosition, area.Size) = (position, size);
        return widget;
    }
}
