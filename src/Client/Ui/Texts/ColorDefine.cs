/*
 * Holds shared colours for code that needs a Color value instead of a text tag. The constructor
 * takes red, green and blue as fractions from 0 to 1, while FromBytes takes them from 0 to 255.
 */
namespace Orrin.Client.Ui;

public static class ColorDefine
{
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Blue = new(0, 0, 1);
    public static readonly Color Red = new(1, 0, 0);
    public static readonly Color Cyan = new(0, 1, 1);
    public static readonly Color Grey = new(0.5f, 0.5f, 0.5f);
    public static readonly Color Green = new(0, 1, 0);
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Yellow = Color.FromBytes(255, 235, 4);
    /// <summary>
    /// Equals F9EE8E, the colour in LabelTool.HeadPickCopper, so change both together.
    /// </summary>
    public static readonly Color CopperTop = Color.FromBytes(249, 238, 142);
    public static readonly Color CopperBottom = Color.FromBytes(196, 154, 54);
    /// <summary>
    /// Equals FFFBDC in LabelTool.HeadPickGold; despite the name, silverBottom is a golden yellow.
    /// </summary>
    public static readonly Color silverTop = Color.FromBytes(255, 251, 220);
    public static readonly Color silverBottom = Color.FromBytes(255, 218, 72);
    public static readonly Color ExpTop = Color.FromBytes(149, 249, 142);
    public static readonly Color ExpBottom = Color.FromBytes(64, 196, 54);
    public static readonly Color Orange = Color.FromBytes(231, 174, 6);
    public static readonly Color Orange3 = Color.FromBytes(226, 166, 63);
    public static readonly Color Green1 = Color.FromBytes(111, 211, 77);
}
