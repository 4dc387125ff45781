namespace Orrin.Client.Ui;

/// <summary>The sprites that are always at hand: the icons of the windows and the faces of the chat.</summary>
public static class IconAtlases
{
    private static Atlas? s_icons;
    private static Atlas? s_faces;

    [LiveResult]
    public static Atlas? Icons => Take(ref s_icons, "Local/Icons");

    [LiveResult]
    public static Atlas? Faces => Take(ref s_faces, "Local/ChatExpression");

    /// <summary>The picture that a text names.</summary>
    [LiveResult]
    public static Sprite? FindPicture(string name) => Faces?.Find(name).OrNull() ?? Icons?.Find(name).OrNull();

    [LiveResult]
    private static Atlas? Take(ref Atlas? known, string name) => known.OrNull() ?? (known = World.Current.Bundles.TakeBuiltIn(name) as Atlas);
}
