using System.Globalization;

namespace Orrin.Framework.Tools.Formats;

/// <summary>
/// An element: "_name" holds its name, "_text" its text as a <c>StringBuilder</c>, "@x" the attribute x, and a child element's name the
/// <see cref="XMLNodeList"/> of all children of that name. The document itself is a node without a name.
/// </summary>
public class XMLNode : Dictionary<string, object>
{
    /// <summary>
    /// The value at a path of child names and their indexes, such as "Object>0>Protocol>0>@Name"; the empty text when there is none.
    /// </summary>
    public object GetObject(string path)
    {
        XMLNode node = this;
        XMLNodeList? list = null;
        foreach (string step in path.Split('>'))
        {
            if (list != null)
            {
                if (!int.TryParse(step, NumberStyles.None, CultureInfo.InvariantCulture, out int index) || index >= list.Count)
                    return "";
                node = list[index];
                list = null;
            }
            else if (!node.TryGetValue(step, out object? value))
            {
                return "";
            }
            else if (value is XMLNodeList children)
            {
                list = children;
            }
            else
            {
                return value;
            }
        }
        return list ?? (object)node;
    }

    /// <summary>The string at the path: empty when there is nothing, null when something else is there.</summary>
    public string? GetValue(string path) => GetObject(path) as string;

    public XMLNode? GetNode(string path) => GetObject(path) as XMLNode;

    public XMLNodeList? GetNodeList(string path) => GetObject(path) as XMLNodeList;
}

/// <summary>The children of one name, in the order of the document.</summary>
public class XMLNodeList : List<XMLNode>
{
    /// <summary>Appends a node and returns the new count.</summary>
    public int Push(XMLNode item)
    {
        Add(item);
        return Count;
    }

    /// <summary>Removes and returns the last node, or returns null.</summary>
    public XMLNode? Pop()
    {
        if (Count == 0)
            return null;
        XMLNode last = this[^1];
        RemoveAt(Count - 1);
        return last;
    }
}
