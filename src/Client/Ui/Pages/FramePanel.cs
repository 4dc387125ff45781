namespace Orrin.Client.Ui;

/// <summary>
/// A window of pages, which other features add with <see cref="PageAttribute"/>. Its layout has a close button, a hidden "Tab", and
/// "Pages", the place where they stand. Callers get a typed opening of the window's own, which ends in <see cref="Open{TFrame}"/>; links
/// such as "0:102" lead there by themselves.
/// </summary>
public abstract class FramePanel : PanelLogic
{
    internal static bool Is(string window) => ComponentTypes.Find(window)?.IsSubclassOf(typeof(FramePanel)) == true;

    /// <param name="path">The number of a page, then that of the page in it. What the player hasn't got is passed over.</param>
    internal static void Open(string frame, params int[] path) => UIManager.CreatePanel(frame, true, To(path));

    /// <inheritdoc cref="Open(string, int[])"/>
    protected static void Open<TFrame>(params int[] path) where TFrame : FramePanel => Open(typeof(TFrame).Name, path);

    /// <summary>Leads a window of pages to one of them, and to what lies over it.</summary>
    internal static UIManager.PanelCall To(params int[][] ways) => window =>
    {
        foreach (int[] way in ways)
            if (way is [var page, .. var inner])
                window.Pages!.Open(page, inner);
    };

    protected override void OnInit()
    {
        BindButton(FindEscapeButton(), HideSelf);
        Pages = new(this, Need("Pages"), Need("Tab"));
    }
}
