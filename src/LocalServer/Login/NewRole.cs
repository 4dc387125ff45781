using System.Globalization;
using System.Linq;

namespace Orrin.LocalServer.Login;

/// <summary>The choices for a new role.</summary>
internal sealed record NewRole(int Slot, string Name, int Career, int Sex)
{
    // Some texts use characters like these to separate names from other values.
    private const string Separators = ",;:|$#";

    // Invisible characters that Unicode counts among marks, letters and symbols.
    private const string Blanks = "\u034F\u115F\u1160\u17B4\u17B5\u180B\u180C\u180D\u180F\u2800\u3164\uFFA0";

    public bool IsValid(int maxNameLength) => Slot is >= 0 and < Account.MaxRoles
        && Career is >= 1 and <= 3
        && Sex is 1 or 2
        && Name.Length > 0 && Name.Length <= maxNameLength
        && Name.Split(' ').All(static word => word.Length > 0)
        && Name.All(character => !char.IsControl(character) && (character == ' ' || !char.IsWhiteSpace(character))
            && !char.IsSurrogate(character) && !IsInvisible(character))
        && Name.IndexOfAny(Separators.ToCharArray()) < 0;

    /// <summary>Names that differ only in such characters could look the same.</summary>
    private static bool IsInvisible(char character) =>
        char.GetUnicodeCategory(character) is UnicodeCategory.Format or UnicodeCategory.OtherNotAssigned
        || character is >= '\uFE00' and <= '\uFE0F' || Blanks.Contains(character);
}
