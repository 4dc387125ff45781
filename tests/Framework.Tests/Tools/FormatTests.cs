/*
 * Tests the readers for XML, JSON parameters and INI files, and the AES helpers. XML is checked by
 * path lookups and, for broken input, through Outline, which writes the parsed tree as a short
 * text. The AES settings are static and are set once by the static constructor before any test
 * runs. INI and AES files are written to disk by TempFile, which deletes them when disposed.
 */
using System.IO;
using System.Text;
using System.Text.Json;
using Orrin.Framework.Tools.Formats;

namespace Orrin.Framework.Tests.Tools;

public class FormatTests
{
    static FormatTests()
    {
        // The fixed cipher text in EncryptedDataCanBeDecrypted depends on both values, so changing
        // either one breaks that test.
        AES.InitializationVector = Convert.ToBase64String("0123456789abcdef"u8);
        AES.Salt = Convert.ToBase64String("fedcba9876543210"u8);
    }

    [Fact]
    public void FindsXmlByPath()
    {
        // The commented Object must be skipped, or Object>0 would be the wrong element, and the
        // DOCTYPE must not end at the inner ">". The attributes cover the other kind of quote
        // inside a value, entities, and line breaks, a tab and spaces around names and "=".
        XMLNode document = new XMLParser().Parse("""
            <?xml version="1.0"?>
            <!DOCTYPE Object [ <!ELEMENT Object ANY> ]>
            <!-- <Object/> -->
            <Object>
              <Protocol Index="3">
                <Property Name='a "quoted" name'/><Property
                    Name="1 &lt; 2 &amp; 3"
                	Other = "x" />
              </Protocol>
              <Text>one<![CDATA[ < ]]>two</Text>
            </Object>
            """);

        // A path alternates element names and indices among elements of the same name, and ends in
        // "@" with an attribute, or in _text or _name.
        Assert.Equal("3", document.GetValue("Object>0>Protocol>0>@Index"));
        Assert.Equal(2, document.GetNodeList("Object>0>Protocol>0>Property")!.Count);
        Assert.Equal("a \"quoted\" name", document.GetValue("Object>0>Protocol>0>Property>0>@Name"));
        Assert.Equal("1 < 2 & 3", document.GetValue("Object>0>Protocol>0>Property>1>@Name"));
        Assert.Equal("x", document.GetValue("Object>0>Protocol>0>Property>1>@Other"));
        // Text before, inside and after the CDATA section is joined, and the "<" inside it starts
        // no element.
        Assert.Equal("one < two", document.GetObject("Object>0>Text>0>_text").ToString());
        Assert.Equal("Text", document.GetNode("Object>0>Text>0")!["_name"]);
    }

    [Theory]
    [InlineData("Object>0>@Missing", "")]
    [InlineData("Object>7>@Name", "")]
    [InlineData("Object>x", "")]
    [InlineData("Missing>0>@Name", "")]
    [InlineData("Object", null)]
    [InlineData("Object>0", null)]
    [InlineData("Object>0>_text", null)]
    public void XmlPathsWithoutATextGiveEmptyTextOrNull(string path, string? expected) =>
        Assert.Equal(expected, new XMLParser().Parse("<Object Name='a'/>").GetValue(path));

    [Theory]
    [InlineData("<r><a/><b/></r>", "r(a b)")]
    [InlineData("<r><a><b></r><c/>", "r(a(b)) c")]
    [InlineData("<r></other></r></r><c/>", "r c")]
    [InlineData("<r a=1 b='2'/>", "r[a=,b=2]")]
    [InlineData("<r a b/>", "r[a=,b=True]")]
    [InlineData("<r a='1", "r[a=1]")]
    [InlineData("1 < 2 <r/> <", "r")]
    [InlineData("<r><!-- no end", "r")]
    [InlineData("", "")]
    public void ReadsWhatIsValidInBrokenXml(string xml, string expected) => Assert.Equal(expected, Outline(new XMLParser().Parse(xml)));

    private static string Outline(XMLNode node)
    {
        var children = new List<string>();
        foreach (object value in node.Values)
        {
            // A node holds its attributes and texts beside its lists of children, so values that
            // aren't lists are skipped here. Children with the same name share a list and
            // therefore appear together.
            foreach (XMLNode child in value as XMLNodeList ?? [])
            {
                var attributes = new List<string>();
                foreach ((string key, object text) in child)
                {
                    if (key[0] == '@')
                        attributes.Add($"{key[1..]}={text}");
                }
                string inside = Outline(child);
                children.Add(child["_name"]
                    + (attributes.Count > 0 ? $"[{string.Join(',', attributes)}]" : "")
                    + (inside.Length > 0 ? $"({inside})" : ""));
            }
        }
        return string.Join(' ', children);
    }

    [Fact]
    public void JsonParametersCanBeReadBack()
    {
        var values = new Dictionary<string, string> { ["name"] = "李 \"x\" \n", ["empty"] = "" };
        Assert.Equal(values, JsonUtil.JsonParamsToDictionary(JsonUtil.DictionaryToJsonParams(values)));
    }

    [Fact]
    public void ConvertsJsonMembersToTexts()
    {
        var values = JsonUtil.JsonParamsToDictionary("""{"a":"x","b":1.50,"c":true,"d":null,"e":[1, 2]}""");
        // Numbers keep their digits as written ("1.50"), null becomes empty text, and a nested
        // array stays as raw JSON.
        Assert.Equal(["x", "1.50", "True", "", "[1, 2]"], values.Values);
        // Only an object at the top is accepted; an array or incomplete text throws.
        Assert.ThrowsAny<JsonException>(() => JsonUtil.JsonParamsToDictionary("[1]"));
        Assert.ThrowsAny<JsonException>(() => JsonUtil.JsonParamsToDictionary("{"));
    }

    [Fact]
    public void ReadsTypedValuesFromIniFiles()
    {
        using var file = new TempFile("""
            top = 1
            ; comment = 1
            [ Main ] rest
            Width = 12.7
            name = "in quotes"
            half = "open
            off = False
            key = a
            key = b
            KEY = c
            no entry
            """u8);
        var ini = new IniParser(file.Path);

        // Entries before the first section belong to the section with the empty name.
        Assert.Equal("1", ini["", "top"]);
        Assert.Equal("", ini["", "; comment"]);
        // Names ignore case, spaces in "[ Main ]" and the text after it. As an integer 12.7 loses
        // its fraction, and with the limits 0 and 10 it is cut to 10.
        Assert.Equal((12, 10, 12.7),
            (ini.GetInteger("MAIN", "width"), ini.GetInteger("main", "width", 0, 0, 10), ini.GetDouble("main", "width")));
        // "in quotes" is no number, so the default is returned as it is, even though 99 exceeds
        // the limit 10.
        Assert.Equal(99, ini.GetInteger("main", "name", 99, 0, 10));
        // The section may be given with brackets. Quotes are removed only as a pair, so the single
        // one in "half" stays.
        Assert.Equal(("in quotes", "\"open"), (ini["[main]", "name"], ini["main", "half"]));
        // The text "a" counts as true, and a missing key gives the default.
        Assert.Equal((false, true, true),
            (ini.GetBoolean("main", "off"), ini.GetBoolean("main", "key"), ini.GetBoolean("main", "none", true)));
        // Of repeated keys the single lookup takes the first, while GetAllValues keeps them all in
        // file order, with KEY among them.
        Assert.Equal("a", ini["main", "key"]);
        Assert.Equal(["a", "b", "c"], ini.GetAllValues("main", "key")!);
        Assert.Null(ini.GetAllValues("main", "none"));

        // Setting a path that doesn't exist clears the name and drops the entries read before.
        ini.TheFile = file.Path + ".none";
        Assert.Null(ini.TheFile);
        Assert.False(ini.TryGetValue("", "top", out _));
    }

    [Fact]
    public void EncryptedDataCanBeDecrypted()
    {
        Assert.Equal("text 文", AES.AESDecrypt(AES.AESEncrypt("text 文", "sixteen letters!"), "sixteen letters!"));

        byte[] cipher = AES.AESEncrypt("文 bytes"u8.ToArray(), "password");
        Assert.Equal("FOiUrzKDV8g/Dwrmm/Yt4g==", Convert.ToBase64String(cipher)); // computed by another program
        Assert.Equal("文 bytes"u8, AES.AESDecrypt(cipher, "password"));
        using var file = new TempFile(cipher);
        Assert.Equal("文 bytes", AES.GetAESByFile(file.Path, "password"));
        using var empty = new TempFile([]);
        Assert.Equal("", AES.GetAESByFile(empty.Path, "password"));

        // The messages say that the plain text and the key must not be empty. They are compared
        // whole, so naming the parameter in the exception would break this, because .NET appends
        // the name to the message.
        Assert.Equal("明文不得为空", Assert.Throws<ArgumentException>(() => AES.AESEncrypt([], "password")).Message);
        Assert.Equal("密钥不得为空", Assert.Throws<ArgumentException>(() => AES.AESDecrypt(cipher, "")).Message);
    }

    [Fact]
    public void ReadsFilesThatAreEncryptedInParts()
    {
        // A character crosses the end of the first part.
        byte[] plain = Encoding.UTF8.GetBytes(new string('x', 9_999_999) + "文!");
        // The first part ends after 9,999,999 letters and one of the three bytes of "文"; the other
        // two open the second part. Each part is encrypted separately, so the reader must split at
        // the same size, yet decode the text only across both.
        byte[] cipher = [.. AES.AESEncrypt(plain[..10_000_000], "p"), .. AES.AESEncrypt(plain[10_000_000..], "p")];
        using var file = new TempFile(cipher);
        Assert.EndsWith("x文!", AES.GetAESByFile(file.Path, "p"));
    }

    private sealed class TempFile : IDisposable
    {
        /// <summary>
        /// Path is already set here, because property initializers run before the constructor's
        /// body.
        /// </summary>
        public TempFile(ReadOnlySpan<byte> content) => File.WriteAllBytes(Path, content);

        public string Path { get; } = System.IO.Path.GetTempFileName();

        public void Dispose() => File.Delete(Path);
    }
}
