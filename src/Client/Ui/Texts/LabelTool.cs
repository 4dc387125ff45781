namespace Orrin.Client.Ui;

/// <summary>Wraps texts in the game's colours.</summary>
public static class LabelTool
{
    public const string green = "<color=#258838>";
    public const string red = "<color=#ff0000>";
    public const string whiteGrey = "<color=#3F4747>";

    private const string End = "</color>";

    public static string GreenString(string? str) => green + str + End;

    public static string RedString(string? str) => red + str + End;

    public static string WhiteGrey(string? str) => whiteGrey + str + End;
}
