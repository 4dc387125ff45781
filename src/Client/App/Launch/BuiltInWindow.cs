namespace Orrin.Client.App;

/// <summary>The few windows that come with the program and don't need the asset store, from content/Windows/Local.</summary>
internal static class BuiltInWindow
{
    public const string Folder = "Local/Prefabs/UI/";

    /// <summary>Opens a layout in front of the UI camera. Searches by name find the newest one first.</summary>
    /// <param name="order">The drawing order of its canvas.</param>
    public static Node Open(string name, int order)
    {
        if (World.Current.FindByTag("UICamera") is not { } camera || World.Current.Bundles.LoadBuiltIn(Folder + name) is not Node template)
            throw new InvalidOperationException($"the built-in window {name} is missing");
        Node window = template.Copy();
        window.Active = true;
        window.AttachTo(camera);
        window.SiblingIndex = 0;
        window.GetComponent<Canvas>()!.Order = order;
        return window;
    }

    /// <summary>A node of such a window. A missing one is an error, since these windows come with the program.</summary>
    public static Node Need(this Node window, string path) =>
        window.FindChild(path) ?? throw new InvalidOperationException($"{window.Name} lacks {path}");

    /// <inheritdoc cref="Need"/>
    public static T Need<T>(this Node window, string path) where T : Component =>
        window.Need(path).GetComponent<T>() ?? throw new InvalidOperationException($"{path} of {window.Name} has no {typeof(T).Name}");
}
