/*
 * Fills a list with 30 rows and connects the window's buttons, toggles and input fields to one
 * text, which names the last control used and what happened to it. The rows must exist before the
 * buttons are collected, since GetComponentsBelow gathers them once and later rows would get no
 * handler.
 */
using Orrin.Engine.Windows.Styles;

namespace Orrin.Engine.Windows.Stages;

/// <summary>Controls to be tried with mouse and keyboard.</summary>
public sealed class ControlsStage : WindowStage
{
    protected override void Fill(Node window)
    {
        var frame = window.Find("Frame")!;
        var said = frame.Find("Middle/Said")!.GetComponent<Text>()!;
        var content = frame.Find("Panel/List/Viewport/Content")!;
        for (int i = 1; i <= 30; i++)
            AddRow(content, $"Row {i}");

        var buttons = new List<Button>();
        window.GetComponentsBelow(buttons);
        foreach (var button in buttons)
            button.Clicked.Add(node => said.Content = $"Pressed: {node.Name}");
        var toggles = new List<Toggle>();
        window.GetComponentsBelow(toggles);
        foreach (var toggle in toggles)
            toggle.Changed.Add(isOn => said.Content = $"{toggle.Node.Name} is {(isOn ? "on" : "off")}");
        var fields = new List<InputField>();
        window.GetComponentsBelow(fields);
        foreach (var field in fields)
            field.Ended.Add(text => said.Content = $"{field.Node.Name} ended with {text.Length} letters");
        // The volume slider doesn't write to the text. It passes each new value to the slider of
        // the bar, so that the two stay equal.
        var volume = frame.Find("Left/Volume")!.GetComponent<Slider>()!;
        volume.Changed.Add(value => frame.Find("Left/Bar")!.GetComponent<Slider>()!.Value = value);
    }

    private static void AddRow(Node content, string name)
    {
        // The name given here is also what the text shows after a press on the row.
        var row = new Node(name, content);
        row.AddComponent<Area>().Size = new(0, 40);
        row.AddComponent<Image>().Style = "row";
        row.AddComponent<Button>();
        var text = new Node("Text", row).AddComponent<Text>();
        text.Node.AddComponent<Area>().Stretch(14, 0, 14);
        (text.Content, text.Align, text.Color) = (name, Alignment.Left, Palette.Paper);
    }
}
