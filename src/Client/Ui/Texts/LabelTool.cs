/*
 * Wraps strings in markup and returns the result, without keeping any state. Two notations are in
 * use: the named colours are angle-bracket tags closed by End, while the styles and CustomString
 * write square brackets. Quality and GetStringColorByType only choose among the named helpers, so
 * a changed constant also changes the qualities or types that use it. A null string counts as
 * empty, which leaves an opening and a closing tag with nothing between them.
 */
namespace Orrin.Client.Ui;

/// <summary>
/// Adds colours and other formatting to texts. The public constants are opening tags. Despite their names, whiteGrey and
/// equipWhite are dark.
/// </summary>
public static class LabelTool
{
    public const string black = "<color=#000000>";
    /// <summary>
    /// Also the fallback of Quality for values outside 1 to 5.
    /// </summary>
    public const string white = "<color=#FFFFFF>";
    /// <summary>
    /// Quality 1 uses this through GreenString.
    /// </summary>
    public const string green = "<color=#258838>";
    public const string blue = "<color=#0871FE>";
    public const string purple = "<color=#9B20D0>";
    public const string orange = "<color=#AD6E1D>";
    /// <summary>
    /// Shared by quality 5 and by type 3 of GetStringColorByType, so both change with it.
    /// </summary>
    public const string red = "<color=#ff0000>";
    public const string yellow = "<color=#ffd400>";
    public const string grey = "<color=#777777>";
    /// <summary>
    /// Differs from the method WhiteGrey only in the case of its first letter, as the battle
    /// colours and teamMemberName do from theirs. The constant is just the opening tag; the method
    /// also closes it.
    /// </summary>
    public const string whiteGrey = "<color=#3F4747>";
    /// <summary>
    /// Has eight digits instead of six; the last two, FF, are the alpha value and mean opaque.
    /// </summary>
    public const string teamMemberName = "<color=#DADBDBFF>";
    public const string battleBlue = "<color=#44B1ED>";
    public const string battleGreen = "<color=#6FD34D>";
    public const string battleRed = "<color=#DC2C10>";
    public const string battleYellow = "<color=#FEDF9E>";
    public const string equipWhite = "<color=#3f3747>";
    public const string equipWhiteGrey = "<color=#878888>";

    /// <summary>
    /// Closes the angle-bracket colours only. CustomString ends with its own square-bracket mark,
    /// so the two endings can't be exchanged.
    /// </summary>
    private const string End = "</color>";

    public static string BlackString(string? str) => black + str + End;

    public static string WhiteString(string? str) => white + str + End;

    public static string GreenString(string? str) => green + str + End;

    public static string BlueString(string? str) => blue + str + End;

    public static string PurpleString(string? str) => purple + str + End;

    public static string OrangeString(string? str) => orange + str + End;

    public static string RedString(string? str) => red + str + End;

    public static string YellowString(string? str) => yellow + str + End;

    public static string GreyString(string? str) => grey + str + End;

    public static string WhiteGrey(string? str) => whiteGrey + str + End;

    public static string TeamMemberName(string? str) => teamMemberName + str + End;

    public static string BattleBlue(string? str) => battleBlue + str + End;

    public static string BattleGreen(string? str) => battleGreen + str + End;

    public static string BattleRed(string? str) => battleRed + str + End;

    public static string BattleYellow(string? str) => battleYellow + str + End;

    public static string EquipWhiteString(string? str) => equipWhite + str + End;

    public static string EquipWhiteGreyString(string? str) => equipWhiteGrey + str + End;

    /// <summary>
    /// This colour and the next two are written inline, without a public constant. They repeat the
    /// Top colours of ColorDefine: F9EE8E is 249, 238, 142, as in CopperTop.
    /// </summary>
    public static string HeadPickCopper(string? str) => "<color=#F9EE8E>" + str + End;

    public static string HeadPickGold(string? str) => "<color=#FFFBDC>" + str + End;

    public static string HeadPickExp(string? str) => "<color=#95F98E>" + str + End;

    /// <summary>A red for important parts in the description of a skill. Only the gallery uses it.</summary>
    public static string SkillDesString(string? str) => CustomString(str, 0xCA, 0x27, 0x00);

    public static string Bold(string? str) => $"[b]{str}[/b]";

    public static string Italic(string? str) => $"[i]{str}[/i]";

    public static string Underline(string? str) => $"[u]{str}[/u]";

    public static string Strikethrough(string? str) => $"[s]{str}[/s]";

    /// <summary>
    /// Nests complete pairs: Bold runs first, so the bold tags lie inside the italic ones and close
    /// before them.
    /// </summary>
    public static string BoldItalic(string? str) => Italic(Bold(str));

    public static string BoldUnderline(string? str) => Underline(Bold(str));

    public static string BoldStrikethrough(string? str) => Strikethrough(Bold(str));

    /// <summary>
    /// Here italic is the outer pair, whereas in the combinations with bold the bold pair is the
    /// inner one.
    /// </summary>
    public static string ItalicUnderline(string? str) => Italic(Underline(str));

    public static string ItalicStrikethrough(string? str) => Italic(Strikethrough(str));

    /// <summary>A colour given in bytes.</summary>
    public static string CustomString(string? str, int r, int g, int b) =>
        $"[{Decimal2Hexadecimal(r)}{Decimal2Hexadecimal(g)}{Decimal2Hexadecimal(b)}]{str}[-]";

    /// <summary>The colour of a quality from 1 to 5. Others are white.</summary>
    public static string Quality(string? str, int quality) => quality switch
    {
        1 => GreenString(str),
        2 => BlueString(str),
        3 => PurpleString(str),
        4 => OrangeString(str),
        5 => RedString(str),
        _ => WhiteString(str),
    };

    /// <summary>1 is blue, 2 yellow, 3 red; null for other types.</summary>
    public static string? GetStringColorByType(string? str, int type) => type switch
    {
        1 => BlueString(str),
        2 => YellowString(str),
        3 => RedString(str),
        _ => null,
    };

    /// <summary>Writes a byte of a colour with two digits, such as "0A".</summary>
    public static string Decimal2Hexadecimal(int count) => count.ToString("X2");
}
