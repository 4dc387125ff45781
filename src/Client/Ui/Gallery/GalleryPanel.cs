/*
 * Builds a window of sample widgets, many of which report what happened by writing to the label
 * Said through Say. OnInit finds the widgets by name, binds their handlers and creates the cells
 * and the row pool. OnOpen then sets what starts afresh with each opening: the timer, the foil,
 * the puzzle, the pictures and the long list. It uses _list, _pictures and the pool, so OnInit has
 * to come first.
 */
using System.Numerics;
using Orrin.Client.Resources;

namespace Orrin.Client.Ui.Gallery;

/// <summary>Shows the game's widgets, to try them and to copy from.</summary>
public sealed class GalleryPanel : PanelLogic
{
    private static readonly string[] s_chatLines =
    [
        $"{LabelTool.Quality("Lin Wan", 4)}: who comes to the river? {Face("E05")}",
        $"{LabelTool.BlueString("Old Qiu")}: I sell <url=sabre_1>[Willow Sabre]</url> and <url=umbrella>[Oil-paper Umbrella]</url>, half price {Face("E07")}",
        $"{LabelTool.WhiteGrey("System")}: {LabelTool.RedString("Bandits")} near the <url=12,40>stone bridge</url>! {Face("E13")}{Face("E12")}",
    ];

    private static readonly string[] s_styledTexts =
    [
        LabelTool.Bold("bold"), LabelTool.BoldItalic("and italic"), LabelTool.BoldUnderline("and underlined"),
        LabelTool.BoldStrikethrough("and out"), LabelTool.ItalicUnderline("read this"), LabelTool.ItalicStrikethrough("not this"),
        LabelTool.SkillDesString("+12%"), LabelTool.CustomString("any colour", 95, 168, 138),
    ];

    private static readonly string[] s_sprites = ["sword", "lantern", "E01", "gem", "gift"];
    private static readonly string[] s_pictures = ["umbrella", "tea", "sabre_1"];

    private readonly List<Image> _pictures = [];
    private RecyclingList _list = null!;

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        InitChat();
        InitTabs();
        InitPages();
        InitWheel();
        BindButton(Need<Button>("Star"), () => Say("Right in the star."));
        Need<Text>("Styles").Content = string.Join(' ', s_styledTexts);
        BindButton(Need<Button>("Cool"), () => Say("Pressed once."), coolTime: 2);
        BindButton(Need<Button>("LevelUp"), () => BindSliderAni(Need<Slider>("Level"), 0.6f, 1, 2));
        _list = Need<RecyclingList>("List");
        CreateRowPool<GalleryRow>(Need("RowTemplate"));
        BindButton(Need<Button>("Jump"), () => _list.JumpTo(499));
    }

    protected override void OnOpen(params object?[] showParams)
    {
        Need<UITextSurplusTimerCompontent>("Down").ResetValue(60);
        Need<UIEraserTexture>("Foil").Init();
        InitPuzzle();
        for (int i = 0; i < _pictures.Count; i++)
            BindImage(_pictures[i], ResourceDefine.IconItemPath + s_pictures[i % s_pictures.Length]);
        ShowRowsFromStart<GalleryRow>(_list, 1000, static (row, index) => row.Open(index));
    }

    private static string Face(string name) => $"<quad name={name} sizex=22 sizey=22 width=1 />";

    private void Say(string text) => BindText("Said", text);

    /// <summary>
    /// Labels are numbered from 1 and texts from 0, so the first text goes into Line1. The layout
    /// needs a label for each text; a fourth text would need a Line4.
    /// </summary>
    private void InitChat()
    {
        for (int i = 0; i < s_chatLines.Length; i++)
        {
            var line = Need<TextPic>($"Line{i + 1}");
            line.Content = s_chatLines[i];
            line.onHrefClick.Add(Say);
        }
    }

    private void InitTabs()
    {
        var choices = BindTab(
        [
            new() { m_TabBtn = Need<Button>("Sprites"), m_TabPanel = Need("SpritePage") },
            new() { m_TabBtn = Need<Button>("Pictures"), m_TabPanel = Need("PicturePage") },
            new() { m_TabBtn = Need<Button>("Wheel"), m_TabPanel = Need("WheelPage") },
        ]);
        // The number picks from the list above, so the order there matters: 0 is the sprites, 1
        // the pictures, 2 the wheel.
        choices[UIManager.GetTabSelect(Node.Name)]();
    }

    /// <summary>Shows each sprite in colour and in grey. The cells of the pictures stay empty until the window opens.</summary>
    private void InitPages()
    {
        // With five sprites, i runs from 0 to 9: 0 to 4 are in colour, 5 to 9 repeat the names in
        // grey, so 7 is a grey E01.
        for (int i = 0; i < s_sprites.Length * 2; i++)
        {
            var sprite = AddCell("SpritePage");
            sprite.spriteName = s_sprites[i % s_sprites.Length];
            sprite.setSpriteGrey(i >= s_sprites.Length);
        }

        for (int i = 0; i < s_pictures.Length; i++)
            _pictures.Add(AddCell("PicturePage"));
    }

    /// <summary>
    /// Nests an icon in a framed cell, 8 in from each side, and returns the icon, so that callers
    /// change the picture and not the frame.
    /// </summary>
    private UISprite AddCell(string page)
    {
        var cell = new Node("cell", Need(page));
        cell.AddComponent<Area>();
        cell.AddComponent<Image>().Style = "cell";
        var icon = new Node("icon", cell);
        icon.AddComponent<Area>().Stretch(8, 8, 8, 8);
        return icon.AddComponent<UISprite>();
    }

    private void InitWheel()
    {
        var content = Need("Numbers").FindChild("Content")!;
        for (int i = 1; i <= 30; i++)
        {
            // The onCenter handler below reads the level from the node's name, so the name has to
            // be the bare number.
            var number = new Node(i.ToString(), content).AddComponent<Text>();
            (number.Content, number.Align) = ($"Level {i}", Alignment.Centre);
            number.Node.GetOrAddComponent<Area>().Height = 40;
        }

        var wheel = Need<CenterOnChild>("Numbers");
        wheel.onCenter += child => Say($"Chosen: level {child.Name}");
        // Counts from 0, so 4 is Level 5 if Content was empty before. The cells must exist by now,
        // since SetPos ignores an index beyond them. It doesn't raise onCenter, so nothing is
        // said.
        wheel.SetPos(4);
    }

    /// <summary>
    /// Runs at each opening, so the action is assigned and not added; added handlers, like those of
    /// the wheel and the chat, would pile up here.
    /// </summary>
    private void InitPuzzle()
    {
        var piece = Need<DragUIObj>("Piece");
        piece.target = new Vector3(Need("Place").Area!.AnchoredPosition, 0);
        piece.reachTargetAction = () => Say("The gourd is in its place.");
    }
}
