using Orrin.Engine.Assets;

namespace Orrin.Client.Ui;

/// <summary>The sprites that come with the program: the icons of windows and the faces of the chat.</summary>
public static class IconAtlases
{
    private const string IconsName = "Local/Icons";
    private const string FacesName = "Local/ChatExpression";

    private static Atlas? s_icons;
    private static Atlas? s_faces;

    [LiveResult]
    public static Atlas? Icons => GetOrLoad(ref s_icons, IconsName);

    [LiveResult]
    public static Atlas? Faces => GetOrLoad(ref s_faces, FacesName);

    /// <summary>Starts to load them in the background before the first window needs them.</summary>
    public static void Prepare(Bundles bundles) => bundles.PrepareBuiltIn(IconsName, FacesName);

    [LiveResult]
    public static Sprite? FindPicture(string name) => Faces?.Find(name).OrNull() ?? Icons?.Find(name).OrNull();

    [LiveResult]
    private static Atlas? GetOrLoad(ref Atlas? atlas, string name) =>
        atlas.OrNull() ?? (atlas = World.Current.Bundles.LoadBuiltIn(name) as Atlas);
}
