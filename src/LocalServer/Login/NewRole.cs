using System.Globalization;
using System.Linq;

namespace Orrin.LocalServer.Login;

/// <summary>What a player chose for a new role.</summary>
internal sealed record NewRole(int Slot, string Name, int Job, int Sex)
{
    // These part the fields of the texts in which names travel.
    private const string Separators = ",;:|$#";

    /// <summary>Whether the choice makes a role that others can see, call and write to.</summary>
    public bool IsSound(int longestName) => Slot is >= 0 and < Account.MostRoles
        && Job is >= 1 and <= 3
        && Sex is 1 or 2
        && Name.Length > 0 && Name.Length <= longestName
        && Name.All(character => !char.IsControl(character) && !char.IsWhiteSpace(character)
            && !char.IsSurrogate(character) && !IsUnseen(character))
        && Name.IndexOfAny(Separators.ToCharArray()) < 0;

    /// <summary>Whether a character only changes how others stand, so that two names with and without it look the same.</summary>
    private static bool IsUnseen(char character) => char.GetUnicodeCategory(character) == UnicodeCategory.Format;
}
