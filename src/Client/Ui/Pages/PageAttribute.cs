using System.Globalization;

namespace Orrin.Client.Ui;

/// <summary>
/// Adds a page to a window or to another page. No list has to be changed for it. The layout has the name of the class. A class can be used
/// for several pages.
/// </summary>
/// <param name="frame">The class of the window or page that gets this page.</param>
/// <param name="number">The number by which code, tables and links open the page. It may be a member of an enumeration.</param>
/// <param name="title">The key of the text on the tab. Without it the page has no tab.</param>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class PageAttribute(Type frame, object number, string title = "") : Attribute
{
    private static readonly ILookup<Type, (PageAttribute Attribute, Type Page)> s_all =
        (from page in typeof(PageAttribute).Assembly.GetTypes()
         where page.IsSubclassOf(typeof(Page))
         from declared in GetCustomAttributes(page, typeof(PageAttribute), false).Cast<PageAttribute>()
         from attribute in declared.Each()
         orderby attribute.Order, attribute.Number
         select (attribute, page)).ToLookup(static entry => entry.attribute.Frame, static entry => entry);

    public Type Frame => frame;

    public int Number { get; } = Convert.ToInt32(number, CultureInfo.InvariantCulture);

    public string Title => title;

    /// <summary>Tabs are sorted by this value first, and then by their numbers.</summary>
    public int Order { get; set; }

    /// <summary>The last number, if the class has a page for each number from <see cref="Number"/> on.</summary>
    public int LastNumber { get; set; }

    /// <summary>The red dot on the tab.</summary>
    public Reddot.RedPointTiperManager.RedPointTippperKind RedDot { get; set; }

    /// <summary>The name of the tab's node, if the guide or others refer to it.</summary>
    public string TabName { get; set; } = "";

    /// <summary>
    /// The name of the page's node, if it isn't that of the class. "Over/Gift" also puts the node "Gift" below the frame's node "Over".
    /// </summary>
    public string NodePath { get; set; } = "";

    /// <summary>Whether the page shows above the current one, like a box, and doesn't replace it.</summary>
    public bool IsBox { get; set; }

    /// <summary>The pages of a window or page, in the order of their tabs.</summary>
    internal static IEnumerable<(PageAttribute Attribute, Type Page)> PagesOf(Type frame) => s_all[frame];

    private IEnumerable<PageAttribute> Each() => LastNumber == 0 ? [this] :
        Enumerable.Range(Number, LastNumber - Number + 1)
            .Select(each => new PageAttribute(Frame, each, Title) { Order = Order, NodePath = NodePath, IsBox = IsBox });
}
