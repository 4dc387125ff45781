/*
 * Checks how TextManager finds texts by their keys, fills their placeholders and translates items
 * in texts of the server. The constructor puts small tables into the cache and then lets
 * TextManager load them from there. Some keys are in two tables with different texts, so that a
 * result reveals which table was searched first.
 */
using Orrin.Client.Resources;
using Orrin.Client.Ui;
using Orrin.Data.Tables;

namespace Orrin.Client.Tests.Ui;

public sealed class TextManagerTests : PanelFixture
{
    private int _callbackCount;

    public TextManagerTests()
    {
        // Must come before AddTable, which builds its paths from LanguagePath.
        ResourceDefine.SetLanguage(ResourceDefine.LanguageType.LT_ChineseS);
        AddTable<NameStringData>("NameString", ("hero", "Lin {0}"));
        AddTable<SystemStringData>("SystemString", ("both", "system {0}"), ("full", "{0} of {1}"));
        AddTable<PropStringData>("PropString", ("sword", "Sword"));
        AddTable<UiStringData>("UiString", ("both", "ui {0}"), ("braces", "a{{b"), ("number", "{0:N0}"), ("sword", "a sword"),
            ("Wan", "0K"), ("Day", " d "));
        TextManager.Init(() => _callbackCount++);
        FinishLoading();
    }

    /// <summary>
    /// Without arguments, SystemString and PropString come before UiString. An unknown key is
    /// returned itself, and null stays null.
    /// </summary>
    [Theory]
    [InlineData("both", "system {0}")]
    [InlineData("sword", "Sword")]
    [InlineData("unknown", "unknown")]
    [InlineData(null, null)]
    public void LooksForKeysInOneTableAfterTheOther(string? key, string? text) => Assert.Equal(text, TextManager.GetString(key));

    /// <summary>
    /// With arguments, UiString comes first: "both" now gives the "ui" text. Arguments that are
    /// keys are translated, but "Wan" and "Day" stay although UiString has them. A name keeps its
    /// "{0}", both as the text and as an argument. Doubled braces become single ones only if there
    /// are arguments, and too few arguments give an empty text.
    /// </summary>
    [Theory]
    [InlineData("both", "ui Lin {0}", "hero")]
    [InlineData("hero", "Lin {0}", "sword")]
    [InlineData("full", "Sword of 5", "sword", 5)]
    [InlineData("full", "Wan of Day", "Wan", "Day")]
    [InlineData("number", "1,200", 1200)]
    [InlineData("braces", "a{{b")]
    [InlineData("braces", "a{b", 1)]
    [InlineData("full", "", "sword")]
    public void FillsPlaceholdersWithTranslatedArguments(string key, string text, params object[] args) =>
        Assert.Equal(text, TextManager.GetString(key, args));

    /// <summary>
    /// An item at the very start of the text isn't translated, but "[n]" still becomes a line
    /// break.
    /// </summary>
    [Theory]
    [InlineData("You lost {#sword} there.", "You lost Sword there.")]
    [InlineData("{#sword} is gone.[n]Sorry.", "{#sword} is gone.\nSorry.")]
    public void TranslatesTheItemInATextOfTheServer(string serverText, string text) =>
        Assert.Equal(text, TextManager.TranslateItem(serverText));

    /// <summary>The table of NPC talks is missing here, which must not delay the start.</summary>
    [Fact]
    public void LoadingEndsOnceEvenIfATableIsMissing() => Assert.Equal(1, _callbackCount);

    /// <summary>
    /// The path is in lower case because that is the key under which the loader looks in the cache.
    /// </summary>
    private static void AddTable<T>(string name, params (string Key, string Value)[] texts) where T : TextData, new() =>
        CacheObjects.PushCache(
            $"{ResourceDefine.LanguagePath}{name}.asset".ToLowerInvariant(),
            new T { data = Array.ConvertAll(texts, text => new TxtTemplate { Key = text.Key, Value = text.Value }) });
}
