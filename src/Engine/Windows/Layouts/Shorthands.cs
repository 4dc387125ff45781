using System.Globalization;
using System.Linq;
using System.Xml.Linq;

namespace Orrin.Engine.Windows.Layouts;

/// <summary>
/// Short forms for elements that are often used together, such as a list and its scroll bar. They are replaced by the full elements while
/// a layout is read. The compiler's check of node names uses this file too, so that it knows the same nodes.
/// </summary>
internal static class Shorthands
{
    private const int BarRoom = 14;

    /// <summary>The attributes of a list that belong to the node with its rows.</summary>
    private static readonly string[] s_ofContent = ["spacing", "padding", "align", "cellSize", "columns"];

    /// <summary>Replaces a short form by its full elements.</summary>
    /// <returns>An error message, or null.</returns>
    public static string? WriteOut(XElement element)
    {
        string? fault = null;
        switch (element.Name.LocalName)
        {
            case "List":
                WriteList(element);
                break;
            case "Scroll":
                WriteScroll(element);
                break;
            case "Table":
                fault = WriteTable(element);
                break;
            case "Button" or "Toggle" or "Image" when element.Attribute("text") != null:
                WriteLabel(element);
                break;
        }

        return fault;
    }

    /// <summary>The label comes first, so that red dots are drawn in front of it.</summary>
    private static void WriteLabel(XElement element)
    {
        var text = element.Attribute("text")!;
        string[] look = (string?)element.Attribute("style") switch
        {
            "primary" => ["style", "dark-label", "at", "fill"],
            "title" => ["style", "title", "at", "fill"],
            "check" => ["at", "fill", "margin", "32 0 0 0", "align", "left"],
            "switch" => ["at", "fill", "margin", "58 0 0 0", "align", "left"],
            // The label is below the round button, and a click on it counts for the button.
            "orb" => ["style", "plate", "at", "bottom", "y", "-18", "touchable", "true"],
            "currency" => ["style", "small", "at", "fill", "align", "centre"],
            _ => ["style", "label", "at", "fill"],
        };
        if (look[1].EndsWith("label", StringComparison.Ordinal) && HeightOf(element) is > 0 and var height and not (>= 38 and < 56))
            look = [.. look, "fontSize", height < 38 ? "15" : "21"];
        element.AddFirst(Make("Text", ["name", "Text", .. look, "content", text.Value]));
        text.Remove();
    }

    /// <summary>The height in the file; 0 if there is none.</summary>
    private static float HeightOf(XElement element)
    {
        string height = (string?)element.Attribute("height") ?? ((string?)element.Attribute("size"))?.Split(' ').Last() ?? "";
        return float.TryParse(height, NumberStyles.Float, CultureInfo.InvariantCulture, out float units) ? units : 0;
    }

    /// <summary>The children of a list are templates for its rows, so they are hidden.</summary>
    private static void WriteList(XElement list)
    {
        foreach (var row in list.Elements().Where(row => row.Name != "With"))
            Default(row, "active", "false");
        Rename(list, "RecyclingList");
        AddContent(list);
    }

    private static void WriteScroll(XElement scroll)
    {
        var children = scroll.Elements().Where(child => child.Name != "With").ToArray();
        foreach (var child in children)
            child.Remove();
        Rename(scroll, "ScrollView");
        AddContent(scroll).Add(children);
    }

    private static XElement AddContent(XElement list)
    {
        var content = list.Attribute("cellSize") == null
            ? Make("Column", "name", "Content", "at", "fill-top", "pivot", "0.5 1", "spacing", "6", "stretches", "true")
            : Make("Grid", "name", "Content", "at", "fill-top", "pivot", "0.5 1", "spacing", "6");
        foreach (var attribute in list.Attributes().Where(attribute => s_ofContent.Contains(attribute.Name.LocalName)).ToArray())
        {
            content.SetAttributeValue(attribute.Name, attribute.Value);
            attribute.Remove();
        }

        list.Add(
            new XElement("Node", new XAttribute("name", "Viewport"), new XAttribute("margin", $"0 0 {BarRoom} 0"), content),
            Make("Scrollbar", "name", "Bar", "style", "scrollbar", "at", "fill-right", "width", "6"));
        Default(list, "verticalBar", "Bar");
        return content;
    }

    /// <summary>
    /// Replaces a table by titles and rows whose cells are aligned in columns. The rows are in the table itself or in its list.
    /// </summary>
    private static string? WriteTable(XElement table)
    {
        string? fault = null;
        var columns = TableColumns.Read((string?)table.Attribute("columns") ?? "", ref fault);
        table.Attribute("columns")?.Remove();
        Rename(table, "Column");
        Default(table, "spacing", "4");
        Default(table, "stretches", "true");

        bool hasBar = false;
        foreach (var child in table.Elements().ToArray())
        {
            bool isList = child.Name == "List" || child.Name == "Scroll";
            hasBar |= isList;
            if (isList)
                Default(child, "share", "1");
            foreach (var row in isList ? child.Elements() : [child])
                columns.Place(row, 0, ref fault);
        }

        var titles = Make("Node", "name", "Titles", "height", "24");
        titles.Add(columns.MakeTitles());
        columns.Place(titles, hasBar ? BarRoom : 0, ref fault);
        table.AddFirst(titles);
        return fault;
    }

    private static XElement Make(string element, params string[] attributes) =>
        new(element, Enumerable.Range(0, attributes.Length / 2).Select(i => new XAttribute(attributes[2 * i], attributes[2 * i + 1])));

    /// <summary>
    /// Changes the kind of an element. Without a name, its node is named after the old kind; a root is named after its file.
    /// </summary>
    private static void Rename(XElement element, string name)
    {
        if (element.Parent != null)
            Default(element, "name", element.Name.LocalName);
        element.Name = name;
    }

    private static void Default(XElement element, string attribute, string value)
    {
        if (element.Attribute(attribute) == null)
            element.SetAttributeValue(attribute, value);
    }

    /// <summary>
    /// The columns of a table, such as "Place 60, Name *, Guild 160, Power 90 right". Each has a title and a width, and the cells are
    /// left-aligned by default. The column with * gets the remaining width.
    /// </summary>
    private sealed class TableColumns(List<(string Title, float Width, string Align)> columns)
    {
        private const float Inset = 12;
        private const float Gap = 12;
        private const float RemainingWidth = -1;

        public static TableColumns Read(string text, ref string? fault)
        {
            var columns = new List<(string, float, string)>();
            foreach (string column in text.Split([','], StringSplitOptions.RemoveEmptyEntries))
            {
                var words = column.Trim().Split(' ').ToList();
                string align = "left";
                if (words[words.Count - 1] is "left" or "centre" or "right")
                {
                    align = words[words.Count - 1];
                    words.RemoveAt(words.Count - 1);
                }

                string size = words.LastOrDefault() ?? "";
                float width = RemainingWidth;
                if (size != "*" && !float.TryParse(size, NumberStyles.Float, CultureInfo.InvariantCulture, out width))
                    fault = $"\"{column.Trim()}\" must be a title and a width, such as \"Guild 160\" or \"Name *\"";
                columns.Add((string.Join(" ", words.Take(words.Count - 1)), width, align));
            }

            if (columns.Count(column => column.Item2 == RemainingWidth) > 1)
                fault = "only one column can take what is left (*)";
            else if (columns.Count == 0)
                fault = "<Table> needs columns, such as columns=\"Name *, Guild 160\"";
            return new(columns);
        }

        public IEnumerable<XElement> MakeTitles() =>
            columns
                .Select((column, i) => Make("Text", "name", $"Title{i + 1}", "style", "small", "color", "gold", "content", column.Title));

        /// <summary>Puts the cells of a row into their columns, except those with an "at" of their own.</summary>
        public void Place(XElement row, float rightMargin, ref string? fault)
        {
            int column = 0;
            foreach (var cell in row.Elements().Where(cell => cell.Name != "With" && cell.Attribute("at") == null))
            {
                if (column < columns.Count)
                    Place(cell, column++, rightMargin);
                else if (columns.Count > 0)
                    fault = $"\"{(string?)row.Attribute("name") ?? row.Name.LocalName}\" has more cells than the table has columns";
            }
        }

        private void Place(XElement cell, int number, float rightMargin)
        {
            int rest = columns.FindIndex(column => column.Width == RemainingWidth);
            bool isRight = rest >= 0 && number > rest;
            float left = Inset + columns.Take(number).Sum(column => column.Width + Gap);
            float right = rightMargin + Inset + columns.Skip(number + 1).Sum(column => column.Width + Gap);
            var (_, width, align) = columns[number];
            if (cell.Name.LocalName.StartsWith("Text", StringComparison.Ordinal))
            {
                Default(cell, "align", align);
                Default(cell, "wraps", "false");
            }

            if (width == RemainingWidth)
                Set(cell, "fill", Write(left, 0, right, 0));
            else if (cell.Attribute("width") == null && cell.Attribute("size") == null)
            {
                Set(cell, isRight ? "fill-right" : "fill-left", isRight ? Write(0, 0, right, 0) : Write(left, 0, 0, 0));
                cell.SetAttributeValue("width", Write(width));
            }
            else
            {
                float part = align == "left" ? 0 : align == "right" ? 1 : 0.5f;
                Set(cell, isRight ? "right" : "left", "0");
                cell.SetAttributeValue("pivot", Write(part, 0.5f));
                cell.SetAttributeValue("x", Write(isRight ? -right - width * (1 - part) : left + width * part));
            }
        }

        private static void Set(XElement cell, string at, string margin)
        {
            cell.SetAttributeValue("at", at);
            cell.SetAttributeValue("margin", margin);
        }

        private static string Write(params float[] numbers) =>
            string.Join(" ", numbers.Select(number => number.ToString(CultureInfo.InvariantCulture)));
    }
}
