using Orrin.Engine.Windows.Styles;

namespace Orrin.Engine.Windows.Stages;

/// <summary>Every style of the kit, those of controls in all their states.</summary>
public sealed class KitStage : WindowStage
{
    private static readonly (string Style, Type Control)[] s_controls =
    [
        ("button", typeof(Button)), ("primary", typeof(Button)), ("danger", typeof(Button)), ("close", typeof(Button)), ("tab", typeof(Toggle)),
        ("row", typeof(Toggle)), ("cell", typeof(Toggle)), ("check", typeof(Toggle)), ("switch", typeof(Toggle)), ("slider", typeof(Slider)),
        ("field", typeof(InputField)),
    ];

    protected override void Fill(Node window)
    {
        var states = window.Find("Frame/States")!;
        foreach (var (style, control) in s_controls)
        {
            Write(states, style);
            foreach (var state in Enum.GetValues<ControlState>())
                Show(states, style, control, state);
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
        var row = Add(parent, 0, size.Y > 0 ? size.Y : 40).AddComponent<Row>();
        (row.Spacing, row.Align) = (16, Alignment.Left);
        Write(Add(row.Node, 80, 20), style);
        var image = Add(row.Node, size.X > 0 ? size.X : 200, row.Node.Area!.Height).AddComponent<Image>();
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
