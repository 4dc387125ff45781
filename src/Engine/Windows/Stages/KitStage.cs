/*
 * Shows the kit as a table of controls and a collection of plain images. Fill goes through the
 * control styles first and calls Show once per state, which builds a real control and forces the
 * state on it. The remaining names of the kit go to ShowPlain, which scales a bare image to a
 * common size and writes the name near it.
 */
using System.Numerics;
using Orrin.Engine.Windows.Styles;

namespace Orrin.Engine.Windows.Stages;

/// <summary>The styles of the kit, some of them in all states of a control.</summary>
public sealed class KitStage : WindowStage
{
    /// <summary>
    /// A style listed here gets a control of the given type. A new style of the kit that isn't
    /// listed appears among the plain images without any change here.
    /// </summary>
    private static readonly (string Style, Type Control)[] s_controls =
    [
        ("button", typeof(Button)), ("primary", typeof(Button)), ("danger", typeof(Button)), ("close", typeof(Button)),
        ("tab", typeof(Toggle)), ("row", typeof(Toggle)), ("cell", typeof(Toggle)), ("check", typeof(Toggle)), ("switch", typeof(Toggle)),
        ("slider", typeof(Slider)), ("field", typeof(InputField)),
    ];

    private static Vector2 PlainSize => new(92, 44);

    protected override void Fill(Node window)
    {
        var states = window.Find("Frame/States")!;
        foreach (var (style, control) in s_controls)
        {
            Write(states, style);
            foreach (var state in Enum.GetValues<ControlState>())
                Show(states, style, control, state);
            // The last cell keeps the number of cells equal for each style: a toggle is shown once
            // more, switched on, and other controls leave an empty cell.
            if (control == typeof(Toggle))
                ((Toggle)Show(states, style, control, ControlState.Normal)).IsOn = true;
            else
                Add(states, 0, 0);
        }

        var others = window.Find("Frame/Others")!;
        foreach (string style in Kit.Names)
            if (!Array.Exists(s_controls, control => control.Style == style) && style is not ("none" or "shade"))
                ShowPlain(others, style);
    }

    private static Control Show(Node parent, string style, Type type, ControlState state)
    {
        var size = Kit.SizeOf(style);
        // The control sits in an inner node, so that its size is independent of the cell's. A
        // width of 0, as for "row", becomes 110, and the 64 by 64 of "cell" becomes 64 by 44. The
        // height has no fallback, because each listed style defines one.
        var node = Add(Add(parent, 0, 0), size.X > 0 ? Math.Min(110, size.X) : 110, Math.Min(44, size.Y));
        node.AddComponent<Image>().Style = style;
        var control = (Control)node.AddComponent(type);
        control.Usable = state != ControlState.Disabled;
        control.Pointer = state;
        if (control.OrNull() is Slider slider)
            slider.Value = 0.6f;
        return control;
    }

    private static void ShowPlain(Node parent, string style)
    {
        var size = Kit.SizeOf(style);
        size = new(size.X > 0 ? size.X : PlainSize.X, size.Y > 0 ? size.Y : PlainSize.Y);
        // Shrinks in proportion but never enlarges: the joystick's 128 by 128 is multiplied by 44
        // / 128 and becomes 44 by 44. An axis of 0 has to be replaced before this step, since
        // scaling would leave it at 0.
        size *= Math.Min(1, Math.Min(PlainSize.X / size.X, PlainSize.Y / size.Y));
        var cell = Add(parent, 0, 0);
        var label = Add(cell, PlainSize.X, 18);
        label.Area!.AnchoredPosition = new(0, -PlainSize.Y / 2 - 6);
        Write(label, style);
        var image = Add(cell, size.X, size.Y).AddComponent<Image>();
        image.Node.Area!.AnchoredPosition = new(0, 8);
        image.Style = style;
        if (style == "bar")
            image.Node.AddComponent<Slider>().Value = 0.6f;
        if (style == "scrollbar")
            image.Node.AddComponent<Scrollbar>().Size = 0.4f;
    }

    private static void Write(Node parent, string content)
    {
        var text = Add(parent, 0, 0).AddComponent<Text>();
        text.Node.Area!.Stretch();
        (text.Content, text.FontSize, text.Color, text.Align) = (content, 15, Palette.PaperDim, Alignment.Centre);
    }

    private static Node Add(Node parent, float width, float height)
    {
        var node = new Node("node", parent);
        node.AddComponent<Area>().Size = new(width, height);
        return node;
    }
}
