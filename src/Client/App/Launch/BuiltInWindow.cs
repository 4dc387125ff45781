namespace Orrin.Client.App;

/// <summary>The few windows that are there before the asset store, out of content/Windows/Local.</summary>
internal static class BuiltInWindow
{
    public const string Folder = "Local/Prefabs/UI/";

    /// <summary>Shows a layout in front of the camera for windows. Searches by name find the newest first.</summary>
    /// <param name="order">Its place in the sequence of drawing.</param>
    public static Node Open(string name, int order)
    {
        if (World.Current.FindByTag("UICamera") is not { } eye || World.Current.Bundles.TakeBuiltIn(Folder + name) is not Node template)
            throw new InvalidOperationException($"the built-in window {name} is missing");
        Node window = template.Copy();
        window.Active = true;
        window.AttachTo(eye);
        window.SiblingIndex = 0;
        window.GetComponent<Canvas>()!.Order = order;
        return window;
    }

    /// <summary>A node of such a window. They come with the program, so none may be missing.</summary>
    public static Node Need(this Node window, string path) =>
        window.FindChild(path) ?? throw new InvalidOperationException($"{window.Name} lacks {path}");

    /// <inheritdoc cref="Need"/>
    public static T Need<T>(this Node window, string path) where T : Component =>
        window.Need(path).GetComponent<T>() ?? throw new InvalidOperationException($"{path} of {window.Name} has no {typeof(T).Name}");
}
