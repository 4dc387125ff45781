/*
 * Numbers the upgrade tabs; EquipPart uses the values as indexes into its tab list.
 */
namespace Orrin.Client.Features.Character;

public sealed partial class CharacterMainPanel
{
    public enum EquipPanelTab
    {
        Strengthen = 0,
        Cast = 1,
        GemMount = 2,
        Enchant = 3,
        Refine = 4,
        Recast = 5,
        StarUpgrade = 6,
        Max = 7,
    }
}
