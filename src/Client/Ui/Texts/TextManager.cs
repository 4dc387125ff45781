using System.Diagnostics.CodeAnalysis;

namespace Orrin.Client.Ui;

/// <summary>The game's texts by key. A key without a text shows itself.</summary>
public static class TextManager
{
    /// <summary>The text of a key from whichever table has it.</summary>
    [return: NotNullIfNotNull(nameof(key))]
    public static string? GetString(string? key) => Unbuilt.Here(key);

    [return: NotNullIfNotNull(nameof(key))]
    public static string? GetUIString(string? key) => Unbuilt.Here(key);

    [return: NotNullIfNotNull(nameof(key))]
    public static string? GetNameString(string? key) => Unbuilt.Here(key);
}
