using System.Numerics;
using Orrin.Engine.Input;
using Orrin.Engine.Windows;

namespace Orrin.Engine.Tests.Windows;

/// <summary>For tests of widgets. Has an open window and a <see cref="Hand"/>, which clicks and types in it.</summary>
public abstract class WindowFixture : EngineFixture
{
    protected WindowFixture()
    {
        Hand = new(World);
        Window = new("Window");
        Window.AddComponent<Canvas>();
    }

    protected Hand Hand { get; }

    protected Node Window { get; }

    protected List<string> Log { get; } = [];

    /// <summary>Runs some frames. Most inputs take effect within three.</summary>
    protected void Step(int frames = 3)
    {
        for (int i = 0; i < frames; i++)
            World.Step(1 / 60.0);
    }

    protected void Click(Node node)
    {
        Step(1);
        Hand.Click(node);
        Step();
    }

    protected static Node Add(Node parent, string name, float x = 0, float y = 0, float width = 100, float height = 40)
    {
        var node = new Node(name, parent);
        node.AddComponent<Area>().Size = new(width, height);
        node.Area!.AnchoredPosition = new Vector2(x, y);
        return node;
    }

    protected static T Add<T>(Node parent, string name, float x = 0, float y = 0, float width = 100, float height = 40)
        where T : Component, new()
    {
        var node = Add(parent, name, x, y, width, height);
        node.AddComponent<Image>();
        return node.AddComponent<T>();
    }
}
