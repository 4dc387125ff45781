namespace Orrin.Client.Ui;

/// <summary>
/// A window that finds its pages by <see cref="PageAttribute"/>. Its layout must have a close button, a hidden "Tab" to copy, and "Pages",
/// the usual parent of the pages. To open a certain page, derived windows have methods of their own that call <see cref="Open{TFrame}"/>.
/// Links such as "0:102" work without them.
/// </summary>
public abstract class FramePanel : PanelLogic
{
    internal static bool Is(string window) => ComponentTypes.Find(window)?.IsSubclassOf(typeof(FramePanel)) == true;

    /// <param name="path">The number of a page, then that of a page inside it, and so on. Pages that the player hasn't unlocked stay
    /// closed.</param>
    internal static void Open(string frame, params int[] path) => UIManager.CreatePanel(frame, true, OpenPages(path));

    /// <inheritdoc cref="Open(string, int[])"/>
    protected static void Open<TFrame>(params int[] path) where TFrame : FramePanel => Open(typeof(TFrame).Name, path);

    /// <summary>A call that opens a page, and then the boxes above it.</summary>
    internal static UIManager.PanelCall OpenPages(params int[][] paths) => window =>
    {
        foreach (int[] path in paths)
            if (path is [var page, .. var innerPath])
                window.Pages!.Open(page, innerPath);
    };

    protected override void OnInit()
    {
        BindButton(FindEscapeButton(), HideSelf);
        Pages = new(this, Need("Pages"), Need("Tab"));
    }
}
