/*
 * Stacks labelled controls on a canvas of its own, in the order in which AddButton and AddField
 * are called; both build theirs through Add, which advances the shared row.
 */
namespace Orrin.Client.Scene.Stages;

/// <summary>A column of buttons and input fields at the side of a stage.</summary>
internal sealed class Controls
{
    private readonly Node _window = new("controls") { Layer = GameLayer.Layer_UI };
    private int _row;

    public Controls() => _window.AddComponent<Canvas>();

    /// <param name="onPressed">Gets the button's text, which it may change.</param>
    public void AddButton(string label, Action<Text> onPressed)
    {
        var button = Add<Button>(label);
        // Add puts a Text node below each control, so this finds the label.
        var text = button.Node.GetComponentBelow<Text>()!;
        button.Clicked.Add(_ => onPressed(text));
    }

    public void AddField(string content, Action<string> onEnded) => Add<InputField>(content).Ended.Add(onEnded);

    private T Add<T>(string label) where T : Control, new()
    {
        var node = new Node(label, _window);
        // The row counts up as it is used: the first control is at y = -12, the second at -52.
        var area = node.AddComponent<Area>();
        (area.AnchorMin, area.AnchorMax, area.Pivot) = (new(0, 1), new(0, 1), new(0, 1));
        (area.Size, area.AnchoredPosition) = (new(170, 34), new(12, -12 - _row++ * 40));
        node.AddComponent<Image>().Style = "button";
        var text = new Node("Text", node).AddComponent<Text>();
        text.Node.AddComponent<Area>().Stretch(8, 0, 8);
        (text.Content, text.Align) = (label, Alignment.Centre);
        return node.AddComponent<T>();
    }
}
