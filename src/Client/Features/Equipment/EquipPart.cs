using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Equipment;

/// <summary>The part of the character window in which the worn equipment grows. Its pages are still to come.</summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel")]
public sealed class EquipPart : SubPanelLogic
{
    /// <summary>Shows a slot, and a page if one is named. False while nothing can be shown.</summary>
    /// <param name="tab">A <see cref="CharacterMainPanel.EquipPanelTab"/>; -1 is the last one.</param>
    public bool Show(int slot, int tab)
    {
        Unbuilt.HereForPress();
        return false;
    }

    /// <summary>Whether the page may be left. One with an unsaved result asks first, and answers no.</summary>
    public bool OnBeforeChangeTab() => true;
}
