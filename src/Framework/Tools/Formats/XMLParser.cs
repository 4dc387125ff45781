/*
 * Turns a string into a tree of XMLNode objects in a single pass. Parse calls ReadNext until the
 * position reaches the end, and each call consumes one piece of markup or one run of text. The top
 * of _openNodes is the innermost open element, which receives text and children; the document's
 * node stays at the bottom. Position and stack are fields, so an instance can do only one parse at
 * a time.
 */
using System.Net;
using System.Text;

namespace Orrin.Framework.Tools.Formats;

/// <summary>
/// A lenient XML parser, which reads what it can from an invalid document. Use the platform's parser if an invalid document must be
/// rejected.
/// </summary>
public class XMLParser
{
    private readonly Stack<XMLNode> _openNodes = new();
    private string _xml = "";
    private int _position;

    /// <summary>The document's node, which has the top elements as children.</summary>
    public XMLNode Parse(string content)
    {
        (_xml, _position) = (content, 0);
        // An earlier document may have left elements open.
        _openNodes.Clear();
        XMLNode document = NewNode();
        _openNodes.Push(document);

        while (_position < _xml.Length)
            ReadNext();
        return document;
    }

    private void ReadNext()
    {
        // The longer marks are tried first, because "<!" also begins "<!--" and "<![CDATA[". Every
        // branch must move the position on, or the loop in Parse wouldn't end.
        if (TryConsume("<!--"))
            ReadTo("-->");
        else if (TryConsume("<![CDATA["))
            AddText(ReadTo("]]>"));
        else if (TryConsume("<?"))
            ReadTo("?>");
        else if (TryConsume("<!"))
            SkipDocumentType();
        else if (TryConsume("</"))
            Close(ReadTo(">").Trim());
        else if (_xml[_position] == '<' && _position + 1 < _xml.Length && IsNameCharacter(_xml[_position + 1]))
            ReadElement();
        else
            ReadText();
    }

    private void ReadText()
    {
        // Searching one character further on lets a "<" that opens no markup pass as text: "a < b"
        // is read as "a " and then "< b".
        int end = _xml.IndexOf('<', _position + 1);
        end = end < 0 ? _xml.Length : end;
        AddText(WebUtility.HtmlDecode(_xml[_position..end]));
        _position = end;
    }

    private void ReadElement()
    {
        _position++;
        XMLNode node = NewNode();
        string name = ReadName();
        node["_name"] = name;

        XMLNode parent = _openNodes.Peek();
        if (parent.GetValueOrDefault(name) is not XMLNodeList siblings)
            parent[name] = siblings = [];
        siblings.Push(node);
        _openNodes.Push(node);

        // After ">" the node stays on the stack to collect its content until Close pops it; "/>"
        // pops it at once. Stray characters are skipped one by one.
        while (SkipWhitespace() && !TryConsume(">"))
        {
            if (TryConsume("/>"))
            {
                _openNodes.Pop();
                return;
            }
            if (IsNameCharacter(_xml[_position]))
                ReadAttribute(node);
            else
                _position++;
        }
    }

    private void ReadAttribute(XMLNode node)
    {
        string key = "@" + ReadName();
        SkipWhitespace();
        if (!TryConsume("="))
        {
            // In <a b/> the attribute b becomes the boolean true, in <a b> the empty text.
            node[key] = IsNext("/>") ? true : "";
            return;
        }

        SkipWhitespace();
        if (TryConsume("\""))
            node[key] = WebUtility.HtmlDecode(ReadTo("\""));
        else if (TryConsume("'"))
            node[key] = WebUtility.HtmlDecode(ReadTo("'"));
        else
            SkipUnquotedValue(node, key);
    }

    private void SkipUnquotedValue(XMLNode node, string key)
    {
        // The key is kept, but the value is dropped. A slash ends it only before ">", so a/b is
        // skipped whole.
        node[key] = "";
        while (_position < _xml.Length && !char.IsWhiteSpace(_xml[_position]) && _xml[_position] != '>' && !IsNext("/>"))
            _position++;
    }

    /// <summary>Closes the nearest open element of that name and everything in it. An unknown name closes the innermost element.</summary>
    private void Close(string name)
    {
        // The stack is enumerated from the innermost element outwards. With a, b and c open,
        // "</a>" stops at depth 3 and pops all three. An unknown name runs past the count and is
        // reset to 1.
        int depth = 1;
        foreach (XMLNode node in _openNodes)
        {
            if (name.Equals(node.GetValueOrDefault("_name")))
                break;
            depth++;
        }
        if (depth > _openNodes.Count)
            depth = 1;

        for (; depth > 0 && _openNodes.Count > 1; depth--)
            _openNodes.Pop();
    }

    private void SkipDocumentType()
    {
        // A ">" inside square brackets doesn't end the declaration, as in <!DOCTYPE a [<!ELEMENT a
        // ANY>]>, where only the last one does.
        for (int depth = 0; _position < _xml.Length; _position++)
        {
            char c = _xml[_position];
            if (c == '>' && depth == 0)
            {
                _position++;
                return;
            }
            depth += c == '[' ? 1 : c == ']' ? -1 : 0;
        }
    }

    private string ReadName()
    {
        int start = _position;
        while (_position < _xml.Length && IsNameCharacter(_xml[_position]))
            _position++;
        return _xml[start.._position];
    }

    /// <summary>Reads up to the mark and skips it. Without the mark it reads the rest of the document.</summary>
    private string ReadTo(string mark)
    {
        int start = _position;
        int end = _xml.IndexOf(mark, _position, StringComparison.Ordinal);
        _position = end < 0 ? _xml.Length : end + mark.Length;
        return end < 0 ? _xml[start..] : _xml[start..end];
    }

    /// <summary>False at the end of the document.</summary>
    private bool SkipWhitespace()
    {
        while (_position < _xml.Length && char.IsWhiteSpace(_xml[_position]))
            _position++;
        return _position < _xml.Length;
    }

    private bool TryConsume(string mark)
    {
        if (!IsNext(mark))
            return false;
        _position += mark.Length;
        return true;
    }

    /// <summary>
    /// Near the end of the document the remaining text is shorter than the mark, which compares as
    /// unequal instead of throwing.
    /// </summary>
    private bool IsNext(string mark) => string.CompareOrdinal(_xml, _position, mark, 0, mark.Length) == 0;

    /// <summary>
    /// Text on both sides of a child goes into one builder: &lt;a&gt;x&lt;b/&gt;y&lt;/a&gt; gives
    /// "xy" for a.
    /// </summary>
    private void AddText(string text) => (_openNodes.Peek().GetValueOrDefault("_text") as StringBuilder)?.Append(text);

    private static XMLNode NewNode() => new() { ["_text"] = new StringBuilder() };

    private static bool IsNameCharacter(char c) => !char.IsWhiteSpace(c) && !"<>/='\"".Contains(c);
}
