using System.Numerics;
using Orrin.Framework.Values;

namespace Orrin.Client.Util;

/// <summary>Shows in a window what the two kinds of lists of values cost: a button measures each, in ticks of 100 nanoseconds.</summary>
public sealed class VarTest : Component
{
    private const int N_COUNT = 10000;

    protected override void OnCreated()
    {
        Add("Value测试", "Value测试结果:", new ValueListTest(), y: 80);
        Add("Var测试", "Var测试结果", new VarListTest(), y: -80);
    }

    private void Add<T>(string button, string title, ListTest<T> test, float y)
    {
        AddText(Node, title, new(0, y + 50), new(460, 24));
        Text result = AddText(Node, "", new(0, y + 22), new(460, 24));
        Image frame = new Node(button, Node).AddComponent<Image>();
        frame.Style = "button";
        Place(frame, new(0, y - 25), new(160, 40));
        AddText(frame.Node, button, default, new(140, 24)).Align = Alignment.Centre;
        frame.Node.AddComponent<Button>().Clicked.Add(_ => result.Content = Measure(test));
    }

    private static string Measure<T>(ListTest<T> test)
    {
        long memory = Environment.WorkingSet;
        var (create, read, write) = (test.TestCreate(N_COUNT), test.TestRead(N_COUNT), test.TestWrite(N_COUNT));
        return $"内存增长:{Environment.WorkingSet - memory} 创建:{create} 读:{read} 写:{write}";
    }

    private static Text AddText(Node parent, string content, Vector2 place, Vector2 size)
    {
        Text text = new Node("text", parent).AddComponent<Text>();
        text.Content = content;
        Place(text, place, size);
        return text;
    }

    private static void Place(Widget widget, Vector2 place, Vector2 size)
    {
        Area area = widget.Node.GetOrAddComponent<Area>();
        (area.AnchoredPosition, area.Size) = (place, size);
    }
}
