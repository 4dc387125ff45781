/*
 * Replaces emoji codes by picture markup and joins names with their VIP title, using format texts
 * from TextManager.
 */
using System.Text.RegularExpressions;

namespace Orrin.Client.Features.Chat;

// Emojis, and the format of names.
public static partial class ChatModule
{
    /// <summary>
    /// Filled from the configuration at first use and then kept.
    /// </summary>
    private static string[]? s_expressionCode;

    public static IReadOnlyList<string> ExpressionCode =>
        s_expressionCode ??= GameConfigManager.GetStrVal("ChatExpressions").Split(',', StringSplitOptions.RemoveEmptyEntries);

    /// <summary>Replaces the codes of known emojis, such as {E01}, by pictures.</summary>
    public static string GenerateExpressionCode(string text, int expressSize, float expressWidth) =>
        !text.Contains('{') ? text : Code().Replace(text, code =>
        {
            // Strips the braces: "{E01}" becomes "E01", the form used in the configured list. A
            // code not in that list stays as typed.
            string emoji = code.Value[1..^1];
            return ExpressionCode.Contains(emoji)
                ? UtilTools.FormatWith(TextManager.GetUIString("ChatFormatExpressionCode"), emoji, expressSize, expressSize, expressWidth)
                : code.Value;
        });

    public static string GenerateVipName(int vipLevel, string nameStr) => vipLevel < 1
        ? UtilTools.FormatWith(TextManager.GetUIString("ChatpanelPlayerMainPanelNormal"), nameStr).Trim()
        : UtilTools.FormatWith(TextManager.GetUIString("ChatpanelPlayerMainPanelNormal1"), UtilTools.GetVipName(vipLevel), nameStr).Trim();

    /// <summary>
    /// Allows one to three characters without spaces or braces, so "{E01}" matches but "{}" and
    /// "{smile}" don't. An emoji with a longer name would not be found.
    /// </summary>
    [GeneratedRegex(@"\{[^\s{}]{1,3}\}")]
    private static partial Regex Code();
}
