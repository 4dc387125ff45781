using System.Globalization;

namespace Orrin.Client.Ui;

/// <summary>
/// Puts a page into a window, or into another page. Nothing else lists it. Its nodes are in the file of content/Windows that has its name.
/// A class may stand behind several tabs.
/// </summary>
/// <param name="frame">Where it stands.</param>
/// <param name="number">By which callers, tables and links know it: a number, or a member of an enumeration.</param>
/// <param name="title">The key of the words on its tab. A page without any has no tab: others open it.</param>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class PageAttribute(Type frame, object number, string title = "") : Attribute
{
    private static readonly ILookup<Type, (PageAttribute About, Type Page)> s_all =
        (from page in typeof(PageAttribute).Assembly.GetTypes()
         where page.IsSubclassOf(typeof(Page))
         from one in GetCustomAttributes(page, typeof(PageAttribute), false).Cast<PageAttribute>()
         from about in one.Each()
         orderby about.Order, about.Number
         select (about, page)).ToLookup(static one => one.about.Frame, static one => one);

    public Type Frame => frame;

    public int Number { get; } = Convert.ToInt32(number, CultureInfo.InvariantCulture);

    public string Title => title;

    /// <summary>Tabs stand in this order, and then by their numbers.</summary>
    public int Order { get; set; }

    /// <summary>For a page of many numbers, each with a tab of its own: the last of them.</summary>
    public int Last { get; set; }

    /// <summary>The red dot that shines on its tab.</summary>
    public Reddot.RedPointTiperManager.RedPointTippperKind RedDot { get; set; }

    /// <summary>What the tab's node is called, where others know it by a name.</summary>
    public string Tab { get; set; } = "";

    /// <summary>
    /// The path of the page's own node in the frame, where others know it by one. By default it has its class's name and
    /// stands with the other pages.
    /// </summary>
    public string At { get; set; } = "";

    /// <summary>Lies over the page that shows, until it hides itself.</summary>
    public bool IsOver { get; set; }

    /// <summary>The pages in a window or page, in the order of their tabs.</summary>
    internal static IEnumerable<(PageAttribute About, Type Page)> In(Type frame) => s_all[frame];

    private IEnumerable<PageAttribute> Each() => Last == 0 ? [this] :
        Enumerable.Range(Number, Last - Number + 1)
            .Select(each => new PageAttribute(Frame, each, Title) { Order = Order, At = At, IsOver = IsOver });
}
