using System.Net;
using System.Text;

namespace Orrin.Framework.Tools.Formats;

/// <summary>
/// Reads XML by the ordinary rules, but never fails: from a broken document it takes what can be read. Use the platform's reader
/// where a wrong document must be refused.
/// </summary>
public class XMLParser
{
    private readonly Stack<XMLNode> _open = new();
    private string _xml = "";
    private int _at;

    /// <summary>The document's node, whose keys are the names of the top elements.</summary>
    public XMLNode Parse(string content)
    {
        (_xml, _at) = (content, 0);
        _open.Clear();
        XMLNode document = NewNode();
        _open.Push(document);

        while (_at < _xml.Length)
            ReadNext();
        return document;
    }

    private void ReadNext()
    {
        if (Take("<!--"))
            ReadTo("-->");
        else if (Take("<![CDATA["))
            AddText(ReadTo("]]>"));
        else if (Take("<?"))
            ReadTo("?>");
        else if (Take("<!"))
            SkipDocumentType();
        else if (Take("</"))
            Close(ReadTo(">").Trim());
        else if (_xml[_at] == '<' && _at + 1 < _xml.Length && IsNamePart(_xml[_at + 1]))
            ReadElement();
        else
            ReadText();
    }

    private void ReadText()
    {
        int end = _xml.IndexOf('<', _at + 1);
        end = end < 0 ? _xml.Length : end;
        AddText(WebUtility.HtmlDecode(_xml[_at..end]));
        _at = end;
    }

    private void ReadElement()
    {
        _at++;
        XMLNode node = NewNode();
        string name = ReadName();
        node["_name"] = name;

        XMLNode parent = _open.Peek();
        if (parent.GetValueOrDefault(name) is not XMLNodeList siblings)
            parent[name] = siblings = [];
        siblings.Push(node);
        _open.Push(node);

        while (SkipBlanks() && !Take(">"))
        {
            if (Take("/>"))
            {
                _open.Pop();
                return;
            }
            if (IsNamePart(_xml[_at]))
                ReadAttribute(node);
            else
                _at++;
        }
    }

    private void ReadAttribute(XMLNode node)
    {
        string key = "@" + ReadName();
        SkipBlanks();
        if (!Take("="))
        {
            node[key] = Sees("/>") ? true : "";
            return;
        }

        SkipBlanks();
        if (Take("\""))
            node[key] = WebUtility.HtmlDecode(ReadTo("\""));
        else if (Take("'"))
            node[key] = WebUtility.HtmlDecode(ReadTo("'"));
        else
            SkipUnquotedValue(node, key);
    }

    private void SkipUnquotedValue(XMLNode node, string key)
    {
        node[key] = "";
        while (_at < _xml.Length && !char.IsWhiteSpace(_xml[_at]) && _xml[_at] != '>' && !Sees("/>"))
            _at++;
    }

    /// <summary>Closes the nearest open element of the name with all inside it; an unknown name closes the innermost one.</summary>
    private void Close(string name)
    {
        int depth = 1;
        foreach (XMLNode node in _open)
        {
            if (name.Equals(node.GetValueOrDefault("_name")))
                break;
            depth++;
        }
        if (depth > _open.Count)
            depth = 1;

        for (; depth > 0 && _open.Count > 1; depth--)
            _open.Pop();
    }

    private void SkipDocumentType()
    {
        for (int depth = 0; _at < _xml.Length; _at++)
        {
            char c = _xml[_at];
            if (c == '>' && depth == 0)
            {
                _at++;
                return;
            }
            depth += c == '[' ? 1 : c == ']' ? -1 : 0;
        }
    }

    private string ReadName()
    {
        int start = _at;
        while (_at < _xml.Length && IsNamePart(_xml[_at]))
            _at++;
        return _xml[start.._at];
    }

    /// <summary>The text up to the mark, which is passed; the rest of the document when the mark is missing.</summary>
    private string ReadTo(string mark)
    {
        int start = _at;
        int end = _xml.IndexOf(mark, _at, StringComparison.Ordinal);
        _at = end < 0 ? _xml.Length : end + mark.Length;
        return end < 0 ? _xml[start..] : _xml[start..end];
    }

    /// <summary>False at the end of the document.</summary>
    private bool SkipBlanks()
    {
        while (_at < _xml.Length && char.IsWhiteSpace(_xml[_at]))
            _at++;
        return _at < _xml.Length;
    }

    private bool Take(string mark)
    {
        if (!Sees(mark))
            return false;
        _at += mark.Length;
        return true;
    }

    private bool Sees(string mark) => string.CompareOrdinal(_xml, _at, mark, 0, mark.Length) == 0;

    private void AddText(string text) => (_open.Peek().GetValueOrDefault("_text") as StringBuilder)?.Append(text);

    private static XMLNode NewNode() => new() { ["_text"] = new StringBuilder() };

    private static bool IsNamePart(char c) => !char.IsWhiteSpace(c) && !"<>/='\"".Contains(c);
}
