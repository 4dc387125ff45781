using System.Linq;
using System.Text.RegularExpressions;

namespace Orrin.Data.Tables;

/// <summary>A text with its key.</summary>
public class TxtTemplate : ITemplate<string>
{
    public string Key { get; set; } = "";
    public string Value { get; set; } = "";

    /// <summary>The place to which a click on the text leads; empty if it leads to none.</summary>
    [RunTime, KeyOf(typeof(TargetPositionData))] public string Place { get; set; } = "";

    public string GetKey() => Key;

    public void Init() => Place = Regex.Match(Value, @"(?<=\[url=)[a-z]\w*").Value;

    /// <summary>
    /// Reads lines of the form key=value, in which "[n]" breaks a line; all other lines are left out. A file without any "=" is a plain
    /// list, in which each line is both key and value.
    /// </summary>
    public static IEnumerable<TxtTemplate> Read(string text)
    {
        string[] lines = text.Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries);
        return text.Contains('=')
            ? from line in lines
              let pieces = line.Split('=', 2, StringSplitOptions.RemoveEmptyEntries)
              where pieces.Length == 2
              select new TxtTemplate { Key = pieces[0], Value = pieces[1].Replace("[n]", "\n") }
            : lines.Select(line => new TxtTemplate { Key = line, Value = line });
    }
}

/// <summary>A table of texts. The client takes the texts out and then releases it.</summary>
public abstract class TextData : TemplateDict<string, TxtTemplate>;

[Asset("Language/china/UiString")]
public class UiStringData : TextData;

[Asset("Language/china/SystemString")]
public class SystemStringData : TextData;

[Asset("Language/china/NameString")]
public class NameStringData : TextData;

[Asset("Language/china/PropString")]
public class PropStringData : TextData;

[Asset("Language/china/TaskString")]
public class TaskStringData : TextData;

[Asset("Language/china/NpcTalkString")]
public class NpcTalkStringData : TextData;

/// <summary>The questions and answers of the quiz.</summary>
[Asset("Language/china/AnswerString")]
public class AnswerStringData : TextData;

/// <summary>The most common characters, which the font prepares early.</summary>
[Asset("Language/china/NormalChinese")]
public class NormalChineseData : TextData;

/// <summary>The words that players may not write.</summary>
[Asset("Language/china/filter")]
public class FilterData : TextData;
